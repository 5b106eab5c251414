#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct BattlePassConfig {
    bool enabled = false;
    void Describe(Engine::Fields& fields) { fields("Enabled", enabled); }
};

/// Says whether the battle pass is enabled. MetagameBattlePassRequestor fetches its milestones and missions.
class BattlePassData : public RemoteConfigurableData<BattlePassConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
};

}  // namespace Stratolance
