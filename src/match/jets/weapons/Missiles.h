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

/// Simulates a missile: it accelerates, turns towards its target, may lose it, and explodes. Disabled for missiles that
/// a match server simulates. Its entity has a RigidBody and a trigger collider.
class MissileMovementSystem : public Engine::Component, public Engine::TriggerListener {
public:
    /// Age in ticks at which the missile explodes by itself.
    static constexpr int32_t ExpirationTick = 600;
    /// Age in ticks at which the missile begins to follow its target.
    static constexpr int32_t FollowTick = 16;

    /// Moves the missile by this many ticks.
    void HandleTick(int deltaTick);

    void OnCreate() override;
    void OnEnable() override;
    void OnTriggerEnter(Engine::Collider& other) override;

private:
    void SimulateTick();
    /// Returns the new direction of the nose after turning towards the target. Drops the target if it is out of sight.
    Engine::Vector3 Home(Engine::Vector3 position, Engine::Vector3 forward);
    void HandleCountermeasure(const std::string& countermeasureId);
    /// Moves the missile back to the point of contact, which it passed during the latest ticks.
    void GoBackTo(const Engine::Collider& struck);
    void Strike(const CollisionReference& struck);
    void Collide();

    Companion<MissileComponent> missile{this};
    Companion<Engine::RigidBody> body{this};
    int32_t ticks = 0;
    bool disposed = false;
    /// Position before the latest ticks.
    Engine::Vector3 lastPlace;
    Engine::Subscriptions subscriptions;
};

/// Shows a missile with its trail and its explosion.
class MissileAnimationSystem : public Engine::Component {
public:
    /// Sets a trail from the pool for the missile's type. If it is null, the template's own trail is used.
    void Initialize(IParticleEffect* pooledTrail);
    void Show();
    void Hide();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void HandleExploded();

    Companion<MissileComponent> missile{this};
    /// Parent of all visible parts.
    Engine::Ref<Engine::Entity> effects;
    Engine::Ref<Engine::Entity> defaultTrail;
    Engine::Ref<IParticleEffect> trail;
    Engine::Subscription subscription;
};

/// All missiles of a match. Moves the flying ones after the jets, so that they follow their targets' newest positions.
class MissilePool : public Engine::Component {
public:
    // Events of all missiles
    Engine::Event<MissileComponent&, const DamageReport&> OnHit;
    /// Passes the lost target, and true if a countermeasure deflected the missile.
    Engine::Event<MissileComponent&, TargetableComponent*, bool> OnMissed;

    /// Returns an inactive missile with disabled systems. Set it up, then activate its entity.
    MissileComponent& Get();
    /// Call it for each explosion. Returns false if the last flash was too recent and too near: many flashes within a
    /// second can trigger seizures.
    bool MayFlash(Engine::Vector3 place);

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
        /// Tick up to which the launcher has already moved the missile.
        int32_t launchTick;
    };
    std::vector<Flying> flying;
    struct Flash {
        /// World time in seconds.
        double time = -1;
        Engine::Vector3 place;
    };
    Flash lastFlash;
    Engine::Subscription subscription;
    Engine::Subscriptions missileSubscriptions;
};

}  // namespace Stratolance::Match
