#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct StratoCupConfig {
    void Describe(Engine::Fields&) {}
};

class StratoCupData : public RemoteConfigurableData<StratoCupConfig> {};

}  // namespace Stratolance
