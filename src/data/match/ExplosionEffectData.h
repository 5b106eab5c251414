#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct ExplosionConfig {
    void Describe(Engine::Fields&) {}
};

class ExplosionEffectData : public RemoteConfigurableData<ExplosionConfig> {};

}  // namespace Stratolance
