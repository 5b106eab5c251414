#pragma once

#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct SkipDeliveryCost {
    int64_t timeSec = 0;
    float costSeconds = 0;
    void Describe(Engine::Fields& fields) { fields("TimeSec", timeSec)("CostSeconds", costSeconds); }
};

class SkipDeliveryCostData : public RemoteConfigurableData<std::vector<SkipDeliveryCost>> {};

}  // namespace Stratolance
