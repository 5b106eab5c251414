#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct ArmsRaceConfig {
    void Describe(Engine::Fields&) {}
};

class ArmsRaceData : public RemoteConfigurableData<ArmsRaceConfig> {};

}  // namespace Stratolance
