/*
 * Declares a section of the remote configuration that describes no fields.
 */
#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct AdvancedControlsConfig {
    void Describe(Engine::Fields&) {}
};

class AdvancedMoveData : public RemoteConfigurableData<AdvancedControlsConfig> {};

}  // namespace Stratolance
