#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct PurchasableItems {
    void Describe(Engine::Fields&) {}
};

class PurchasableData : public RemoteConfigurableData<PurchasableItems> {};

}  // namespace Stratolance
