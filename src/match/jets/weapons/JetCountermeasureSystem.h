#pragma once

#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/TargetableComponent.h"
#include "match/jets/state/WeaponComponents.h"

namespace Stratolance::Match {

/// Uses a jet's countermeasures. Each keeps missiles from choosing the jet for a while; those that follow it already
/// hear of it themselves.
class JetCountermeasureSystem : public JetSystem {
public:
    /// startingTick: when it was to begin; what has passed since is missing from the protection.
    void Shoot(int32_t startingTick);

    void OnEnable() override;

private:
    void HandleTick(int deltaTick);
    void StopImmunity();

    Companion<InputComponent> inputComponent{this};
    Companion<CountermeasureComponent> countermeasureComponent{this};
    Companion<TargetableComponent> targetableComponent{this};
    Companion<HealthComponent> healthComponent{this};
};

}  // namespace Stratolance::Match
