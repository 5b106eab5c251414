#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/aircraft/AircraftAttributes.h"
#include "data/economy/Price.h"
#include "data/time/RepeatableLiveOpsInfo.h"

namespace Stratolance {

/// What servers say of a decal or a paint job: how players get it, and what it adds to the aircraft that wears it.
struct CosmeticConfig {
    std::string id, name, rarity;
    bool availableInLootboxes = false, availableOnlyByOffer = false, availableOnlyInBattlePass = false;
    int tierToUnlock = 0;
    bool disableForBots = false;
    UpgradeIncrement attributesIncrement;
    PurchaseInfo purchaseInfo;
    /// When it is on offer; absent: always.
    std::optional<RepeatableLiveOpsInfo> liveOpsInfo;
    /// Of the aircraft, in the new economy.
    int requiredStarFragmentsToEquip = 0;

    void Describe(Engine::Fields& fields);
    /// Whether it is on offer only at times.
    bool IsLiveOps() const { return liveOpsInfo && liveOpsInfo->IsValid(); }
    bool IsPurchaseable() const { return !availableOnlyByOffer && !availableOnlyInBattlePass; }
};

/// Names those without an id by their keys, which are the same, and mends schedules.
template <class Cosmetics>
void RepairCosmetics(Cosmetics& cosmetics) {
    for (auto& [id, cosmetic] : cosmetics) {
        if (cosmetic.id.empty()) cosmetic.id = id;
        if (cosmetic.IsLiveOps()) cosmetic.liveOpsInfo->Repair(id);
    }
}

/// How prices grow with the player's tier; below 1 they stay as configured.
template <class Cosmetics>
void OverrideTierMultipliers(Cosmetics& cosmetics, int multiplier) {
    if (multiplier < 1) return;
    for (auto& [id, cosmetic] : cosmetics) cosmetic.purchaseInfo.tierMultiplier = multiplier;
}

}  // namespace Stratolance
