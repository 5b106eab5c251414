#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct MatchmakingConfig {
    bool permitStartMatchWithoutEnergy = false;
    // What matches that cost energy earn, as factors
    float consumedEnergyXPMultiplier = 0, consumedEnergySoftCurrencyMultiplier = 0;

    void Describe(Engine::Fields& fields) {
        fields("PermitStartMatchWithoutEnergy", permitStartMatchWithoutEnergy);
        fields("ConsumedEnergyXPMultiplier", consumedEnergyXPMultiplier);
        fields("ConsumedEnergySoftCurrencyMultiplier", consumedEnergySoftCurrencyMultiplier);
    }
};

/// What energy means for matches.
class MatchmakingData : public RemoteConfigurableData<MatchmakingConfig> {
public:
    bool PermitStartMatchWithoutEnergy() const { return RemoteConfig().permitStartMatchWithoutEnergy; }
    float ConsumedEnergyXPMultiplier() const { return RemoteConfig().consumedEnergyXPMultiplier; }
    float ConsumedEnergySoftCurrencyMultiplier() const { return RemoteConfig().consumedEnergySoftCurrencyMultiplier; }
};

}  // namespace Stratolance
