#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/aircraft/AircraftAttributes.h"
#include "data/economy/Price.h"
#include "data/time/RepeatableLiveOpsInfo.h"

namespace Stratolance {

/// Server configuration of a decal or a paint job: how players get it, and the bonus for the aircraft that wears it.
struct CosmeticConfig {
    std::string id, name, rarity;
    bool availableInLootboxes = false, availableOnlyByOffer = false, availableOnlyInBattlePass = false;
    int tierToUnlock = 0;
    bool disableForBots = false;
    UpgradeIncrement attributesIncrement;
    PurchaseInfo purchaseInfo;
    /// Times at which the item is for sale. If empty, it is always for sale.
    std::optional<RepeatableLiveOpsInfo> liveOpsInfo;
    /// Star fragments that an aircraft needs to wear the item. Only used in the new economy.
    int requiredStarFragmentsToEquip = 0;

    void Describe(Engine::Fields& fields);
    /// Returns whether the item is only for sale at certain times.
    bool IsLiveOps() const { return liveOpsInfo && liveOpsInfo->IsValid(); }
    bool IsPurchaseable() const { return !availableOnlyByOffer && !availableOnlyInBattlePass; }
};

/// Sets missing ids to the key of the entry, and repairs invalid schedules.
template <class Cosmetics>
void RepairCosmetics(Cosmetics& cosmetics) {
    for (auto& [id, cosmetic] : cosmetics) {
        if (cosmetic.id.empty()) cosmetic.id = id;
        if (cosmetic.IsLiveOps()) cosmetic.liveOpsInfo->Repair(id);
    }
}

/// Sets the factor by which prices grow with the player's tier. Does nothing if it is below 1.
template <class Cosmetics>
void OverrideTierMultipliers(Cosmetics& cosmetics, int multiplier) {
    if (multiplier < 1) return;
    for (auto& [id, cosmetic] : cosmetics) cosmetic.purchaseInfo.tierMultiplier = multiplier;
}

}  // namespace Stratolance
