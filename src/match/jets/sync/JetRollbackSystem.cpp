/*
 * Checks the player's locally flown jet against the match server and applies what the server
 * reports about it. Record stores the flight tick by tick. Compare looks up the tick that a server
 * state belongs to, DelayRollback ticks earlier, and on a mismatch takes over the state and has
 * the input replayed. Damage, healing and jamming pass through Schedule into events, which
 * HandleTick runs once they are due. Missiles go another way: a shot waits in ownMissiles under
 * its shot index until the server's report lets HandOver pass it to a MissileRemoteSystem.
 */
#include "match/jets/sync/JetRollbackSystem.h"

#include "match/jets/state/Identity.h"
#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/sync/MissileSync.h"
#include "match/jets/targeting/JetTargetSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MachineGunSystem.h"
#include "match/net/Router.h"

namespace Stratolance::Match {

// A const at namespace scope has internal linkage, so the other source files can use the same name
// for theirs.
const Engine::RegisterComponents<JetRollbackSystem> registered;

void JetRollbackSystem::Schedule(int32_t tick, std::function<void()> action) {
    events.Add(tick + NetConstants::DelayRollback, std::move(action));
}

void JetRollbackSystem::OnEnable() {
    Router& router = *MatchContext::Current().router;
    subscriptions += MatchClock().OnTick.Subscribe([this](int) { HandleTick(); });
    subscriptions += inputComponent->OnLateSnapshot.Subscribe([this](int32_t tick) { Record(tick); });
    // The server applies the damage of the player's own shots.
    subscriptions += machineGunSystem->OnShot.Subscribe([](BulletComponent& bullet) { bullet.damageMultiplier = 0; });
    // The missile flies at once but does no damage of its own. It is remembered together with its
    // use number, because missile objects are reused and the pointer alone doesn't tell one launch
    // from the next.
    subscriptions += jetMissileSystem->OnShot.Subscribe([this](MissileComponent& missile, int32_t shotIndex) {
        missile.damageMultiplier = 0;
        missile.isPredicted = true;
        // Drops entries whose missile is gone or already serves another launch. Otherwise shots
        // that the server never reports would pile up.
        std::erase_if(ownMissiles,
                      [](auto& one) { return !one.second.missile || one.second.missile->Use() != one.second.use; });
        ownMissiles[shotIndex] = {&missile, missile.Use()};
    });

    subscriptions += router.RegisterRoute<JetSyncArgs>(
        JetRoutes(idComponent->jetIndex).sync,
        [this](const Peer&, int tick, const JetSyncArgs& state) { Compare(tick, state); });
    // Enabling the jet again must not register these routes twice, or each reported hit would be
    // scheduled twice.
    if (reports.Empty()) SubscribePermanently();
}

void JetRollbackSystem::SubscribePermanently() {
    Router& router = *MatchContext::Current().router;
    const JetRoutes routes(idComponent->jetIndex);
    reports += router.RegisterRoute<JetShootMissileArgs>(
        routes.shootMissile, [this](const Peer&, int tick, const JetShootMissileArgs& args) {
            // Raised before HandOver, which returns early if the missile is unknown or no longer
            // flies. Listeners that count shots therefore hear of those too.
            OnShotReported(args);
            HandOver(tick, args);
        });
    reports +=
        router.RegisterRoute<JetDamageArgs>(routes.damage, [this](const Peer&, int tick, const JetDamageArgs& args) {
            // The server has already checked whether the jet was invulnerable.
            Schedule(tick, [this, args] { healthComponent->DamageInternal(&args.source, args.amount, true); });
        });
    reports += router.RegisterRoute<Float>(routes.heal, [this](const Peer&, int tick, const Float& amount) {
        Schedule(tick, [this, amount = amount.value] { healthComponent->Heal(amount); });
    });
    reports += router.RegisterRoute<JetRadarJamArgs>(
        routes.changeRadarJamState, [this](const Peer&, int tick, const JetRadarJamArgs& args) {
            // SetJammed checks whether the jet is alive when the action runs, not when the message
            // arrives.
            Schedule(tick, [this, active = args.active] { jetTargetSystem->SetJammed(active); });
        });
}

void JetRollbackSystem::BeginLife(int32_t tick) {
    // Schedule stores an event of tick t under t + DelayRollback. With the same shift, the limit
    // here is the launch tick itself, so damage from the previous life can't hit the new one.
    events.RemoveBefore(tick + NetConstants::DelayRollback);
    snapshots.Clear();
    inputComponent->Rollback(tick - NetConstants::DelayRollback);
}

void JetRollbackSystem::Record(int32_t tick) {
    snapshots.Add(
        tick, {.rotation = Owner().Rotation(), .position = Owner().Position(), .velocity = physicsComponent->velocity});
}

void JetRollbackSystem::HandleTick() {
    const int32_t now = NetTime::Now().tick;
    events.Run(now);
    // With the default limit of 80, the cutoff at tick 500 is 420.
    snapshots.Prune(now - rollbackLimit);
}

// The place stays empty if Lerp finds no recorded flight for that tick and doesn't call back, for
// instance right after the snapshots were cleared.
std::optional<Engine::Vector3> JetRollbackSystem::PlaceOnServer(int32_t tick) const {
    std::optional<Engine::Vector3> place;
    snapshots.Lerp(float(tick - NetConstants::DelayRollback),
                   [&](auto a, auto b, float factor) { place = Lerp(a.data.position, b.data.position, factor); });
    return place;
}

// Only the position decides. A state 9.9 metres away counts as fine whatever its rotation and
// velocity, while one exactly 10 metres away causes a correction. States that can't be compared
// change neither counter.
void JetRollbackSystem::Compare(int32_t tick, const JetSyncArgs& state) {
    if (!state.IsFinite()) return;
    const std::optional<Engine::Vector3> predicted = PlaceOnServer(tick);
    if (!predicted) return;
    if (Distance(state.position, *predicted) < Tolerance) {
        ++fineCount;
        return;
    }
    const int32_t compared = tick - NetConstants::DelayRollback;
    ++rollbackCount;
    rollbackTimes.push_back(compared);
    Owner().SetPlace(state.position, state.rotation);
    physicsComponent->velocity = state.velocity;
    // The recorded flight led to the wrong place. It has to go before the replay starts, so that
    // what Record adds during the replay is kept.
    snapshots.Clear();
    inputComponent->Rollback(compared);
}

// Counts back from the latest rollback to the first one older than the tick. With times 40, 55 and
// 70 and tick 55, the search stops at 40 and the result is 2.
int32_t JetRollbackSystem::RollbacksCountSinceTick(int32_t tick) const {
    auto older = std::find_if(rollbackTimes.rbegin(), rollbackTimes.rend(), [&](int32_t time) { return time < tick; });
    return int32_t(older - rollbackTimes.rbegin());
}

// A target that isn't found here leaves the missile's present one in place. Only a negative id,
// which stands for no target, removes it.
void JetRollbackSystem::TakeTarget(MissileComponent& missile, int32_t targetId) {
    if (TargetableComponent* target = TargetableComponent::Find(targetId)) return missile.SetTarget(target);
    if (targetId < 0 && missile.Target()) missile.SetTarget(nullptr);
}

void JetRollbackSystem::HandOver(int32_t tick, const JetShootMissileArgs& args) {
    auto found = ownMissiles.find(args.shotIndex);
    if (found == ownMissiles.end()) return;
    // Copied because erasing the entry invalidates the iterator, and because the routine below
    // needs it in later ticks.
    const OwnMissile own = found->second;
    ownMissiles.erase(found);
    auto flies = [own] { return own.missile && own.missile->Use() == own.use && own.missile->IsActiveAndEnabled(); };
    if (!flies()) return;

    own.missile->isPredicted = false;
    TakeTarget(*own.missile, args.targetId);
    // From here on the server's states move the missile. Its own movement would work against them.
    if (auto movement = own.missile->Get<MissileMovementSystem>()) movement->SetEnabled(false);
    auto& remote = own.missile->Owner().GetOrAdd<MissileRemoteSystem>();
    // The id has to be set before enabling, since MissileRemoteSystem switches itself off again
    // without routes.
    remote.Initialize(args.id);
    remote.SetEnabled(true);

    // The missile glides to where the server's missile was, until states of that one arrive.
    const int32_t end = tick + NetConstants::DelayRemote;
    struct Start {
        int32_t tick;
        Engine::Vector3 position;
        Engine::Quaternion rotation;
    };
    // The start is taken in the routine's first run. If that is tick 100 and the end is 110, the
    // missile is halfway at tick 105 and arrives at 110. The routine stops early if the missile is
    // no longer in this flight.
    MatchClock().StartTickRoutine([=, start = std::optional<Start>()]() mutable {
        const int32_t now = NetTime::Now().tick;
        if (!flies() || end < now) return false;
        Engine::Entity& missile = own.missile->Owner();
        if (!start) start = {now, missile.Position(), missile.Rotation()};
        // If the first run is already in the end tick, the missile goes straight to the goal
        // instead of dividing by zero.
        const float way = end == start->tick ? 1 : float(now - start->tick) / float(end - start->tick);
        missile.SetPlace(Lerp(start->position, args.position, way), Lerp(start->rotation, args.rotation, way));
        return true;
    });
}

}  // namespace Stratolance::Match
