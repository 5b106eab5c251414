/*
 * Moves a match's bullets and turns their hits into damage. A bullet taken from the pool joins the
 * list of flying ones, which the pool advances on clock ticks. It goes back when it gets too old
 * or its trigger meets something that stops it; if that belongs to a jet or ship, Strike reports
 * the hit and applies damage first.
 */
#include "match/jets/weapons/Bullets.h"

#include "data/RemoteConfigCollection.h"
#include "data/game/GameUtils.h"
#include "data/match/BulletData.h"
#include "match/jets/state/CollisionReference.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/Identity.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<BulletComponent, BulletPool> registered;

uint32_t BulletComponent::LayerMask() const {
    constexpr uint32_t DefaultMask = MaskOfLayers({Layer::Default, Layer::Water, Layer::Plane});
    constexpr uint32_t EchoMask = MaskOfLayers({Layer::Default, Layer::Water, Layer::Echo});
    return echo ? EchoMask : DefaultMask;
}

void BulletComponent::HandleTick(int deltaTick) {
    ticks += deltaTick;
    if (ticks >= ExpirationTick) return pool->Release(*this);
    const float way = float(deltaTick) * Clock::DeltaTime * pool->BulletVelocity();
    body->MovePosition(Owner().Position() + Owner().Forward() * way);
}

void BulletComponent::OnTriggerEnter(Engine::Collider& other) {
    // Contacts on other layers don't stop the bullet, for example a jet when the bullet is meant
    // for echoes.
    if (!(LayerMask() >> other.Owner().Layer() & 1)) return;
    if (auto reference = other.Get<CollisionReference>()) {
        if (reference->owner == shooter) return;
        if (reference->owner) Strike(*reference);
    }
    pool->Release(*this);
}

void BulletComponent::Strike(const CollisionReference& struck) {
    // Listeners hear of the hit before the damage is applied, and also if no health is found.
    pool->OnHit(*this);
    const BulletConfig& config = pool->data->RemoteConfig();
    const float damage = config.bulletDamage * damageMultiplier;
    // With decay from tick 40 to 120, a bullet of age 80 gets 0.5, and the default curve leaves
    // 0.65. A damage of 10 decays to 6.5, and a bulletDamageDecayLerp of 0.5 makes that 8.25.
    const float age = Engine::InverseLerp(float(config.bulletDamageDecayMinTick),
                                          float(config.bulletDamageDecayMaxTick), float(ticks));
    const float decayed = damage * pool->bulletDamageDecayCurve.At(age);

    DamageSource source{.damageType = DamageType::MachineGun};
    if (auto id = shooter ? shooter->Get<IdComponent>() : nullptr) source.jetIndex = id->jetIndex;
    auto health = struck.HealthAt(Owner().Position());
    if (health) health->Damage(&source, Engine::Lerp(damage, decayed, config.bulletDamageDecayLerp));
}

void BulletPool::Describe(Engine::Fields& fields) {
    fields("poolSize", poolSize)("bulletTemplate", bulletTemplate)("bulletDamageDecayCurve", bulletDamageDecayCurve);
}

void BulletPool::OnCreate() {
    // Must be set before the pool is built, as the callback reads the collider radius from it.
    data = &MatchConfigs().BulletData();
    pool = TemplatePool<BulletComponent>(Owner(), bulletTemplate, poolSize, [this](BulletComponent& bullet) {
        bullet.pool = this;
        bullet.body = bullet.Get<Engine::RigidBody>();
        bullet.Get<Engine::SphereCollider>()->SetRadius(data->RemoteConfig().bulletColliderRadius);
    });
}

void BulletPool::OnEnable() {
    subscription = MatchClock().OnTick.Subscribe([this](int deltaTick) {
        for (size_t i = 0; i < flying.size();) {
            BulletComponent* bullet = flying[i];
            bullet->HandleTick(deltaTick);
            // A bullet released during its tick is erased and the next one moves into its place,
            // so the index must stay. Otherwise that next bullet would miss the tick.
            if (i < flying.size() && flying[i] == bullet) ++i;
        }
    });
}

float BulletPool::BulletVelocity() const {
    return data->BulletVelocity();
}

BulletComponent& BulletPool::Get() {
    BulletComponent& bullet = pool.Get();
    flying.push_back(&bullet);
    return bullet;
}

void BulletPool::Release(BulletComponent& bullet) {
    // A bullet may touch two colliders before it is gone. The second release finds nothing to
    // erase, so the bullet isn't given back twice.
    if (std::erase(flying, &bullet)) pool.Release(bullet);
}

}  // namespace Stratolance::Match
