#pragma once

#include "metagame/arena/ArenaSquad.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Sends the player's arena requests: edits the squad, fights opponents and buys attempts.
class MetagameArenaRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Fetches the arena into the cache if the cached data has expired. Succeeds at once otherwise.
    void GetArena(OnSuccess<> success = {}, OnFailure failure = {});
    void AddAircraftToSquad(ArenaSquadSlotName slot, const std::string& aircraftId, OnSuccess<> success = {},
                            OnFailure failure = {});
    void RemoveAircraftFromSquad(ArenaSquadSlotName slot, OnSuccess<> success = {}, OnFailure failure = {});

    // While a request of one of these two functions is pending, both return false and call neither callback.

    /// Lets the server simulate a match against the opponent. The result is in the arena cache when success is called.
    bool SimulateMatch(const std::string& opponentId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Buys one more match for today. `cost` is the price that the player was shown.
    bool PurchaseArenaAttempt(int cost, OnSuccess<> success = {}, OnFailure failure = {});

private:
    void UpdateSquad(const std::string& method, ArenaSquadSlotName slot, const std::string& aircraftId,
                     OnSuccess<> success, OnFailure failure);

    bool busy = false;
};

}  // namespace Stratolance
