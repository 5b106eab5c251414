#pragma once

#include "match/jets/state/Damage.h"
#include "match/jets/state/TargetableComponent.h"

namespace Stratolance {
struct Missile;
}

namespace Stratolance::Match {

struct MissileTemplates;

/// A missile in flight, with its type, its target and its events. Missiles are pooled: if you keep a pointer to one,
/// also store its Use, and compare it before you use the missile again.
class MissileComponent : public Engine::Component {
public:
    /// The missile's type. Owned by the missile table.
    const Missile* config = nullptr;
    /// Trail, explosion and sounds of the missile's type. Null if it has none.
    const MissileTemplates* templates = nullptr;
    /// Metres per second.
    float speed = 0;
    float damageMultiplier = 1;
    /// True if a match server decides what this missile hits and what deflects it.
    bool isPredicted = false;
    /// Number of ticks that PredictedPosition looks ahead. 0 for missiles that are simulated locally.
    int32_t predictDelay = 0;
    /// Added to the missile's forward direction in each tick, to turn it towards the target.
    Engine::Vector3 angularForce;
    /// The jet that launched it.
    Engine::Ref<Engine::Entity> shooter;

    Engine::Event<> OnExploded, OnExplosionFinished;
    // Raised when the missile's target uses a countermeasure or is destroyed
    Engine::Event<const std::string&> OnCountermeasure;
    Engine::Event<> OnTargetDestroyed;
    /// Passes the missile's LastTarget, which may differ from what the missile hit.
    Engine::Event<TargetableComponent*, const Missile&, const DamageReport&> OnHit;
    /// Passes the lost target, and true if a countermeasure deflected the missile.
    Engine::Event<TargetableComponent*, bool> OnMissed;

    /// A number that changes each time the pool hands out this missile.
    uint32_t Use() const { return use; }

    /// Null if the missile has no target or has lost it.
    TargetableComponent* Target() const { return target.Get(); }
    /// Returns the target, even after it was destroyed, or after the missile has exploded. Null if the missile had no
    /// target or has missed it.
    TargetableComponent* LastTarget() const { return lastTarget.Get(); }
    void SetTarget(TargetableComponent* value);
    /// Stops following the target, which stays the LastTarget.
    void ReleaseTarget();
    Engine::Vector3 PredictedPosition() const;

    void Hit(const DamageReport& report);
    void Miss(bool deflected);
    /// Starts the explosion, which ends half a second later. A predicted missile waits up to three seconds for the
    /// server's missile to explode, too.
    void Explode();

    void OnEnable() override { ++use; }
    void OnDisable() override;

private:
    friend class MissilePool;

    Engine::Ref<TargetableComponent> target, lastTarget;
    uint32_t use = 0;
    /// Ticks until the explosion ends; -1 if it hasn't begun.
    int32_t explosionTicks = -1;
};

}  // namespace Stratolance::Match
