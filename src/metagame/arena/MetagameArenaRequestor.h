#pragma once

#include "metagame/arena/ArenaSquad.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// The arena: a squad to defend with, and opponents to challenge.
class MetagameArenaRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fills the cache anew when it is too old.
    void GetArena(OnSuccess<> success = {}, OnFailure failure = {});
    void AddAircraftToSquad(ArenaSquadSlotName slot, const std::string& aircraftId, OnSuccess<> success = {},
                            OnFailure failure = {});
    void RemoveAircraftFromSquad(ArenaSquadSlotName slot, OnSuccess<> success = {}, OnFailure failure = {});

    // While one of these is on its way, both do nothing, call nobody back and return false

    /// The battle is in the cache when success is called.
    bool SimulateMatch(const std::string& opponentId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Another battle for today. The cost is what the player has been shown.
    bool PurchaseArenaAttempt(int cost, OnSuccess<> success = {}, OnFailure failure = {});

private:
    void UpdateSquad(const std::string& method, ArenaSquadSlotName slot, const std::string& aircraftId,
                     OnSuccess<> success, OnFailure failure);

    bool busy = false;
};

}  // namespace Stratolance
