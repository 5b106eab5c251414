#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct BasicControlsConfig {
    void Describe(Engine::Fields&) {}
};

class BasicMoveData : public RemoteConfigurableData<BasicControlsConfig> {};

}  // namespace Stratolance
