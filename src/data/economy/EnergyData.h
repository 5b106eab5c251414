/*
 * Holds the energy settings and gives read access to them. The getters ask RemoteConfig() on each
 * call, so they follow the configuration in force.
 */
#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct EnergyConfig {
    bool enabled = false;
    int maxCharges = 0, chargesPerMatch = 0;
    int freeRechargeDurationSeconds = 0;
    /// Id of the product that refills all charges.
    std::string refillPurchaseId;

    void Describe(Engine::Fields& fields) {
        fields("Enabled", enabled)("MaxCharges", maxCharges)("ChargesPerMatch", chargesPerMatch);
        fields("FreeRechargeDurationSeconds", freeRechargeDurationSeconds)("RefillPurchaseId", refillPurchaseId);
    }
};

/// Configuration of the energy that online matches consume.
class EnergyData : public RemoteConfigurableData<EnergyConfig> {
public:
    // The other getters don't look at this flag, so callers have to check it before they use the
    // numbers.
    bool Enabled() const { return RemoteConfig().enabled; }
    int MaxCharges() const { return RemoteConfig().maxCharges; }
    int ChargesPerMatch() const { return RemoteConfig().chargesPerMatch; }
    Engine::TimeSpan FreeRechargeDuration() const {
        return Engine::TimeSpan::FromSeconds(RemoteConfig().freeRechargeDurationSeconds);
    }
    // Refers to the string inside the configuration; copy it to keep the value across a change.
    const std::string& RefillPurchaseId() const { return RemoteConfig().refillPurchaseId; }
};

}  // namespace Stratolance
