#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct BattlePassConfig {
    bool enabled = false;
    void Describe(Engine::Fields& fields) { fields("Enabled", enabled); }
};

/// Configuration that enables the battle pass. Its content comes with the answers to its own requests.
class BattlePassData : public RemoteConfigurableData<BattlePassConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
};

}  // namespace Stratolance
