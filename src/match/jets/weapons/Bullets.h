#pragma once

#include <vector>

#include "engine/base/Curve.h"
#include "engine/physics/RigidBody.h"
#include "match/jets/scene/MatchContext.h"
#include "match/jets/weapons/TemplatePool.h"

namespace Stratolance {
class BulletData;
}

namespace Stratolance::Match {

class BulletPool;
class CollisionReference;

/// A bullet. Flies straight ahead for five seconds or until it touches something. Pooled. Its entity has a RigidBody
/// and a trigger collider.
class BulletComponent : public Engine::Component, public Engine::TriggerListener {
public:
    /// Age in ticks at which the bullet disappears.
    static constexpr int32_t ExpirationTick = 200;

    /// The jet that fired the bullet, which never hits it.
    Engine::Ref<Engine::Entity> shooter;
    /// 0 for a bullet that is only shown and causes no damage.
    float damageMultiplier = 1;
    /// If true, the bullet hits the echoes of jets instead of the jets (see EchoSystem).
    bool echo = false;

    /// Moves the bullet by this many ticks.
    void HandleTick(int deltaTick);
    /// Age in ticks.
    int32_t Age() const { return ticks; }
    /// The physics layers that stop the bullet.
    uint32_t LayerMask() const;

    void OnEnable() override { ticks = 0; }
    void OnTriggerEnter(Engine::Collider& other) override;

private:
    friend class BulletPool;

    void Strike(const CollisionReference& struck);

    BulletPool* pool = nullptr;
    Engine::RigidBody* body = nullptr;
    int32_t ticks = 0;
};

/// All bullets of a match. Moves the flying ones in the order in which they were fired.
class BulletPool : public Engine::Component {
public:
    /// Raised when a bullet has hit a jet or a part of a ship.
    Engine::Event<BulletComponent&> OnHit;

    /// Returns an inactive bullet. Set it up, then activate its entity to let it fly.
    BulletComponent& Get();
    void Release(BulletComponent& bullet);
    /// Returns the bullets in the order in which they were fired. The last ones may not be active yet.
    const std::vector<BulletComponent*>& Flying() const { return flying; }
    /// Metres per second.
    float BulletVelocity() const;

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { subscription.Reset(); }
    void OnDestroy() override { pool.Clear(); }

private:
    friend class BulletComponent;

    int poolSize = 150;
    std::string bulletTemplate = "match/Bullet";
    /// Fraction of the damage that remains, by the fraction of the decay time that has passed.
    Engine::Curve bulletDamageDecayCurve = Engine::Curve::Line(0, 1, 1, 0.3f);

    TemplatePool<BulletComponent> pool;
    std::vector<BulletComponent*> flying;
    const BulletData* data = nullptr;
    Engine::Subscription subscription;
};

}  // namespace Stratolance::Match
