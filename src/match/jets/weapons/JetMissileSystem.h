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

/// State of a rapid-fire shot, which launches several missiles one after the other.
class RapidShootComponent : public Engine::Component {
public:
    /// Seconds between two missiles.
    static constexpr float RapidFireTickRate = 0.5f;

    bool isShooting = false;
    int32_t remainingShots = 0;
    /// Shot index of the newest missile, in spite of the name.
    int32_t firstShotIndex = 0;
    /// Number of ticks by which each missile is moved forward at its launch, to make up for the network delay.
    int32_t delayCompensation = 0;
    Engine::Ref<TargetableComponent> target;
};

/// A jet's missile launcher.
class JetMissileSystem : public JetSystem {
public:
    /// Passes the missile and its shot index.
    Engine::Event<MissileComponent&, int32_t> OnShot;
    Engine::Event<TargetableComponent*, const Missile&, const DamageReport&> OnHit;
    /// Passes the lost target, and true if a countermeasure deflected the missile.
    Engine::Event<TargetableComponent*, bool> OnMissed;
    /// Raised if more missiles are to follow. Passes the target, the missile's type, its shot index, and the delay as
    /// for DeployMissile.
    Engine::Event<TargetableComponent*, const Missile&, int32_t, int32_t> OnRapidShot;

    /// Applies to missiles that are fired from now on.
    DamageMultiplier damageMultiplier;
    void ApplyDamageMultiplier(float factor) { damageMultiplier *= factor; }
    /// Launches a missile that was scheduled for this tick. Moves it forward at once by the ticks that have passed
    /// since then, and by `delay` more ticks to make up for the network delay.
    void DeployMissile(TargetableComponent* target, const Missile& type, int32_t tick, int32_t delay,
                       int32_t shotIndex);

    void ApplyDumbBotSetup(const protos::DumbBotSetup& setup) override;
    bool StopsWhenDestroyed() const override { return true; }
    void OnCreate() override;
    void OnEnable() override;

private:
    void HandleShootMissile(int32_t slotIndex, int32_t shotIndex, int32_t tick, int32_t delay);
    TargetableComponent* NearestEnemyAhead() const;

    Companion<InputComponent> inputComponent{this};
    Companion<MissileReloadComponent> missileReloadComponent{this};
    Companion<RapidShootComponent> rapidShootComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<TargetComponent> targetComponent{this};
    Companion<TeamComponent> teamComponent{this};
    Companion<HealthComponent> healthComponent{this};
    /// Kept while the launcher is disabled, because its missiles still fly.
    Engine::Subscriptions missileSubscriptions;
};

}  // namespace Stratolance::Match
