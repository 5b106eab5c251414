/*
 * Carries damage to ship parts from the match server to the games. The server side sends each
 * damage event on a route named after the ship's id, so both sides must use the same id. The
 * receiving side stores hits by tick and applies them in OnFrame once they are due.
 */
#include "match/control/ships/ShipSync.h"

#include "match/control/MatchEvents.h"
#include "match/net/Router.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<ShipSyncSystem, ShipRemoteSystem> registered;

static std::string DamageRoute(const Ship& ship) {
    return "ship#" + std::to_string(ship.Id()) + "/damagePart";
}

void ShipSyncSystem::Initialize(Router& value) {
    router = &value;
    route = DamageRoute(*ship);
}

void ShipSyncSystem::OnEnable() {
    for (auto& part : ship->ShipParts()) {
        subscriptions += part->OnDamaged.Subscribe([this](int index, const DamageSource* source, float amount) {
            // The message holds the source by value, so a null source is sent as -1.
            router->SendEvent(route, ShipDamagePartArgs{index, source ? *source : DamageSource{-1}, amount});
        });
    }
}

void ShipRemoteSystem::Listen() {
    subscription = MatchContext::Current().router->RegisterRoute<ShipDamagePartArgs>(
        DamageRoute(*ship), [this](const Peer&, int tick, const ShipDamagePartArgs& damage) {
            hits.Add(tick + NetConstants::DelayRemote, {damage.partIndex, damage.damageSource, damage.amount});
        });
}

void ShipRemoteSystem::OnFrame() {
    const int32_t end = NetTime::Now().tick + 1;
    for (auto hit : hits.GetRange(INT32_MIN, end)) {
        // Set before the damage is applied, because that may destroy the ship, and listeners may
        // then ask for HitTick.
        hitTick = hit.tick;
        Apply(hit.data);
    }
    hits.RemoveBefore(end);
}

void ShipRemoteSystem::Apply(const Hit& hit) {
    auto& parts = ship->ShipParts();
    if (hit.partIndex < 0 || size_t(hit.partIndex) >= parts.size()) return;
    parts[size_t(hit.partIndex)]->healthComponent->DamageInternal(&hit.source, hit.amount);
}

}  // namespace Stratolance::Match
