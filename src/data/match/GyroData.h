#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct GyroConfig {
    void Describe(Engine::Fields&) {}
};

class GyroData : public RemoteConfigurableData<GyroConfig> {};

}  // namespace Stratolance
