/*
 * Carries a missile's flight from the server to the clients. MissileSyncSystem sends its state at
 * intervals and its events in order, on routes that contain the missile's id. MissileRemoteSystem
 * receives them and puts both states and events DelayRemote ticks into the future, so that they
 * stay in step with each other. Its HandleTick then moves the missile between two stored states
 * and runs the events that are due. Both components sit on reused missiles, so each launch has to
 * call Initialize and then enable them.
 */
#include "match/jets/sync/MissileSync.h"

#include "match/jets/state/Identity.h"
#include "match/jets/sync/JetRollbackSystem.h"
#include "match/net/Router.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MissileSyncSystem, MissileRemoteSystem> registered;

void MissileSyncSystem::OnCreate() {
    router = MatchContext::Current().router;
    // The subscriptions outlive a launch, so this wrapper drops events while the component is off.
    // It also protects the routes: OnEnable doesn't let the component stay enabled without them,
    // so the handlers can use them unchecked.
    auto whileSending = [this](auto send) {
        return [this, send](auto&&... arguments) {
            if (IsActiveAndEnabled()) send(arguments...);
        };
    };
    // After the missiles have moved
    subscriptions += MatchClock().OnLateTick.Subscribe(whileSending([this](int) { HandleTick(); }));
    MissileComponent& missile = *missileComponent;
    subscriptions += missile.OnExploded.Subscribe(whileSending([this] { router->SendInOrder(routes->explode); }));
    subscriptions +=
        missile.OnTargetDestroyed.Subscribe(whileSending([this] { router->SendInOrder(routes->targetDestroyed); }));
    subscriptions +=
        missile.OnHit.Subscribe(whileSending([this](TargetableComponent*, const Missile&, const DamageReport& report) {
            router->SendInOrder(routes->hit, report);
        }));
    subscriptions += missile.OnMissed.Subscribe(whileSending(
        [this](TargetableComponent*, bool deflected) { router->SendInOrder(routes->miss, Bool(deflected)); }));
}

void MissileSyncSystem::OnEnable() {
    if (!routes) return SetEnabled(false);                         // just added, not initialized yet
    // If SyncTicks were 3, a launch at tick 100 would set this to 98. The difference is 2 at tick
    // 100, which is too small, and 3 at tick 101.
    lastTick = NetTime::Now().tick - NetConstants::SyncTicks + 1;  // sends the first state in the next tick
}

void MissileSyncSystem::HandleTick() {
    const int32_t now = NetTime::Now().tick;
    if (now - lastTick < NetConstants::SyncTicks) return;
    lastTick = now;
    router->SendSnapshot(routes->sync, MissileSyncArgs{Owner().Rotation(), Owner().Position(), missileComponent->speed,
                                                       missileComponent->angularForce});
}

void MissileRemoteSystem::Schedule(int32_t tick, std::function<void()> action) {
    events.Add(tick + NetConstants::DelayRemote, std::move(action));
}

void MissileRemoteSystem::OnEnable() {
    if (!routes) return SetEnabled(false);  // just added, not initialized yet
    Router& router = *MatchContext::Current().router;
    subscriptions += MatchClock().OnTick.Subscribe([this](int) { HandleTick(); });
    MissileComponent& missile = *missileComponent;
    subscriptions += router.RegisterRoute<MissileSyncArgs>(
        routes->sync, [this](const Peer&, int tick, const MissileSyncArgs& state) {
            // States are stored under the tick in which they are to be shown, so HandleTick can
            // look them up with the current time. One with a value that isn't finite would spoil
            // the interpolation and is left out.
            if (state.IsFinite()) snapshots.Add(tick + NetConstants::DelayRemote, state);
        });
    subscriptions += router.RegisterRoute(routes->explode, [this, &missile](const Peer&, int tick) {
        Schedule(tick, [&missile] { missile.Explode(); });
    });
    subscriptions += router.RegisterRoute<DamageReport>(
        routes->hit, [this, &missile](const Peer&, int tick, const DamageReport& report) {
            // The action runs later but keeps the server's own tick, which MoveToOwnJet needs to
            // find where the jet was on the server. The move comes first, so that the hit happens
            // at the new place.
            Schedule(tick, [this, &missile, tick, report] {
                MoveToOwnJet(tick);
                missile.Hit(report);
            });
        });
    subscriptions +=
        router.RegisterRoute<Bool>(routes->miss, [this, &missile](const Peer&, int tick, const Bool& deflected) {
            Schedule(tick, [&missile, deflected = deflected.value] { missile.Miss(deflected); });
        });
    subscriptions += router.RegisterRoute(routes->targetDestroyed, [this, &missile](const Peer&, int tick) {
        Schedule(tick, [&missile] { missile.ReleaseTarget(); });
    });
}

// The missile is moved only if it is near the jet in both views: at most 300 metres from where the
// player sees it and at most 60 from where the server should have it. With 200 and 20 metres it
// jumps to the jet, with 200 and 90 it stays.
void MissileRemoteSystem::MoveToOwnJet(int32_t tick) {
    // In metres. If the missile is farther away, it has hit something else on its way to the player's jet.
    constexpr float MostAhead = 300, MostOff = 60;
    const TargetableComponent* target = missileComponent->LastTarget();
    if (!target || !target->Get<PlayerJetComponent>()) return;
    const Engine::Vector3 place = Owner().Position();
    const auto jet = target->Get<JetRollbackSystem>();
    if (Distance(target->Position(), place) > MostAhead) return;
    // Without a known place on the server, the missile's own place stands in. The distance is then
    // 0 and this check passes.
    if (Distance(jet ? jet->PlaceOnServer(tick).value_or(place) : place, place) > MostOff) return;
    Owner().SetPosition(target->Position());
}

// Ends the subscriptions first, so that no message can refill what is cleared next. Leftover
// events would otherwise strike the missile's next launch.
void MissileRemoteSystem::OnDisable() {
    subscriptions.End();
    snapshots.Clear();
    events.Clear();
    // The old routes remain set, so the check in OnEnable wouldn't stop a reused missile from
    // listening to its former id. It has to be enabled explicitly after Initialize.
    SetEnabled(false);
}

void MissileRemoteSystem::HandleTick() {
    const int32_t now = NetTime::Now().tick;
    // If there is nothing to interpolate, this value makes RemoveBefore remove nothing.
    int32_t shown = INT32_MIN;
    snapshots.Lerp(float(now), [&](auto a, auto b, float factor) {
        Owner().SetPlace(Lerp(a.data.position, b.data.position, factor),
                         Lerp(a.data.rotation, b.data.rotation, factor));
        missileComponent->speed = Engine::Lerp(a.data.speed, b.data.speed, factor);
        missileComponent->angularForce = Lerp(a.data.angularForce, b.data.angularForce, factor);
        // The earlier of the two states is kept, because the next tick may still lie between the
        // same two.
        shown = a.tick;
    });
    snapshots.RemoveBefore(shown);
    // Runs after the missile was placed, so that an explosion happens where the missile is in this
    // tick.
    events.Run(now);
}

}  // namespace Stratolance::Match
