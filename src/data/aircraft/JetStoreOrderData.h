#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct JetStoreOrderConfig {
    void Describe(Engine::Fields&) {}
};

class JetStoreOrderData : public RemoteConfigurableData<JetStoreOrderConfig> {};

}  // namespace Stratolance
