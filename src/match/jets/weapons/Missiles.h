#pragma once

#include <vector>

#include "engine/physics/RigidBody.h"
#include "match/jets/model/AircraftVisual.h"
#include "match/jets/scene/MatchContext.h"
#include "match/jets/state/MissileComponent.h"
#include "match/jets/state/TargetableComponent.h"
#include "match/jets/weapons/Effects.h"
#include "match/jets/weapons/TemplatePool.h"

namespace Stratolance {
class CountermeasureData;
}

namespace Stratolance::Match {

class CollisionReference;

/// Flies a missile: speeds up, turns after its target, loses it, explodes. Switched off for missiles that a match
/// server flies. Beside a body and a trigger.
class MissileMovementSystem : public Engine::Component, public Engine::TriggerListener {
public:
    /// Ticks after which it explodes by itself.
    static constexpr int32_t ExpirationTick = 600;
    /// Before this tick it flies straight on.
    static constexpr int32_t FollowTick = 16;

    /// Flies so many ticks.
    void HandleTick(int deltaTick);

    void OnCreate() override;
    void OnEnable() override;
    void OnTriggerEnter(Engine::Collider& other) override;

private:
    void SimulateTick();
    /// Turns the nose towards the target, or loses it.
    Engine::Vector3 Home(Engine::Vector3 position, Engine::Vector3 forward);
    void HandleCountermeasure(const std::string& countermeasureId);
    /// The contact was somewhere on the way of the last ticks.
    void GoBackTo(const Engine::Collider& struck);
    void Strike(const CollisionReference& struck);
    void Collide();

    Companion<MissileComponent> missile{this};
    Companion<Engine::RigidBody> body{this};
    int32_t ticks = 0;
    bool disposed = false;
    /// Before the last ticks.
    Engine::Vector3 lastPlace;
    Engine::Subscriptions subscriptions;
};

/// Shows a missile with its trail, and its explosion.
class MissileAnimationSystem : public Engine::Component {
public:
    /// A pooled trail of the missile's type; without one, the template's own.
    void Initialize(IParticleEffect* pooledTrail);
    void Show();
    void Hide();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void HandleExploded();

    Companion<MissileComponent> missile{this};
    /// Holds everything that is seen.
    Engine::Ref<Engine::Entity> effects;
    Engine::Ref<Engine::Entity> defaultTrail;
    Engine::Ref<IParticleEffect> trail;
    Engine::Subscription subscription;
};

/// All missiles of a match. Moves those that fly, in the order in which they were launched, and after the jets: in a
/// long frame they would else chase a place that their target left many ticks ago.
class MissilePool : public Engine::Component {
public:
    // Of any missile
    Engine::Event<MissileComponent&, const DamageReport&> OnHit;
    /// With the target that it lost; true: a countermeasure deflected it.
    Engine::Event<MissileComponent&, TargetableComponent*, bool> OnMissed;

    /// Set it up, then activate its object. Its systems are switched off at first.
    MissileComponent& Get();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { subscription.Reset(); }
    void OnDestroy() override { pool.Clear(); }

private:
    void HandleTick(int deltaTick);
    void Release(MissileComponent& missile);

    int poolSize = 12;
    std::string missileTemplate = "match/Missile";
    TemplatePool<MissileComponent> pool;
    struct Flying {
        MissileComponent* missile;
        MissileMovementSystem* movement;
        /// Whoever launched it has already brought it to that tick.
        int32_t launchTick;
    };
    std::vector<Flying> flying;
    Engine::Subscription subscription;
    Engine::Subscriptions missileSubscriptions;
};

}  // namespace Stratolance::Match
