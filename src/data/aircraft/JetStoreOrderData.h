#pragma once

#include <string>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct JetStoreOrderConfig {
    std::vector<std::string> order;
    void Describe(Engine::Fields& fields) { fields("Order", order); }
};

/// Order in which the battle pass lists aircraft of the same tier, when the player chooses one for a paint job. Other
/// screens sort with AircraftSortUtils.
class JetStoreOrderData : public RemoteConfigurableData<JetStoreOrderConfig> {
public:
    const std::vector<std::string>& JetStoreOrder() const { return RemoteConfig().order; }
};

}  // namespace Stratolance
