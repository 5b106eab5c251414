#pragma once

#include "match/jets/state/Damage.h"
#include "match/jets/state/TargetableComponent.h"

namespace Stratolance {
struct Missile;
}

namespace Stratolance::Match {

struct MissileTemplates;

/// A missile in flight: what it is, whom it follows and what happens to it. Pooled: whoever keeps one beyond a call
/// remembers its Use and compares.
class MissileComponent : public Engine::Component {
public:
    /// Of its type; belongs to the missile table.
    const Missile* config = nullptr;
    /// Its looks; null when there are none.
    const MissileTemplates* templates = nullptr;
    /// Units per second.
    float speed = 0;
    float damageMultiplier = 1;
    /// A match server has the real one, and says what misleads it and what it strikes.
    bool isPredicted = false;
    /// Ticks by which PredictedPosition looks ahead: 0 for simulated missiles.
    int32_t predictDelay = 0;
    /// Added to the nose's direction in each tick of homing.
    Engine::Vector3 angularForce;
    /// The jet that launched it.
    Engine::Ref<Engine::Entity> shooter;

    Engine::Event<> OnExploded, OnExplosionFinished;
    // What happens to its target
    Engine::Event<const std::string&> OnCountermeasure;
    Engine::Event<> OnTargetDestroyed;
    /// Its target, which may not be what it has struck.
    Engine::Event<TargetableComponent*, const Missile&, const DamageReport&> OnHit;
    /// True: a countermeasure deflected it.
    Engine::Event<TargetableComponent*, bool> OnMissed;

    /// Another one each time that the pool hands it out.
    uint32_t Use() const { return use; }

    /// Null once it is lost.
    TargetableComponent* Target() const { return target.Get(); }
    void SetTarget(TargetableComponent* value);
    Engine::Vector3 PredictedPosition() const;

    void Hit(const DamageReport& report);
    void Miss(bool deflected);
    /// The explosion is over half a second later. A predicted missile waits a while for the server's to explode, too.
    void Explode();

    void OnEnable() override { ++use; }
    void OnDisable() override;

private:
    friend class MissilePool;

    Engine::Ref<TargetableComponent> target;
    uint32_t use = 0;
    /// Ticks until its explosion is over; -1 before.
    int32_t explosionTicks = -1;
};

}  // namespace Stratolance::Match
