#pragma once

#include <vector>

#include "data/RemoteConfigurableData.h"

namespace protos {
class StarTierConfig;
}

namespace Stratolance {

struct StarTier {
    int fragments = 0;
    /// In shards.
    int currencyCostToUnlockNextTier = 0;
    /// Share that the tier adds to an aircraft's attack and durability.
    float statIncrement = 0;

    void Describe(Engine::Fields& fields);
};

struct StarTierConfig {
    /// The first is that of an aircraft without star fragments, and so on.
    std::vector<StarTier> tiers;
    void Describe(Engine::Fields& fields);
};

/// How aircraft rise in stars.
class StarTierData : public RemoteConfigurableData<StarTierConfig> {
public:
    const Stratolance::StarTierConfig& StarTierConfig() const { return RemoteConfig(); }
    /// Null, for a login without star tiers, changes nothing.
    void LoadFromProto(const protos::StarTierConfig* message);
};

}  // namespace Stratolance
