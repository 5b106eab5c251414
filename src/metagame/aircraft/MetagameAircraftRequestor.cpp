/*
 * Sends the selection of an aircraft and the unlock cheat to the server. A selection goes through
 * the local cache first, and a refusal there ends it without a request.
 */
#include "metagame/aircraft/MetagameAircraftRequestor.h"

#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "protocol/economy/select_aircraft.pb.h"

namespace Stratolance {

void MetagameAircraftRequestor::SelectAircraft(const std::string& aircraftId, OnSuccess<> success, OnFailure failure) {
    if (!caches.aircrafts->SetSelectedAircraft(aircraftId)) return;
    protos::SelectAircraftArgs args;
    args.set_aircraft_id(aircraftId);
    Request("metagame.aircraftHandler.selectAircraft", args, std::move(success), std::move(failure));
}

void MetagameAircraftRequestor::UnlockAllAircrafts(OnSuccess<> success, OnFailure failure) {
    // The command takes no arguments, hence the null.
    Request("metagame.aircraftCheatsHandler.unlockAllAircrafts", nullptr, std::move(success), std::move(failure));
}

}  // namespace Stratolance
