#pragma once

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

class MetagameAircraftRequestor final : public MetagameRequestor {
public:
    using MetagameRequestor::MetagameRequestor;

    /// Does nothing, and calls neither callback, if the player doesn't own the aircraft.
    void SelectAircraft(const std::string& aircraftId, OnSuccess<> success = {}, OnFailure failure = {});

    /// Cheat for testing. The unlocked aircraft appear after the next login.
    void UnlockAllAircrafts(OnSuccess<> success = {}, OnFailure failure = {});
};

}  // namespace Stratolance
