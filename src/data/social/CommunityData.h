#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct CommunityConfig {
    void Describe(Engine::Fields&) {}
};

class CommunityData : public RemoteConfigurableData<CommunityConfig> {};

}  // namespace Stratolance
