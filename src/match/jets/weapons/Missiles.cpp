/*
 * Takes missiles from launch through flight and explosion back into their pool. MissilePool hands
 * them out and ticks the flying ones; MissileMovementSystem steers them and handles contacts.
 * Contact or old age leads to MissileComponent::Explode, whose OnExploded event makes
 * MissileAnimationSystem show the explosion. The systems share their state through
 * MissileComponent: a negative explosionTicks means the missile is flying, otherwise it is the
 * countdown after which the pool takes the missile back.
 */
#include "match/jets/weapons/Missiles.h"

#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/CountermeasureData.h"
#include "data/match/MissileData.h"
#include "engine/physics/Physics.h"
#include "match/jets/state/CollisionReference.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/Identity.h"
#include "match/jets/targeting/JetTargetSystem.h"
#include "match/jets/weapons/AreaExplosion.h"
#include "match/jets/weapons/TemplatePoolCollection.h"

namespace Stratolance::Match {

using Engine::Vector3;

const Engine::RegisterComponents<MissileComponent, MissileMovementSystem, MissileAnimationSystem, MissilePool>
    registered;

// MissileComponent

void MissileComponent::SetTarget(TargetableComponent* value) {
    // The old target must forget the missile before the new one lists it. Note that passing null
    // also clears lastTarget, whereas ReleaseTarget leaves it for Hit to report.
    ReleaseTarget();
    target = lastTarget = value;
    if (value) value->AddMissile(*this);
}

void MissileComponent::ReleaseTarget() {
    if (TargetableComponent* before = Target()) before->RemoveMissile(*this);
    target = nullptr;
}

Vector3 MissileComponent::PredictedPosition() const {
    // Extrapolates straight along the nose and ignores turning. With a delay of 5 ticks of 0.02 s
    // and a speed of 100, the result lies 10 units ahead.
    return Owner().Position() + Owner().Forward() * (float(predictDelay) * Clock::DeltaTime * speed);
}

void MissileComponent::Hit(const DamageReport& report) {
    OnHit(LastTarget(), *config, report);
}

void MissileComponent::Miss(bool deflected) {
    // Remembered here because SetTarget clears it. Listeners are told after the release, and only
    // if the target is still alive.
    TargetableComponent* lost = Target();
    SetTarget(nullptr);
    if (lost && lost->healthComponent && lost->healthComponent->IsAlive()) OnMissed(lost, deflected);
}

void MissileComponent::Explode() {
    constexpr float Duration = 0.5f, Patience = 3;
    // A second call raises no event but restarts the countdown, which is then the short one if
    // isPredicted has been cleared in the meantime.
    const bool isSeen = explosionTicks >= 0;
    explosionTicks = Clock::ToTicks(isPredicted ? Patience : Duration);
    ReleaseTarget();  // the missile is no threat any more
    if (!isSeen) OnExploded();
}

void MissileComponent::OnDisable() {
    SetTarget(nullptr);
    shooter = nullptr;
    // If this stayed at 0 or more, the pool would count a reused missile down instead of moving
    // it, and Explode would not raise OnExploded.
    explosionTicks = -1;
}

// MissileMovementSystem

void MissileMovementSystem::OnCreate() {
    subscriptions += missile->OnCountermeasure.Subscribe([this](const std::string& id) {
        // The subscription is made once and outlasts each flight, so a disabled system has to
        // ignore the events itself.
        if (IsActiveAndEnabled()) HandleCountermeasure(id);
    });
    subscriptions += missile->OnTargetDestroyed.Subscribe([this] {
        if (IsActiveAndEnabled()) missile->ReleaseTarget();
    });
}

void MissileMovementSystem::OnEnable() {
    ticks = 0;
    disposed = false;
}

void MissileMovementSystem::HandleTick(int deltaTick) {
    // Taken once before all steps of the batch, so that GoBackTo can search the whole stretch
    // covered since the last call.
    lastPlace = Owner().Position();
    while (deltaTick-- > 0 && !disposed) SimulateTick();
}

void MissileMovementSystem::SimulateTick() {
    // The 600th tick ends the flight without another move. This is also how a missile that has
    // lost its target and hits nothing comes to an end.
    if (++ticks >= ExpirationTick) return Collide();
    const Missile& type = *missile->config;
    const Vector3 position = Owner().Position();
    Vector3 forward = Owner().Forward();
    TargetableComponent* target = missile->Target();
    // Ticks 1 to 15 go straight ahead, and homing starts with the 16th. If the target is dead, the
    // missile keeps its direction.
    if (target && target->healthComponent && target->healthComponent->IsAlive() && ticks >= FollowTick) {
        forward = Home(position, forward);
        Owner().SetRotation(Engine::Quaternion::LookRotation(forward, Owner().Up()));
    }
    // Speed grows linearly, gaining targetSpeed within accelerationDelay seconds. With 200, 2 s
    // and ticks of 0.02 s, that is 2 per tick. The cap below also cuts a launch speed above
    // targetSpeed on the first tick.
    const float acceleration = type.targetSpeed * Clock::DeltaTime / type.accelerationDelay;
    missile->speed = std::min(missile->speed + acceleration, type.targetSpeed);
    body->MovePosition(position + forward * (missile->speed * Clock::DeltaTime));
}

Vector3 MissileMovementSystem::Home(Vector3 position, Vector3 forward) {
    const Missile& type = *missile->config;
    // The caller must have checked that there is a target. Miss below clears it, so it must not be
    // used after that call.
    const Vector3 target = missile->Target()->Position();
    const Vector3 eye = position + forward * type.visionConePivotOffset;
    // The angle is measured from the cone's tip, which the offset shifts along the nose. A
    // predicted missile keeps its target when it leaves the cone and merely doesn't turn in this
    // tick.
    if (Engine::Angle(forward, target - eye) > type.missAngle) {
        if (!missile->isPredicted) missile->Miss(false);
        return forward;
    }
    // The part of the direction to the target that is perpendicular to the nose. The missile pushes its nose along it,
    // more and more strongly. Once it has overshot, it starts again.
    const Vector3 way = Normalized(target - position);
    // For a nose of (0, 0, 1) and a way of (0.6, 0, 0.8), the dot product is 0.8 and the error is
    // (0.6, 0, 0).
    const Vector3 error = way - forward * Dot(way, forward);
    const float size = Length(error);
    Vector3& force = missile->angularForce;
    if (size == 0 || Engine::Angle(force, error) >= 90) {
        force = {};
        return forward;
    }
    const float strongest = type.targetAngularForce * Clock::DeltaTime;
    // Here rotationDelay acts as a number of ticks: with a strongest push of 0.06 and a delay of
    // 10, the push grows by 0.006 per tick and is full after ten. Without a delay it is full at
    // once.
    const float growth = type.rotationDelay > 0 ? strongest / type.rotationDelay : strongest;
    force = Engine::Project(force, error) + error / size * growth;
    // Limiting the push to the error keeps the nose from swinging past the target. An error of
    // 0.04 allows only 0.04, even if the strongest push is 0.06.
    force = Engine::ClampLength(force, std::min(strongest, size));
    return Normalized(forward + force);
}

void MissileMovementSystem::HandleCountermeasure(const std::string& countermeasureId) {
    const MatchContext& context = MatchContext::Current();
    const Consumable* item = context.collections->consumables.GetById(countermeasureId);
    const Countermeasure* countermeasure = context.configs->PlayerCountermeasure().Get(countermeasureId);
    if (!item || !countermeasure || missile->config->bypassFlare) return;
    if (CountermeasureType::EffectOf(item->archetype) != CountermeasureEffect::Deflect) return;
    const TargetableComponent* target = missile->Target();
    // A predicted missile decides no outcome in this system: it skips this deflection just as it
    // skips the miss in Home and the strike on contact.
    if (!target || missile->isPredicted) return;
    const float distance = Distance(target->Owner().Position(), Owner().Position());
    if (distance <= countermeasure->maxDistance) missile->Miss(true);
}

void MissileMovementSystem::OnTriggerEnter(Engine::Collider& other) {
    // Several contacts can arrive for one missile, and only the first may cause damage. The order
    // below matters: Strike looks up the health at the corrected position, and the explosion is
    // shown there too. Objects without a CollisionReference only make the missile explode.
    if (disposed) return;
    auto reference = other.Get<CollisionReference>();
    if (reference && reference->owner == missile->shooter) return;
    GoBackTo(other);
    if (reference && reference->owner && !missile->isPredicted) Strike(*reference);
    Collide();
}

void MissileMovementSystem::GoBackTo(const Engine::Collider& struck) {
    const Vector3 way = Owner().Position() - lastPlace, direction = Normalized(way);
    Engine::RayHit hit;
    // Only the struck object's layer is searched, along the path of the latest ticks. If the ray
    // finds nothing, the object's centre is projected onto that path: on a path of length 10, a
    // centre at 7 puts the missile at 7, one at 13 puts it at the end.
    if (Engine::Physics::Of(GetWorld()).Raycast(lastPlace, direction, Length(way), 1u << struck.Owner().Layer(), hit)) {
        Owner().SetPosition(hit.point);
    } else if (struck.Body()) {  // the missile only grazed the object
        const float share = Dot(struck.WorldBounds().center - lastPlace, direction);
        Owner().SetPosition(lastPlace + direction * Engine::Clamp(share, 0.0f, Length(way)));
    }
}

void MissileMovementSystem::Strike(const CollisionReference& struck) {
    DamageSource source{.missileConsumableId = missile->config->id, .damageType = DamageType::Missile};
    if (auto id = missile->shooter ? missile->shooter->Get<IdComponent>() : nullptr) source.jetIndex = id->jetIndex;
    // Stays at its defaults if the struck part has no health. Hit is raised even then, and jamming
    // doesn't depend on damage either.
    DamageReport report;
    if (auto health = struck.HealthAt(Owner().Position())) {
        report = health->Damage(&source, missile->config->damage * missile->damageMultiplier);
    }
    if (missile->config->isRadarJam) {
        if (auto targeting = struck.owner->Get<JetTargetSystem>()) targeting->SetJammed();
    }
    missile->Hit(report);
}

void MissileMovementSystem::Collide() {
    if (disposed) return;
    // Set before anything else happens, so that neither a further contact nor the remaining steps
    // in HandleTick can end the flight twice.
    disposed = true;
    if (missile->config->hasAreaExplosion) {
        AreaExplosion& explosion = TemplatePoolCollection::Current().AreaExplosion().Get();
        explosion.Initialize(*missile);
        explosion.Owner().SetActive(true);
    }
    missile->Explode();
}

// MissileAnimationSystem

void MissileAnimationSystem::OnCreate() {
    subscription = missile->OnExploded.Subscribe([this] {
        if (IsActiveAndEnabled()) HandleExploded();
    });
}

void MissileAnimationSystem::Initialize(IParticleEffect* pooledTrail) {
    if (!effects) return;
    if (defaultTrail) defaultTrail->SetActive(!pooledTrail);
    trail = pooledTrail ? pooledTrail : defaultTrail ? defaultTrail->Get<IParticleEffect>() : nullptr;
    if (!trail) return;
    // IParticleEffect is cast to reach its entity; the reference cast throws if the effect is no
    // component. Attaching is needed on each launch, even for the template's own trail, because
    // HandleExploded detaches it.
    Engine::Entity& entity = dynamic_cast<Engine::Component&>(*trail).Owner();
    entity.SetParent(effects.Get(), false);
    entity.SetLocalPosition({});
    entity.SetLocalRotation({});
    entity.SetLocalScale(Vector3::One);
    entity.SetActive(true);
    trail->Play();
}

void MissileAnimationSystem::Show() {
    if (effects) effects->SetActive(true);
}
void MissileAnimationSystem::Hide() {
    if (effects) effects->SetActive(false);
}

void MissileAnimationSystem::HandleExploded() {
    // The trail has to leave effects before Hide deactivates that entity, or it would vanish
    // together with the missile.
    if (trail) {
        // remaining particles fade out where they are
        dynamic_cast<Engine::Component&>(*trail).Owner().SetParent(nullptr);
        trail->StopEmitting();
    }
    Hide();
    auto& pools = TemplatePoolCollection::Current();
    // An explosion made for this missile type comes first, then a random general one. If both
    // pools have none, the missile just disappears.
    AerialExplosion* explosion = pools.MissileExplosion().Get(missile->config->id);
    if (!explosion) explosion = pools.AerialExplosion().GetRandom();
    if (!explosion) return;
    explosion->Owner().SetPosition(Owner().Position());
    explosion->Owner().SetActive(true);
    explosion->Explosion(pools.Missile().MayFlash(Owner().Position()));
}

// MissilePool

void MissilePool::Describe(Engine::Fields& fields) {
    fields("poolSize", poolSize)("missileTemplate", missileTemplate);
}

void MissilePool::OnCreate() {
    pool = TemplatePool<MissileComponent>(Owner(), missileTemplate, poolSize, [this](MissileComponent& missile) {
        // This runs once per copy, not per launch, so reuse adds no second subscription. The
        // events are passed on with the missile in front, and listeners need to subscribe only to
        // the pool.
        missileSubscriptions +=
            missile.OnHit.Subscribe([this, &missile](TargetableComponent*, const Missile&, const DamageReport& report) {
                OnHit(missile, report);
            });
        missileSubscriptions += missile.OnMissed.Subscribe(
            [this, &missile](TargetableComponent* target, bool deflected) { OnMissed(missile, target, deflected); });
    });
}

void MissilePool::OnEnable() {
    subscription = MatchClock().OnLateTick.Subscribe([this](int deltaTick) { HandleTick(deltaTick); });
}

bool MissilePool::MayFlash(Vector3 place) {
    constexpr double Seconds = 0.5;
    constexpr float Metres = 150;
    const double now = GetWorld().Time().Now();
    // A refused flash isn't remembered, so the wait runs from the last permitted one. After a
    // flash at 10.0 s, one nearby at 10.4 is refused and one at 10.5 is allowed. A flash 200 away
    // is allowed at once and becomes the new reference.
    if (now - lastFlash.time < Seconds && Distance(place, lastFlash.place) < Metres) return false;
    lastFlash = {now, place};
    return true;
}

MissileComponent& MissilePool::Get() {
    MissileComponent& missile = pool.Get();
    auto movement = missile.Get<MissileMovementSystem>();
    // Both systems start disabled, and the launcher enables those it needs. Speed and config
    // aren't reset here, so the launcher has to set them as well.
    for (Engine::Component* system : {static_cast<Engine::Component*>(movement),
                                      static_cast<Engine::Component*>(missile.Get<MissileAnimationSystem>())}) {
        if (system) system->SetEnabled(false);
    }
    missile.predictDelay = 0;
    missile.angularForce = {};
    missile.damageMultiplier = 1;
    missile.isPredicted = false;
    flying.push_back({&missile, movement, NetTime::Now().tick});
    return missile;
}

void MissilePool::HandleTick(int deltaTick) {
    for (size_t i = 0; i < flying.size();) {
        // Copied rather than referenced, because Release erases this entry from the vector. For
        // the same reason the index doesn't advance after a release: the next missile has moved
        // into this place.
        const auto [missile, movement, launchTick] = flying[i];
        if (missile->explosionTicks >= 0) {
            missile->explosionTicks = std::max(missile->explosionTicks - deltaTick, 0);
            if (missile->explosionTicks == 0) {
                Release(*missile);
                continue;
            }
        } else if (movement && movement->IsActiveAndEnabled() && launchTick != NetTime::Now().tick) {
            movement->HandleTick(deltaTick);
        }
        ++i;
    }
}

void MissilePool::Release(MissileComponent& missile) {
    // Raised while the missile is still out of the pool. MissileTrailPool relies on this event to
    // get its trail back.
    missile.OnExplosionFinished();
    if (auto pin = missile.Get<IRadarPin>()) pin->SetShown(false);
    std::erase_if(flying, [&](const Flying& one) { return one.missile == &missile; });
    pool.Release(missile);
}

void MissileAnimationSystem::Describe(Engine::Fields& fields) {
    fields("effects", effects)("defaultTrail", defaultTrail);
}

}  // namespace Stratolance::Match
