#pragma once

#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// Perks that members of the ace club get in one player tier.
struct PerkModifiers {
    int lootboxExtraSlots = 0, extraEnergyCharges = 0;
    /// A factor for the duration. The discounts and the bonus below are fractions.
    float decalDurationMultiplier = 0;
    float upgradeDurationDiscount = 0, lootboxOpeningDurationDiscount = 0;
    /// Only displayed: the server adds the bonus.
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
    /// Duration in seconds.
    int64_t duration = 0;
    void Describe(Engine::Fields& fields);
};

struct DivAduzReminderConfig {
    bool enabled = false;
    /// Minimum number of hours between two reminders.
    int64_t cooldown = 0;
    int numberOfWinsToDisplay = 0;

    void Describe(Engine::Fields& fields);
};

struct DivAduzConfig {
    bool enabledForActiveMembers = false, enabled = false;
    int daysBeforeRenewal = 0;
    int minTierToUnlock = 0;
    /// Perks of each player tier, beginning with the first.
    std::vector<DivAduzPerks> perks;
    DivAduzFreeTrialConfig freeTrial;
    DivAduzReminderConfig reminder;
    bool useNewPopup = false;

    void Describe(Engine::Fields& fields);
};

/// Configuration of the ace club, a paid membership.
class DivAduzData : public RemoteConfigurableData<DivAduzConfig> {
public:
    int DaysBeforeRenewal() const { return RemoteConfig().daysBeforeRenewal; }
    const std::vector<DivAduzPerks>& Perks() const { return RemoteConfig().perks; }
    const DivAduzFreeTrialConfig& FreeTrial() const { return RemoteConfig().freeTrial; }
    const DivAduzReminderConfig& Reminder() const { return RemoteConfig().reminder; }
    bool UseNewPopup() const { return RemoteConfig().useNewPopup; }

    /// Returns whether the club is enabled for a player.
    bool Enabled(bool hasDivAduz, int tier) const {
        const DivAduzConfig& config = RemoteConfig();
        return (config.enabledForActiveMembers && hasDivAduz) || (config.enabled && tier >= config.minTierToUnlock);
    }
    /// Returns the perks of a player tier, or of the nearest tier that has any. Returns perks without effect if none
    /// are configured.
    const DivAduzPerks& GetByTier(int playerTier) const;
    /// Removes the discount on the delivery time of upgrades. Used in the new economy.
    void KeepDeliveryTimes();
};

}  // namespace Stratolance
