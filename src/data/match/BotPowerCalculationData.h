#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct BotPowerCalculationConfig {
    void Describe(Engine::Fields&) {}
};

class BotPowerCalculationData : public RemoteConfigurableData<BotPowerCalculationConfig> {};

}  // namespace Stratolance
