#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct CountermeasureConfig {
    void Describe(Engine::Fields&) {}
};

class CountermeasureData : public RemoteConfigurableData<CountermeasureConfig> {};

}  // namespace Stratolance
