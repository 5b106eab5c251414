#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct JetCameraConfig {
    void Describe(Engine::Fields&) {}
};

class JetCameraData : public RemoteConfigurableData<JetCameraConfig> {};

}  // namespace Stratolance
