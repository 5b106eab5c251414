/*
 * Describes the configuration of the club and picks the perks that apply to a player tier.
 * GetByTier searches the configured list and falls back to neutral perks, so callers needn't
 * handle a missing entry. KeepDeliveryTimes edits the loaded configuration itself, so later
 * lookups see the change.
 */
#include "data/game/DivAduzData.h"

#include "data/PerTier.h"

namespace Stratolance {

void PerkModifiers::Describe(Engine::Fields& fields) {
    fields("LootboxExtraSlots", lootboxExtraSlots)("ExtraEnergyCharges", extraEnergyCharges);
    fields("DecalDurationMultiplier", decalDurationMultiplier)("UpgradeDurationDiscount", upgradeDurationDiscount);
    fields("LootboxOpeningDurationDiscount", lootboxOpeningDurationDiscount);
    fields("MatchSoftCurrencyBonus", matchSoftCurrencyBonus);
}

void DivAduzConfig::Describe(Engine::Fields& fields) {
    fields("EnabledForActiveMembers", enabledForActiveMembers)("Enabled", enabled);
    fields("DaysBeforeRenewal", daysBeforeRenewal)("MinTierToUnlock", minTierToUnlock)("Perks", perks);
    fields("FreeTrial", freeTrial)("Reminder", reminder)("UseNewPopup", useNewPopup);
}

const DivAduzPerks& DivAduzData::GetByTier(int playerTier) const {
    // Static because the function returns a reference to it. The multiplier must be 1, as its
    // default of 0 would reduce a decal's duration to nothing; for the bonus and the discounts, 0
    // already means no effect.
    static const DivAduzPerks none{.modifiers = {.decalDurationMultiplier = 1}};
    const DivAduzPerks* perks = OfTier(Perks(), playerTier);
    return perks ? *perks : none;
}

void DivAduzPerks::Describe(Engine::Fields& fields) {
    fields("Tier", tier)("Modifiers", modifiers);
}
void DivAduzFreeTrialConfig::Describe(Engine::Fields& fields) {
    fields("Enabled", enabled)("Duration", duration);
}
void DivAduzReminderConfig::Describe(Engine::Fields& fields) {
    fields("Enabled", enabled)("Cooldown", cooldown)("NumberOfWinsToDisplay", numberOfWinsToDisplay);
}

void DivAduzData::KeepDeliveryTimes() {
    ChangeConfig([](DivAduzConfig& config) {
        // The discount is a fraction, so 0 leaves the full duration. The other perks stay as
        // configured.
        for (DivAduzPerks& perks : config.perks) perks.modifiers.upgradeDurationDiscount = 0;
    });
}

}  // namespace Stratolance
