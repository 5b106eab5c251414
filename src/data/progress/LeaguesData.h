#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct LeagueConfig {
    void Describe(Engine::Fields&) {}
};

class LeaguesData : public RemoteConfigurableData<LeagueConfig> {};

}  // namespace Stratolance
