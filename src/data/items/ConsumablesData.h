#pragma once

#include "data/RemoteConfigurableData.h"

namespace protos {
class ConsumablesConfig;
}

namespace Stratolance {

struct ConsumablesConfig {
    void Describe(Engine::Fields&) {}
};

class ConsumablesData : public RemoteConfigurableData<ConsumablesConfig> {
public:
    /// Null, for a login without consumables, changes nothing.
    void LoadFromProto(const protos::ConsumablesConfig*) {}
};

}  // namespace Stratolance
