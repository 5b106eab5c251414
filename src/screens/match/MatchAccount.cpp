/*
 * Passes the match's questions and changes about the player's account on to the metagame caches
 * and requestors, and stores nothing itself. If there are no requestors, the region's name comes
 * from the base class and an instant respawn does nothing.
 */
#include "screens/match/MatchAccount.h"

#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/matchmaking/MatchmakingRegion.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/economy/energy.pb.h"

namespace Stratolance {

int MatchAccount::TotalBattles() const {
    return caches.player->TotalBattles();
}

void MatchAccount::ConsumePvPEnergy() {
    caches.energy->ConsumePvPEnergy();
}

// The cache takes a protobuf message, so each value is copied into one. A field added to
// SetEnergyArgs must be copied here too.
void MatchAccount::UpdateEnergy(const Match::SetEnergyArgs& energy) {
    protos::Energy message;
    message.set_charges(energy.charges);
    message.set_free_recharge_started_at_unix(energy.freeRechargeStartedAtUnix);
    message.set_unlimited_energy_until_unix(energy.unlimitedEnergyUntilUnix);
    caches.energy->UpdateCache(message);
}

std::string MatchAccount::RegionName() const {
    return requestors ? requestors->matchmakingRegion->GetCurrentRegionName() : IPlayerAccount::RegionName();
}

void MatchAccount::InstantRespawn() {
    if (requestors) requestors->localMatch->InstantRespawn();
}

}  // namespace Stratolance
