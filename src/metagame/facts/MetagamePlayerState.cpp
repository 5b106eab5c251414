/*
 * Answers the configuration's questions about the local player by forwarding them to the player,
 * aircraft, energy and delivery caches. Nothing is stored, so two calls can give different answers
 * if a cache has changed between them.
 */
#include "metagame/facts/MetagamePlayerState.h"

#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/player/MetagamePlayerCache.h"

namespace Stratolance {
namespace {
// A delivery runs from its start until it can be claimed. Null, which means that there is no
// delivery, and a claimable delivery both give false.
bool IsRunning(const MetagamePendingDelivery* delivery) {
    return delivery && !delivery->isClaimable;
}
}  // namespace

int64_t MetagamePlayerState::XP() const {
    return caches.player->XP();
}
int MetagamePlayerState::Tier() const {
    return caches.player->Tier();
}
// The return type is the type Rank, although the class has a method of that name: it stands before
// the class scope begins. Inside the class the type has to be written as Stratolance::Rank.
const Rank* MetagamePlayerState::Rank() const {
    return caches.player->Rank();
}
int64_t MetagamePlayerState::CreatedAtUnix() const {
    return caches.player->CreatedAtUnix();
}
const protos::SplitServer* MetagamePlayerState::Server() const {
    return caches.player->Server();
}
bool MetagamePlayerState::HasDivAduzPass() const {
    return caches.player->HasDivAduzPass();
}
bool MetagamePlayerState::CanExtendDivAduz() const {
    return caches.player->CanExtendDivAduz();
}
double MetagamePlayerState::RewardsMultiplier() const {
    return caches.player->RewardsMultiplier().multiplier;
}

std::vector<std::string> MetagamePlayerState::OwnedAircrafts() const {
    std::vector<std::string> ids;
    for (const MetagameAircraft& aircraft : caches.aircrafts->OwnedAircrafts()) ids.push_back(aircraft.aircraftId);
    return ids;
}
bool MetagamePlayerState::IsOwned(std::string_view aircraftId) const {
    return caches.aircrafts->IsOwned(aircraftId);
}

bool MetagamePlayerState::NeedsEnergy() const {
    // Energy is needed exactly when the energy system is enabled, whatever the number of charges.
    return caches.energy->Enabled();
}
bool MetagamePlayerState::IsEnergyFull() const {
    return caches.energy->IsFull();
}
bool MetagamePlayerState::IsLootboxDeliveryRunning() const {
    return IsRunning(caches.pendingDeliveries->GetLootboxPendingDelivery());
}
bool MetagamePlayerState::IsUpgradeDeliveryRunning() const {
    // Looks only at the selected aircraft. An upgrade that is being delivered for another one
    // doesn't count.
    return IsRunning(caches.pendingDeliveries->GetAircraftPendingDelivery(caches.aircrafts->SelectedAircraftId()));
}

}  // namespace Stratolance
