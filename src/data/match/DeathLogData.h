#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct DeathLogConfig {
    void Describe(Engine::Fields&) {}
};

class DeathLogData : public RemoteConfigurableData<DeathLogConfig> {};

}  // namespace Stratolance
