#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct InstantRespawnConfig {
    void Describe(Engine::Fields&) {}
};

class InstantRespawnData : public RemoteConfigurableData<InstantRespawnConfig> {};

}  // namespace Stratolance
