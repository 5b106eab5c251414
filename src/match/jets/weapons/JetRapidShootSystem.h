#pragma once

#include "match/jets/JetSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"

namespace Stratolance::Match {

/// Fires the remaining missiles of a rapid-fire shot, until the jet is destroyed.
class JetRapidShootSystem : public JetSystem {
public:
    bool StopsWhenDestroyed() const override { return true; }
    void OnEnable() override;
    void OnDisable() override;

private:
    void Begin(TargetableComponent* target, const Missile& type, int32_t shotIndex, int32_t delay);
    void HandleTick(int32_t tick);

    Companion<RapidShootComponent> rapidShootComponent{this};
    Companion<JetMissileSystem> jetMissileSystem{this};
    /// Type of the missiles in the current burst.
    const Missile* config = nullptr;
    float elapsedTime = 0;
};

}  // namespace Stratolance::Match
