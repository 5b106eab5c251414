#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct EnvironmentsConfig {
    void Describe(Engine::Fields&) {}
};

class EnvironmentData : public RemoteConfigurableData<EnvironmentsConfig> {};

}  // namespace Stratolance
