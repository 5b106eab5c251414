#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Time.h"
#include "protocol/economy/rewards.pb.h"

namespace protos {
class RewardConfig;
}

/// Types of the server's own content files, in content/configuration/server/.
namespace Stratolance::Local {

/// The free gift of one day. The type is "soft", "hard" or an item's id.
struct FreeItemOffer {
    std::string type;
    int amount = 0;

    void Describe(Engine::Fields& fields) { fields("type", type)("amount", amount); }
};

struct SimpleRewardOffer {
    /// One of SimpleReward::TypeNames.
    std::string type;
    /// The currency ("soft", "hard" or another id), or the id of the item, paint job or lootbox.
    std::string category;
    int amount = 0;

    void Describe(Engine::Fields& fields);
    static SimpleRewardOffer Of(const protos::RewardConfig& config);
    /// Converts the reward. Returns an empty message for lootboxes: use DrawLootbox for their contents.
    protos::Rewards AsRewards() const;
    protos::SimpleReward AsSimpleReward() const;
};

/// An amount of currency for players who reach this place or a better one.
struct PlacePrize {
    int64_t place = 0;
    int amount = 0;

    void Describe(Engine::Fields& fields) { fields("place", place)("amount", amount); }
};

struct ArenaOffer {
    /// Free battles per day, and the price of an additional one in hard currency.
    int freeAttempts = 0, attemptPrice = 0;
    /// Soft currency that players get when they first reach a place in a season.
    std::vector<PlacePrize> milestones;
    /// Hard currency at the end of a season, the best places first. Players get the first prize whose place they have
    /// reached.
    std::vector<PlacePrize> seasonPrizes;

    void Describe(Engine::Fields& fields) {
        fields("freeAttempts", freeAttempts)("attemptPrice", attemptPrice)("milestones", milestones);
        fields("seasonPrizes", seasonPrizes);
    }
};

/// Rewards on the cards in the first territory of a conquest. They grow with each further territory.
struct CardOffer {
    /// The lowest and the highest amount.
    std::vector<int> soft, hard;
    std::vector<std::string> items;

    void Describe(Engine::Fields& fields) { fields("soft", soft)("hard", hard)("items", items); }
};

/// Clans with at least this much honor are in this league.
struct ClanLeagueOffer {
    std::string league;
    int honor = 0;

    void Describe(Engine::Fields& fields) { fields("league", league)("honor", honor); }
};

struct QuestOffer {
    struct Kind {
        /// One of QuestKinds.
        std::string templateId;
        /// Scores that the player must reach, by level of difficulty.
        std::vector<int> targets;

        void Describe(Engine::Fields& fields);
    };
    struct Level {
        std::string difficulty;
        int64_t soft = 0, hard = 0;

        void Describe(Engine::Fields& fields) { fields("difficulty", difficulty)("soft", soft)("hard", hard); }
    };
    std::vector<Kind> kinds;
    /// Players get one quest of each level per day.
    std::vector<Level> levels;

    void Describe(Engine::Fields& fields) { fields("kinds", kinds)("levels", levels); }
};

/// A daily mission of a battle pass.
struct MissionOffer {
    /// One of MissionTypes.
    std::string type;
    int target = 0;

    void Describe(Engine::Fields& fields);
};

struct BattlePassOffer {
    /// One of BattlePassTypes.
    std::string type;
    std::string theme, localizationKey, premiumProductId;
    int64_t days = 7;
    int milestones = 0, pointsPerMilestone = 0;
    /// Rewards of the milestones, in order. The list repeats if there are more milestones.
    std::vector<SimpleRewardOffer> free, premium;
    /// Missions, of which players get a few each day, in turn.
    std::vector<MissionOffer> missions;

    void Describe(Engine::Fields& fields);
};

struct ContractLevelOffer {
    /// Number of items that the contract can store, hours until they are produced, and the level's price.
    int64_t capacity = 0, hours = 0, soft = 0, hard = 0;
    /// Experience that a player needs to buy the level.
    int64_t xp = 0;

    void Describe(Engine::Fields& fields) {
        fields("capacity", capacity)("hours", hours)("soft", soft)("hard", hard)("xp", xp);
    }
};

struct ContractOffer {
    std::string id, titleKey;
    /// A single unit of what the contract produces.
    SimpleRewardOffer item;
    std::vector<ContractLevelOffer> levels;

    void Describe(Engine::Fields& fields) { fields("id", id)("titleKey", titleKey)("item", item)("levels", levels); }
};

}  // namespace Stratolance::Local
