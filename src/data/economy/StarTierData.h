#pragma once

#include <vector>

#include "data/RemoteConfigurableData.h"

namespace protos {
class StarTierConfig;
}

namespace Stratolance {

struct StarTier {
    int fragments = 0;
    /// Cost of the next tier, in shards.
    int currencyCostToUnlockNextTier = 0;
    /// Fraction by which the tier increases an aircraft's fire power and durability.
    float statIncrement = 0;

    void Describe(Engine::Fields& fields);
};

struct StarTierConfig {
    /// Tiers, indexed by the aircraft's number of star fragments.
    std::vector<StarTier> tiers;
    void Describe(Engine::Fields& fields);
};

/// Configuration of the stars that improve aircraft.
class StarTierData : public RemoteConfigurableData<StarTierConfig> {
public:
    const Stratolance::StarTierConfig& StarTierConfig() const { return RemoteConfig(); }
    /// Does nothing if the message is null because the login contained no star tiers.
    void LoadFromProto(const protos::StarTierConfig* message);
};

}  // namespace Stratolance
