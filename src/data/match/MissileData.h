#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct MissileConfig {
    void Describe(Engine::Fields&) {}
};

class MissileData : public RemoteConfigurableData<MissileConfig> {};

}  // namespace Stratolance
