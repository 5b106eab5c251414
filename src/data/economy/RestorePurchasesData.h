#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct RestorePurchasesConfig {
    void Describe(Engine::Fields&) {}
};

class RestorePurchasesData : public RemoteConfigurableData<RestorePurchasesConfig> {};

}  // namespace Stratolance
