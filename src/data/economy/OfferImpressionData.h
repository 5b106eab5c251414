#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct OfferImpressionConfig {
    void Describe(Engine::Fields&) {}
};

class OfferImpressionData : public RemoteConfigurableData<OfferImpressionConfig> {};

}  // namespace Stratolance
