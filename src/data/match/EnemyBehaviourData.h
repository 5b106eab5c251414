#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct EnemyBehaviourConfig {
    void Describe(Engine::Fields&) {}
};

class EnemyBehaviourData : public RemoteConfigurableData<EnemyBehaviourConfig> {};

}  // namespace Stratolance
