#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "protocol/economy/rewards.pb.h"

namespace protos {
class RewardConfig;
}

/// What the server's own content files list.
namespace Stratolance::Local {

/// Something that players get for nothing: "soft", "hard" or an item's id.
struct FreeItemOffer {
    std::string type;
    int amount = 0;

    void Describe(Engine::Fields& fields) { fields("type", type)("amount", amount); }
};

struct SimpleRewardOffer {
    /// "currency", "consumable", "paintJob" or "lootbox".
    std::string type;
    /// "soft", "hard" or an id.
    std::string category;
    int amount = 0;

    void Describe(Engine::Fields& fields) { fields("type", type)("category", category)("amount", amount); }
    static SimpleRewardOffer Of(const protos::RewardConfig& config);
    /// Without lootboxes, which are opened apart.
    protos::Rewards AsRewards() const;
    protos::SimpleReward AsSimpleReward() const;
};

/// For everybody up to that place.
struct PlacePrize {
    int64_t place = 0;
    int amount = 0;

    void Describe(Engine::Fields& fields) { fields("place", place)("amount", amount); }
};

struct ArenaOffer {
    /// Battles of a day, and what another one costs in hard currency.
    int freeAttempts = 0, attemptPrice = 0;
    /// Soft currency for whoever gets so far for the first time.
    std::vector<PlacePrize> milestones;
    /// Hard currency, the best places first.
    std::vector<PlacePrize> seasonPrizes;

    void Describe(Engine::Fields& fields) {
        fields("freeAttempts", freeAttempts)("attemptPrice", attemptPrice)("milestones", milestones);
        fields("seasonPrizes", seasonPrizes);
    }
};

/// What the cards of a conquest hold in its first territory; the further it gets, the more.
struct CardOffer {
    /// Amounts, the least and the most.
    std::vector<int> soft, hard;
    std::vector<std::string> items;

    void Describe(Engine::Fields& fields) { fields("soft", soft)("hard", hard)("items", items); }
};

/// Of clans with that much honor.
struct ClanLeagueOffer {
    std::string league;
    int honor = 0;

    void Describe(Engine::Fields& fields) { fields("league", league)("honor", honor); }
};

struct QuestOffer {
    struct Kind {
        std::string templateId;
        /// By level.
        std::vector<int> targets;

        void Describe(Engine::Fields& fields) { fields("template", templateId)("targets", targets); }
    };
    struct Level {
        std::string difficulty;
        int64_t soft = 0, hard = 0;

        void Describe(Engine::Fields& fields) { fields("difficulty", difficulty)("soft", soft)("hard", hard); }
    };
    std::vector<Kind> kinds;
    /// Every day brings one quest of each.
    std::vector<Level> levels;

    void Describe(Engine::Fields& fields) { fields("kinds", kinds)("levels", levels); }
};

/// Of a battle pass, for a day.
struct MissionOffer {
    std::string type;
    int target = 0;

    void Describe(Engine::Fields& fields) { fields("type", type)("target", target); }
};

struct BattlePassOffer {
    /// "battlepass" or "battlepassweekly"
    std::string type;
    std::string theme, localizationKey, premiumProductId;
    int64_t days = 7;
    int milestones = 0, pointsPerMilestone = 0;
    /// For the milestones in turn.
    std::vector<SimpleRewardOffer> free, premium;
    /// A few of them every day.
    std::vector<MissionOffer> missions;

    void Describe(Engine::Fields& fields) {
        fields("type", type)("theme", theme)("localizationKey", localizationKey)("premiumProductId", premiumProductId);
        fields("days", days)("milestones", milestones)("pointsPerMilestone", pointsPerMilestone)("free", free);
        fields("premium", premium)("missions", missions);
    }
};

struct ContractLevelOffer {
    int64_t capacity = 0, hours = 0, soft = 0, hard = 0;
    /// That players need.
    int64_t xp = 0;

    void Describe(Engine::Fields& fields) {
        fields("capacity", capacity)("hours", hours)("soft", soft)("hard", hard)("xp", xp);
    }
};

struct ContractOffer {
    std::string id, titleKey;
    /// One unit of what it produces.
    SimpleRewardOffer item;
    std::vector<ContractLevelOffer> levels;

    void Describe(Engine::Fields& fields) { fields("id", id)("titleKey", titleKey)("item", item)("levels", levels); }
};

}  // namespace Stratolance::Local
