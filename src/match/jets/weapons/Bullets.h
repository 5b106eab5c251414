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

/// A bullet: flies straight on for five seconds, or until it touches something. Pooled, beside a body and a trigger.
class BulletComponent : public Engine::Component, public Engine::TriggerListener {
public:
    /// Ticks until it disappears.
    static constexpr int32_t ExpirationTick = 200;

    /// The firing jet, which it never hits.
    Engine::Ref<Engine::Entity> shooter;
    /// 0 for those that are only to be seen.
    float damageMultiplier = 1;
    /// Hits jets where their echoes are.
    bool echo = false;

    /// Flies so many ticks.
    void HandleTick(int deltaTick);
    /// In ticks.
    int32_t Age() const { return ticks; }
    /// The layers that stop it.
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

/// All bullets of a match. Moves those that fly, in the order in which they were fired.
class BulletPool : public Engine::Component {
public:
    /// A bullet has struck a jet or a part of a ship.
    Engine::Event<BulletComponent&> OnHit;

    /// Set it up, then activate its object: from then on it flies.
    BulletComponent& Get();
    void Release(BulletComponent& bullet);
    /// In the order in which they were fired. The last ones may not be active yet.
    const std::vector<BulletComponent*>& Flying() const { return flying; }
    /// Units per second.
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
    /// What is left of the damage, by the share of the decay time.
    Engine::Curve bulletDamageDecayCurve = Engine::Curve::Line(0, 1, 1, 0.3f);

    TemplatePool<BulletComponent> pool;
    std::vector<BulletComponent*> flying;
    const BulletData* data = nullptr;
    Engine::Subscription subscription;
};

}  // namespace Stratolance::Match
