#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct JetHealthConfig {
    void Describe(Engine::Fields&) {}
};

class JetHealthData : public RemoteConfigurableData<JetHealthConfig> {};

}  // namespace Stratolance
