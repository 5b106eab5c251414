/*
 * Turns what happens to a jet on the server into messages on that jet's routes. OnEnable forwards
 * single events such as damage, healing and flares as they occur, while HandleTick sends the jet's
 * whole state at a fixed interval. A fired missile gets a network id in HandleShot, and its
 * MissileSyncSystem then reports on it under that id.
 */
#include "match/jets/sync/JetSyncSystem.h"

#include "data/match/MissileData.h"
#include "match/jets/state/Identity.h"
#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/sync/MissileSync.h"
#include "match/jets/weapons/JetEnhancementSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/net/Router.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<JetSyncSystem> registered;

namespace {
/// Shared by all jets, so that each missile of a match has its own id.
struct MissileCounter {
    // The first missile gets id 0, so the negative ids remain free to mean that there is none.
    int32_t next = 0;
};
Engine::WorldLocal<MissileCounter> nextMissileRemoteId;
}  // namespace

void JetSyncSystem::OnEnable() {
    router = MatchContext::Current().router;
    // The handlers below use the routes without checking them, so they have to exist before the
    // first subscription.
    routes.emplace(idComponent->jetIndex);
    subscriptions += MatchClock().OnTick.Subscribe([this](int) { HandleTick(); });
    // Damage without a source is attributed to the jet itself, because the message always carries
    // one.
    subscriptions += healthComponent->OnDamaged.Subscribe([this](const DamageSource* source, float amount) {
        router->SendEvent(routes->damage,
                          JetDamageArgs{amount, source ? *source : DamageSource{idComponent->jetIndex}});
    });
    subscriptions +=
        healthComponent->OnHealed.Subscribe([this](float amount) { router->SendEvent(routes->heal, Float(amount)); });
    subscriptions += jetMissileSystem->OnShot.Subscribe(
        [this](MissileComponent& missile, int32_t shotIndex) { HandleShot(missile, shotIndex); });
    subscriptions +=
        countermeasureComponent->OnShot.Subscribe([this](const std::string&) { router->SendEvent(routes->useFlare); });
    subscriptions +=
        jetEnhancementSystem->OnEnhancementActivated.Subscribe([this](const std::string& id, IEnhancementEffect*) {
            router->SendEvent(routes->activateEnhancement, String(id));
        });
    subscriptions += targetComponent->OnJammedStateChanged.Subscribe(
        [this](bool active) { router->SendEvent(routes->changeRadarJamState, JetRadarJamArgs{active}); });
    subscriptions += missileReloadComponent->OnCurrentSlotChanged.Subscribe(
        [this](int32_t index) { router->SendEvent(routes->changeMissileSlot, Int(index)); });
}

// If SyncTicks were 3, a state sent at tick 10 would be followed by the next at tick 13.
void JetSyncSystem::HandleTick() {
    const int32_t now = NetTime::Now().tick;
    if (now - lastTick < NetConstants::SyncTicks) return;
    lastTick = now;
    router->SendSnapshot(routes->sync, JetSyncArgs{Owner().Rotation(), Owner().Position(), physicsComponent->velocity,
                                                   machineGunComponent->targetPosition, machineGunComponent->shooting});
}

void JetSyncSystem::HandleShot(MissileComponent& missile, int32_t shotIndex) {
    const int32_t id = nextMissileRemoteId->next++;
    auto& sync = missile.Owner().GetOrAdd<MissileSyncSystem>();
    // The component needs its id before it is enabled, or it switches itself off. Initializing it
    // anew also replaces the id of an earlier launch if the missile object is reused.
    sync.Initialize(id);
    sync.SetEnabled(true);
    // Send this before anything that happens to the missile: only now do the games subscribe to its routes.
    router->SendInOrder(routes->shootMissile,
                        JetShootMissileArgs{missile.Owner().Rotation(), missile.Owner().Position(), id, shotIndex,
                                            missile.Target() ? missile.Target()->id : -1, missile.config->id});
}

}  // namespace Stratolance::Match
