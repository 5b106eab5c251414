/*
 * Launches a jet's missiles and passes on what becomes of them. An input event leads to
 * HandleShootMissile, which checks slot, charge and burst, chooses the target and spends the
 * charge; DeployMissile then takes a missile from the shared pool, sets it up and moves it forward
 * to the present. A rapid-fire type launches only its first missile here and announces the others
 * through OnRapidShot, whose handler calls DeployMissile again. Hits and misses come back through
 * the pool's events.
 */
#include "match/jets/weapons/JetMissileSystem.h"

#include <limits>

#include "data/RemoteConfigCollection.h"
#include "data/match/MissileData.h"
#include "match/jets/weapons/MissileTemplateData.h"
#include "match/jets/weapons/TemplatePoolCollection.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<JetMissileSystem, RapidShootComponent> registered;

void JetMissileSystem::ApplyDumbBotSetup(const protos::DumbBotSetup& setup) {
    ApplyDamageMultiplier(setup.damage_percent());
}

void JetMissileSystem::OnCreate() {
    MissilePool& missiles = TemplatePoolCollection::Current().Missile();
    // The pool serves all jets, so its events also report the missiles of others. The shooter
    // tells which ones are this jet's.
    missileSubscriptions += missiles.OnHit.Subscribe([this](MissileComponent& missile, const DamageReport& report) {
        if (missile.shooter == &Owner()) OnHit(missile.LastTarget(), *missile.config, report);
    });
    missileSubscriptions +=
        missiles.OnMissed.Subscribe([this](MissileComponent& missile, TargetableComponent* target, bool deflected) {
            if (missile.shooter == &Owner()) OnMissed(target, deflected);
        });
}

void JetMissileSystem::OnEnable() {
    subscriptions += inputComponent->OnShootMissile.Subscribe(
        [this](int32_t slotIndex, int32_t shotIndex, int32_t tick, int32_t delay) {
            HandleShootMissile(slotIndex, shotIndex, tick, delay);
        });
    subscriptions +=
        healthComponent->OnDestroyed.Subscribe([this](const DamageSource*) { missileReloadComponent->ResetCharges(); });
}

void JetMissileSystem::HandleShootMissile(int32_t slotIndex, int32_t shotIndex, int32_t tick, int32_t delay) {
    MissileReloadComponent& reload = *missileReloadComponent;
    // The slot index comes from the input. The sign is checked first, because a negative number
    // would become a huge one in the conversion to size_t.
    if (slotIndex < 0 || size_t(slotIndex) >= reload.Slots().size()) return;
    const MissileReloadComponent::Slot& slot = reload.Slots()[size_t(slotIndex)];
    MissileReloadComponent::Charge* charge = reload.GetReadyCharge(tick);
    // Nothing has been changed up to here, so a refused shot costs neither a missile nor a charge.
    if (slot.Empty() || !charge) return;
    const Missile& type = MatchConfigs().Missile().Get(slot.missileId);
    // During a burst, missiles of other types have to wait. Another rapid-fire shot is let through
    // and adds its missiles to the burst.
    if (!type.isRapidFire && rapidShootComponent && rapidShootComponent->isShooting) return;

    charge->startTick = tick;
    // Counts from the scheduled tick rather than the current one, so a shot that is handled late
    // doesn't prolong the reload.
    charge->readyTick = tick + Engine::Saturate<int32_t>(double(type.reloadDelay / Clock::DeltaTime));
    TargetableComponent* target = targetComponent->HasLock() ? targetComponent->CurrentTarget() : nullptr;
    if (target && !target->IsAlive()) target = nullptr;  // destroyed in this tick
    // Only for types with auto aim, and only without a living locked target. If no enemy qualifies
    // either, the missile is launched without a target.
    if (!target && type.hasAutoAim) target = NearestEnemyAhead();
    reload.Shoot(slotIndex, target);
    DeployMissile(target, type, tick, delay, shotIndex);
    if (type.isRapidFire) OnRapidShot(target, type, shotIndex, delay);
}

// Searches all targetable objects for the closest one that isn't on the jet's team, shows a
// reticle, isn't immune to locks and doesn't lie behind the jet. Candidates without a team count
// as enemies. Returns null if none is left.
TargetableComponent* JetMissileSystem::NearestEnemyAhead() const {
    TargetableComponent* nearest = nullptr;
    float smallest = std::numeric_limits<float>::infinity();
    for (TargetableComponent* candidate : TargetableComponent::PoolList()) {
        if (candidate->teamComponent && candidate->teamComponent->team == teamComponent->team) continue;
        if (!candidate->showReticle || candidate->lockImmune) continue;
        const Engine::Vector3 way = candidate->Position() - Owner().Position();
        const float distance = Length(way);
        // A negative dot product means more than 90 degrees off the nose. With equal distances the
        // first candidate stays.
        if (distance >= smallest || Dot(way, Owner().Forward()) < 0) continue;
        nearest = candidate;
        smallest = distance;
    }
    return nearest;
}

void JetMissileSystem::DeployMissile(TargetableComponent* target, const Missile& type, int32_t tick, int32_t delay,
                                     int32_t shotIndex) {
    TemplatePoolCollection& pools = TemplatePoolCollection::Current();
    const Engine::Entity& port = gameplayAircraftVisuals->NextMissilePortTransform(shotIndex);
    MissileComponent& missile = pools.Missile().Get();
    missile.Owner().SetPlace(port.Position(), Owner().Rotation());
    missile.config = &type;
    missile.templates = MissileTemplateData::Current().Get(type.id);
    missile.speed = Length(physicsComponent->velocity);
    // Calculated at launch, so later changes to the multiplier don't affect missiles in flight.
    missile.damageMultiplier = gameplayJetData->totalAttributes.firePower * damageMultiplier;
    missile.Get<TeamComponent>()->team = teamComponent->team;
    missile.Owner().SetActive(true);
    missile.shooter = &Owner();
    missile.SetTarget(target);
    if (auto pin = missile.Get<IRadarPin>()) pin->SetShown(true);
    if (auto animation = missile.Get<MissileAnimationSystem>()) {
        animation->Initialize(pools.MissileTrail().Get(type.id, missile));
        animation->SetEnabled(true);
        animation->Show();
    }
    auto& movement = *missile.Get<MissileMovementSystem>();
    movement.SetEnabled(true);
    // Makes up for lost time in a single step: scheduled for tick 500, handled at tick 503 and
    // with a delay of 4, the missile moves 7 ticks at once. It needs its speed, target and
    // configuration before this.
    movement.HandleTick(delay + NetTime::Now().tick - tick);
    OnShot(missile, shotIndex);
}

}  // namespace Stratolance::Match
