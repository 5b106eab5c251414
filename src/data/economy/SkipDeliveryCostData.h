#pragma once

#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// What a second costs that lies above timeSec and below the step before it.
struct SkipDeliveryCost {
    int64_t timeSec = 0;
    float costSeconds = 0;

    void Describe(Engine::Fields& fields) { fields("TimeSec", timeSec)("CostSeconds", costSeconds); }
};

/// The price, in hard currency, of not waiting for a delivery. Its steps go from long times to short ones.
class SkipDeliveryCostData : public RemoteConfigurableData<std::vector<SkipDeliveryCost>> {
public:
    const std::vector<SkipDeliveryCost>& SkipDeliveryCostsList() const { return RemoteConfig(); }

    int64_t CalculateCost(Engine::TimeSpan remaining) const { return CalculateCost(float(remaining.TotalSeconds())); }
    int64_t CalculateCost(float secondsRemaining) const;
};

}  // namespace Stratolance
