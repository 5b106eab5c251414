#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct BattlePassConfig {
    bool enabled = false;
    void Describe(Engine::Fields& fields) { fields("Enabled", enabled); }
};

/// Whether there is a battle pass; its content comes from the server.
class BattlePassData : public RemoteConfigurableData<BattlePassConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
};

}  // namespace Stratolance
