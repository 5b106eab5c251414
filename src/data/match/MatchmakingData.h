#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct MatchmakingConfig {
    void Describe(Engine::Fields&) {}
};

class MatchmakingData : public RemoteConfigurableData<MatchmakingConfig> {};

}  // namespace Stratolance
