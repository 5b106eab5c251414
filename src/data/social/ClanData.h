#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct ClanConfig {
    void Describe(Engine::Fields&) {}
};

class ClanData : public RemoteConfigurableData<ClanConfig> {};

}  // namespace Stratolance
