#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct ClanWarsConfig {
    void Describe(Engine::Fields&) {}
};

class ClanWarsData : public RemoteConfigurableData<ClanWarsConfig> {};

}  // namespace Stratolance
