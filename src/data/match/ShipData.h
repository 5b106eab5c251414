#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct ShipsConfig {
    void Describe(Engine::Fields&) {}
};

class ShipData : public RemoteConfigurableData<ShipsConfig> {};

}  // namespace Stratolance
