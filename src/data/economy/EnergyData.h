#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct EnergyConfig {
    void Describe(Engine::Fields&) {}
};

class EnergyData : public RemoteConfigurableData<EnergyConfig> {};

}  // namespace Stratolance
