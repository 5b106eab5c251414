#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct MilitaryContractsConfig {
    void Describe(Engine::Fields&) {}
};

class MilitaryContractsData : public RemoteConfigurableData<MilitaryContractsConfig> {};

}  // namespace Stratolance
