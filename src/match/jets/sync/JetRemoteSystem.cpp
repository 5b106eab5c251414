/*
 * Replays another player's jet from the messages of the match server. Flight states go into a
 * timeline and single events such as damage or flares into a queue, both dated the same number of
 * ticks after the server's tick, so that an event meets the pose that belongs to it. Each tick
 * places the jet, then runs the events that are due, then derives the animation from the new pose.
 * Missiles are prepared when their message arrives, but get their target and become visible only
 * when due.
 */
#include "match/jets/sync/JetRemoteSystem.h"

#include "data/RemoteConfigCollection.h"
#include "data/match/MissileData.h"
#include "match/jets/state/Identity.h"
#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/sync/MissileSync.h"
#include "match/jets/targeting/JetTargetSystem.h"
#include "match/jets/weapons/JetCountermeasureSystem.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "match/jets/weapons/MachineGunSystem.h"
#include "match/jets/weapons/MissileTemplateData.h"
#include "match/jets/weapons/TemplatePoolCollection.h"
#include "match/net/Router.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<JetRemoteSystem> registered;

// Expects the server's tick and adds the delay itself. If the delay were 6, an action of tick 100
// would run at 106.
void JetRemoteSystem::Schedule(int32_t tick, std::function<void()> action) {
    events.Add(tick + NetConstants::DelayRemote, std::move(action));
}

void JetRemoteSystem::OnEnable() {
    Router& router = *MatchContext::Current().router;
    const JetRoutes routes(idComponent->jetIndex);
    subscriptions += MatchClock().OnTick.Subscribe([this](int deltaTick) { HandleTick(deltaTick); });
    // Bullets of this jet are only visible; the server applies their damage.
    subscriptions += machineGunSystem->OnShot.Subscribe([](BulletComponent& bullet) { bullet.damageMultiplier = 0; });

    subscriptions +=
        router.RegisterRoute<JetSyncArgs>(routes.sync, [this](const Peer&, int tick, const JetSyncArgs& state) {
            // One NaN or infinite number would spread through Lerp into the jet's place, so such a
            // state is dropped and the neighbouring ones are blended instead.
            if (state.IsFinite()) snapshots.Add(tick + NetConstants::DelayRemote, state);
        });
    subscriptions += router.RegisterRoute<JetShootMissileArgs>(
        routes.shootMissile,
        [this](const Peer&, int tick, const JetShootMissileArgs& args) { HandleShootMissile(tick, args); });
    subscriptions +=
        router.RegisterRoute<JetDamageArgs>(routes.damage, [this](const Peer&, int tick, const JetDamageArgs& args) {
            // Drops damage that belongs to the previous life. With firstTick 200 and a delay of 6,
            // a hit of tick 193 would be due at 199 and is ignored, while one of tick 194 is due
            // at 200 and counts.
            if (tick + NetConstants::DelayRemote < firstTick) return;
            // The server has already checked whether the jet was invulnerable.
            Schedule(tick, [this, args] { healthComponent->DamageInternal(&args.source, args.amount, true); });
        });
    subscriptions += router.RegisterRoute<Float>(routes.heal, [this](const Peer&, int tick, const Float& amount) {
        Schedule(tick, [this, amount = amount.value] { healthComponent->Heal(amount); });
    });
    subscriptions += router.RegisterRoute(routes.useFlare, [this](const Peer&, int tick) {
        // Shoot gets the tick for which the action is scheduled here, not the server's.
        Schedule(tick, [this, tick] { jetCountermeasureSystem->Shoot(tick + NetConstants::DelayRemote); });
    });
    subscriptions +=
        router.RegisterRoute<String>(routes.activateEnhancement, [this](const Peer&, int tick, const String& id) {
            Schedule(tick, [this, tick, id = id.value] { jetEnhancementSystem->ActivateEnhancement(id, tick); });
        });
    subscriptions += router.RegisterRoute<JetRadarJamArgs>(
        routes.changeRadarJamState, [this](const Peer&, int tick, const JetRadarJamArgs& args) {
            Schedule(tick, [this, active = args.active] { jetTargetSystem->SetJammed(active); });
        });
    subscriptions +=
        router.RegisterRoute<Int>(routes.changeMissileSlot, [this](const Peer&, int tick, const Int& index) {
            Schedule(tick, [this, index = index.value] { missileReloadComponent->SetCurrentSlotIndex(index); });
        });
}

// Running the queue first lets the old life end with its own events. Those due after this tick
// stay queued for the new life.
void JetRemoteSystem::BeginLife(int32_t tick) {
    events.Run(tick);
    firstTick = tick;
}

void JetRemoteSystem::HandleTick(int deltaTick) {
    const int32_t now = NetTime::Now().tick;
    int32_t shown = INT32_MIN;
    snapshots.Lerp(float(now), [&](auto a, auto b, float factor) {
        Owner().SetPlace(Lerp(a.data.position, b.data.position, factor),
                         Lerp(a.data.rotation, b.data.rotation, factor));
        physicsComponent->velocity = Lerp(a.data.velocity, b.data.velocity, factor);
        machineGunComponent->targetPosition = Lerp(a.data.targetPosition, b.data.targetPosition, factor);
        // A flag can't be blended, so the nearer state decides: a factor of 0.4 takes the earlier
        // one, 0.5 the later.
        machineGunComponent->shooting = factor < 0.5f ? a.data.shooting : b.data.shooting;
        shown = a.tick;
    });
    snapshots.RemoveBefore(shown);
    // Runs after the jet was placed, so that flares and damage happen at the right spot. Messages
    // that arrived too late for their tick are caught up here as well.
    events.Run(now);
    // At least one tick is assumed, because AnimateFlight divides by the time.
    AnimateFlight(float(std::max(deltaTick, 1)) * Clock::DeltaTime);
}

void JetRemoteSystem::AnimateFlight(float seconds) {
    // Turns world directions into the jet's axes of the previous call, and stores the present
    // rotation for the next one. The sideways and vertical parts of nose and up then show how far
    // the jet has turned since.
    const Engine::Quaternion back = Inverse(std::exchange(lastRotation, Owner().Rotation()));
    const Engine::Vector3 nose = back * Owner().Forward(), up = back * Owner().Up();
    // For small turns this is about radians per second, limited to full deflection. A nose.y of
    // 0.02 within 0.05 seconds gives 0.4, so the elevator is set to -0.4.
    const auto rate = [seconds](float turned) { return Engine::Clamp(turned / seconds, -1.0f, 1.0f); };
    AnimationComponent& animation = *animationComponent;
    animation.elevatorRotation = rate(-nose.y);
    animation.rudderRotation = rate(-nose.x);
    animation.flapLeftRotation = 0.5f * rate(up.x);
    animation.flapRightRotation = -animation.flapLeftRotation;
    const PhysicsComponent& flight = *physicsComponent;
    // The minimum of 1 avoids a division by zero while speedMax is unset. Squaring below keeps the
    // flames low at medium speed: half of the top speed gives 0.25.
    const float speed = Length(flight.velocity) / std::max(flight.speedMax, 1.0f);
    animation.afterBurnIntensity = std::min(speed * speed, 1.0f);
}

void JetRemoteSystem::HandleShootMissile(int32_t tick, const JetShootMissileArgs& args) {
    const Missile& type = MatchConfigs().Missile().Get(args.missileId);
    TemplatePoolCollection& pools = TemplatePoolCollection::Current();
    MissileComponent& missile = pools.Missile().Get();
    // Place, config, templates and team are set before SetActive, so that the missile's components
    // find them when they are enabled.
    missile.Owner().SetPlace(args.position, args.rotation);
    missile.config = &type;
    missile.templates = MissileTemplateData::Current().Get(args.missileId);
    // The target sees the missile this late, and its reaction arrives this late.
    missile.predictDelay = 2 * NetConstants::DelayRemote;
    missile.Get<TeamComponent>()->team = teamComponent->team;
    missile.Owner().SetActive(true);
    if (auto pin = missile.Get<IRadarPin>()) pin->SetShown(true);
    auto animation = missile.Get<MissileAnimationSystem>();
    if (animation) {
        animation->Initialize(pools.MissileTrail().Get(type.id, missile));
        animation->SetEnabled(true);
        animation->Hide();
    }
    // A missile from the pool may still have this component from an earlier shot, so it is reused
    // and initialized with the new id before it is enabled.
    auto& remote = missile.Owner().GetOrAdd<MissileRemoteSystem>();
    remote.Initialize(args.id);
    remote.SetEnabled(true);
    Schedule(tick, [&missile, animation, use = missile.Use(), targetId = args.targetId] {
        if (missile.Use() != use) return;  // the pool has handed out the missile again
        // Looks the target up when the shot is due, not when the message arrives, since targets
        // can come and go in between. If the id is unknown by then, the missile is still shown,
        // without a new target.
        if (TargetableComponent* target = TargetableComponent::Find(targetId)) missile.SetTarget(target);
        if (animation) animation->Show();
    });
}

}  // namespace Stratolance::Match
