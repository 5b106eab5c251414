#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct CycleRefreshTriggers {
    /// True if the start of a match begins a new cycle, in which the player can be reminded again.
    bool onStartMatch = false;
    void Describe(Engine::Fields& fields) { fields("OnStartMatch", onStartMatch); }
};

struct OfferImpressionConfig {
    bool enabled = false;
    int offersPerCycle = 0;
    int minBattlesToDisplay = 0;
    CycleRefreshTriggers cycleRefreshers;

    void Describe(Engine::Fields& fields) {
        fields("Enabled", enabled)("OffersPerCycle", offersPerCycle)("MinBattlesToDisplay", minBattlesToDisplay);
        fields("CycleRefreshers", cycleRefreshers);
    }
};

/// Configuration of how often players are reminded of offers.
class OfferImpressionData : public RemoteConfigurableData<OfferImpressionConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
    int OffersPerCycle() const { return RemoteConfig().offersPerCycle; }
    int MinBattlesToDisplay() const { return RemoteConfig().minBattlesToDisplay; }
    const CycleRefreshTriggers& CycleRefreshers() const { return RemoteConfig().cycleRefreshers; }
};

}  // namespace Stratolance
