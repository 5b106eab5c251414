#pragma once

#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// What an active pass does for players of one tier.
struct PerkModifiers {
    int lootboxExtraSlots = 0, extraEnergyCharges = 0;
    /// A factor; the others are fractions taken off or added.
    float decalDurationMultiplier = 0;
    float upgradeDurationDiscount = 0, lootboxOpeningDurationDiscount = 0;
    /// Only shown: the server adds it.
    float matchSoftCurrencyBonus = 0;

    void Describe(Engine::Fields& fields);
};

struct DivAduzPerks {
    int tier = 0;
    PerkModifiers modifiers;
    void Describe(Engine::Fields& fields);
};

struct DivAduzFreeTrialConfig {
    bool enabled = false;
    /// Seconds.
    int64_t duration = 0;
    void Describe(Engine::Fields& fields);
};

struct DivAduzReminderConfig {
    bool enabled = false;
    /// Hours.
    int64_t cooldown = 0;
    int numberOfWinsToDisplay = 0;

    void Describe(Engine::Fields& fields);
};

struct DivAduzConfig {
    bool enabledForActiveMembers = false, enabled = false;
    int daysBeforeRenewal = 0;
    int minTierToUnlock = 0;
    /// One for each tier, from the first.
    std::vector<DivAduzPerks> perks;
    DivAduzFreeTrialConfig freeTrial;
    DivAduzReminderConfig reminder;
    bool useNewPopup = false;

    void Describe(Engine::Fields& fields);
};

/// The ace club, which players subscribe to.
class DivAduzData : public RemoteConfigurableData<DivAduzConfig> {
public:
    int DaysBeforeRenewal() const { return RemoteConfig().daysBeforeRenewal; }
    const std::vector<DivAduzPerks>& Perks() const { return RemoteConfig().perks; }
    const DivAduzFreeTrialConfig& FreeTrial() const { return RemoteConfig().freeTrial; }
    const DivAduzReminderConfig& Reminder() const { return RemoteConfig().reminder; }
    bool UseNewPopup() const { return RemoteConfig().useNewPopup; }

    /// Whether the club is on for a player.
    bool Enabled(bool hasDivAduz, int tier) const {
        const DivAduzConfig& config = RemoteConfig();
        return (config.enabledForActiveMembers && hasDivAduz) || (config.enabled && tier >= config.minTierToUnlock);
    }
    /// Of the nearest tier that has perks; without any, perks that do nothing.
    const DivAduzPerks& GetByTier(int playerTier) const;
    /// Upgrades don't arrive sooner for members.
    void KeepDeliveryTimes();
};

}  // namespace Stratolance
