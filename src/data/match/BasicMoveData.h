#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct BasicControlsConfig {
    /// Part of the section; no control scheme reads it.
    float brakingAgility = 0;
    void Describe(Engine::Fields& fields) { fields("BrakingAgility", brakingAgility); }
};

class BasicMoveData : public RemoteConfigurableData<BasicControlsConfig> {};

}  // namespace Stratolance
