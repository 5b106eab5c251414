/*
 * Holds the energy rules of matches: whether one can start without energy, and how much energy
 * raises the rewards. Describe ties the values to their names in the remote configuration, and the
 * getters read the current configuration at each call.
 */
#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

// The defaults are strict: no start without energy, and factors of 0, which turn a reward
// multiplied by them into 0.
struct MatchmakingConfig {
    bool permitStartMatchWithoutEnergy = false;
    // Factors for the rewards of matches that cost energy.
    float consumedEnergyXPMultiplier = 0, consumedEnergySoftCurrencyMultiplier = 0;

    void Describe(Engine::Fields& fields) {
        fields("PermitStartMatchWithoutEnergy", permitStartMatchWithoutEnergy);
        fields("ConsumedEnergyXPMultiplier", consumedEnergyXPMultiplier);
        fields("ConsumedEnergySoftCurrencyMultiplier", consumedEnergySoftCurrencyMultiplier);
    }
};

/// Configuration of the role of energy in matches.
class MatchmakingData : public RemoteConfigurableData<MatchmakingConfig> {
public:
    bool PermitStartMatchWithoutEnergy() const { return RemoteConfig().permitStartMatchWithoutEnergy; }
    float ConsumedEnergyXPMultiplier() const { return RemoteConfig().consumedEnergyXPMultiplier; }
    float ConsumedEnergySoftCurrencyMultiplier() const { return RemoteConfig().consumedEnergySoftCurrencyMultiplier; }
};

}  // namespace Stratolance
