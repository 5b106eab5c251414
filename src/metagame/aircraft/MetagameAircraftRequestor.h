#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameAircraftsCache;

class MetagameAircraftRequestor final : public MetagameRequestor {
public:
    MetagameAircraftRequestor(IMetagameClient& client, IMetagameRequestHandler& requestHandler,
                              MetagameAircraftsCache& aircraftsCache)
        : MetagameRequestor(client, requestHandler), aircraftsCache(aircraftsCache) {}

    /// Nothing happens for an aircraft that the player doesn't own.
    void SelectAircraft(const std::string& aircraftId, OnSuccess<> success = {}, OnFailure failure = {});

    /// For tests. The next login brings them.
    void UnlockAllAircrafts(OnSuccess<> success = {}, OnFailure failure = {});

private:
    MetagameAircraftsCache& aircraftsCache;
};

}  // namespace Stratolance
