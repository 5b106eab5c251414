#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameAircraftRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Nothing happens for an aircraft that the player doesn't own.
    void SelectAircraft(const std::string& aircraftId, OnSuccess<> success = {}, OnFailure failure = {});

    /// For tests. The next login brings them.
    void UnlockAllAircrafts(OnSuccess<> success = {}, OnFailure failure = {});
};

}  // namespace Stratolance
