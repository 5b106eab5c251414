#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct JetMovementConfig {
    void Describe(Engine::Fields&) {}
};

class JetMovementData : public RemoteConfigurableData<JetMovementConfig> {};

}  // namespace Stratolance
