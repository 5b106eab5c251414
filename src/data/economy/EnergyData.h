#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct EnergyConfig {
    bool enabled = false;
    int maxCharges = 0, chargesPerMatch = 0;
    int freeRechargeDurationSeconds = 0;
    /// The product that refills it.
    std::string refillPurchaseId;

    void Describe(Engine::Fields& fields) {
        fields("Enabled", enabled)("MaxCharges", maxCharges)("ChargesPerMatch", chargesPerMatch);
        fields("FreeRechargeDurationSeconds", freeRechargeDurationSeconds)("RefillPurchaseId", refillPurchaseId);
    }
};

/// The fuel that online matches use up.
class EnergyData : public RemoteConfigurableData<EnergyConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
    int MaxCharges() const { return RemoteConfig().maxCharges; }
    int ChargesPerMatch() const { return RemoteConfig().chargesPerMatch; }
    Engine::TimeSpan FreeRechargeDuration() const {
        return Engine::TimeSpan::FromSeconds(RemoteConfig().freeRechargeDurationSeconds);
    }
    const std::string& RefillPurchaseId() const { return RemoteConfig().refillPurchaseId; }
};

}  // namespace Stratolance
