#pragma once

#include "data/RemoteConfigurableData.h"

namespace protos {
class GamemodesConfig;
}

namespace Stratolance {

struct GamemodesConfig {
    void Describe(Engine::Fields&) {}
};

class GamemodesData : public RemoteConfigurableData<GamemodesConfig> {
public:
    /// Null, for a login without game modes, changes nothing.
    void LoadFromProto(const protos::GamemodesConfig*) {}
};

}  // namespace Stratolance
