#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct ControllerInputConfig {
    void Describe(Engine::Fields&) {}
};

class ControllerInputData : public RemoteConfigurableData<ControllerInputConfig> {};

}  // namespace Stratolance
