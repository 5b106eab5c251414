#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct ConstantsConfig {
    void Describe(Engine::Fields&) {}
};

class ConstantsData : public RemoteConfigurableData<ConstantsConfig> {};

}  // namespace Stratolance
