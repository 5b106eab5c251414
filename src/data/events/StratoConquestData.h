#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct StratoConquestConfig {
    void Describe(Engine::Fields&) {}
};

class StratoConquestData : public RemoteConfigurableData<StratoConquestConfig> {};

}  // namespace Stratolance
