#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct UpdateConfig {
    void Describe(Engine::Fields&) {}
};

class UpdateData : public RemoteConfigurableData<UpdateConfig> {};

}  // namespace Stratolance
