#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct CloudsConfig {
    void Describe(Engine::Fields&) {}
};

class CloudsData : public RemoteConfigurableData<CloudsConfig> {};

}  // namespace Stratolance
