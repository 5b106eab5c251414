#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct BasicControlsConfig {
    /// Only kept because servers send it. No control scheme uses it.
    float brakingAgility = 0;
    void Describe(Engine::Fields& fields) { fields("BrakingAgility", brakingAgility); }
};

class BasicMoveData : public RemoteConfigurableData<BasicControlsConfig> {};

}  // namespace Stratolance
