#pragma once

#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/Identity.h"
#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/state/WeaponComponents.h"
#include "match/jets/weapons/Missiles.h"

namespace Stratolance::Match {

/// The missiles of one shot after its first.
class RapidShootComponent : public Engine::Component {
public:
    /// Seconds between them.
    static constexpr float RapidFireTickRate = 0.5f;

    bool isShooting = false;
    int32_t remainingShots = 0;
    /// Of the last missile.
    int32_t firstShotIndex = 0;
    /// Ticks that each missile has to make up.
    int32_t delayCompensation = 0;
    Engine::Ref<TargetableComponent> target;
};

/// A jet's missile launcher.
class JetMissileSystem : public JetSystem {
public:
    /// With the shot's index.
    Engine::Event<MissileComponent&, int32_t> OnShot;
    Engine::Event<TargetableComponent*, const Missile&, const DamageReport&> OnHit;
    /// True: a countermeasure deflected it.
    Engine::Event<TargetableComponent*, bool> OnMissed;
    /// More missiles are to follow: the type, the shot's index and the delay to make up.
    Engine::Event<TargetableComponent*, const Missile&, int32_t, int32_t> OnRapidShot;

    /// Of the missiles fired from now on.
    DamageMultiplier damageMultiplier;
    void ApplyDamageMultiplier(float factor) { damageMultiplier *= factor; }
    /// tick: when it was to leave; delay: further ticks that it has to make up.
    void DeployMissile(TargetableComponent* target, const Missile& type, int32_t tick, int32_t delay,
                       int32_t shotIndex);

    void ApplyDumbBotSetup(const protos::DumbBotSetup& setup) override;
    bool StopsWhenDestroyed() const override { return true; }
    void OnCreate() override;
    void OnEnable() override;

private:
    void HandleShootMissile(int32_t slotIndex, int32_t shotIndex, int32_t tick, int32_t delay);
    TargetableComponent* NearestEnemy() const;

    Companion<InputComponent> inputComponent{this};
    Companion<MissileReloadComponent> missileReloadComponent{this};
    Companion<RapidShootComponent> rapidShootComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<TargetComponent> targetComponent{this};
    Companion<TeamComponent> teamComponent{this};
    Companion<HealthComponent> healthComponent{this};
    /// Also while the launcher is switched off: its missiles still fly.
    Engine::Subscriptions missileSubscriptions;
};

}  // namespace Stratolance::Match
