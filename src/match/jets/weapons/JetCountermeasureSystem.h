#pragma once

#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/TargetableComponent.h"
#include "match/jets/state/WeaponComponents.h"

namespace Stratolance::Match {

/// Uses a jet's countermeasures. Each one keeps missiles from selecting the jet for a while. Missiles that already
/// follow the jet are notified and decide themselves whether they lose it.
class JetCountermeasureSystem : public JetSystem {
public:
    /// startingTick is the tick for which the countermeasure was scheduled. Ticks that have passed since are deducted
    /// from the protection.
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
