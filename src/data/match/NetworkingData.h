#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct NetworkingConfig {
    void Describe(Engine::Fields&) {}
};

class NetworkingData : public RemoteConfigurableData<NetworkingConfig> {};

}  // namespace Stratolance
