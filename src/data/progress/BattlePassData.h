#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct BattlePassConfig {
    void Describe(Engine::Fields&) {}
};

class BattlePassData : public RemoteConfigurableData<BattlePassConfig> {};

}  // namespace Stratolance
