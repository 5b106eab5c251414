#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct AdsConfig {
    void Describe(Engine::Fields&) {}
};

class AdsData : public RemoteConfigurableData<AdsConfig> {};

}  // namespace Stratolance
