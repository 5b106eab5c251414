#pragma once

#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// Price per second for the part of the waiting time between this entry's timeSec and that of the previous entry.
struct SkipDeliveryCost {
    int64_t timeSec = 0;
    float costSeconds = 0;

    void Describe(Engine::Fields& fields) { fields("TimeSec", timeSec)("CostSeconds", costSeconds); }
};

/// Prices in hard currency for skipping the rest of a delivery. Entries are ordered from long times to short ones.
class SkipDeliveryCostData : public RemoteConfigurableData<std::vector<SkipDeliveryCost>> {
public:
    const std::vector<SkipDeliveryCost>& SkipDeliveryCostsList() const { return RemoteConfig(); }

    int64_t CalculateCost(Engine::TimeSpan remaining) const { return CalculateCost(float(remaining.TotalSeconds())); }
    int64_t CalculateCost(float secondsRemaining) const;
};

}  // namespace Stratolance
