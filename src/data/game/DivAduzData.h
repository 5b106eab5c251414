#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct DivAduzConfig {
    void Describe(Engine::Fields&) {}
};

class DivAduzData : public RemoteConfigurableData<DivAduzConfig> {};

}  // namespace Stratolance
