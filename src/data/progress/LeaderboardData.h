#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct LeaderboardConfigs {
    void Describe(Engine::Fields&) {}
};

class LeaderboardData : public RemoteConfigurableData<LeaderboardConfigs> {};

}  // namespace Stratolance
