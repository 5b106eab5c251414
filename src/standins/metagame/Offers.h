#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "protocol/economy/rewards.pb.h"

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
    /// Without lootboxes, which are opened apart.
    protos::Rewards AsRewards() const;
    protos::SimpleReward AsSimpleReward() const;
};

struct BattlePassOffer {
    /// "battlepass" or "battlepassweekly"
    std::string type;
    std::string theme, localizationKey, premiumProductId;
    int64_t days = 7;
    int milestones = 0, pointsPerMilestone = 0;
    /// For the milestones in turn.
    std::vector<SimpleRewardOffer> free, premium;

    void Describe(Engine::Fields& fields) {
        fields("type", type)("theme", theme)("localizationKey", localizationKey)("premiumProductId", premiumProductId);
        fields("days", days)("milestones", milestones)("pointsPerMilestone", pointsPerMilestone)("free", free);
        fields("premium", premium);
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
