#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/aircraft/AircraftAttributes.h"

namespace Stratolance {

class RemoteConfigCollection;

/// What makes an aircraft stronger beside its parts. Ids that nobody knows add nothing.
struct AircraftExtras {
    std::string paintJobId;
    std::vector<std::string> decalIds;
    /// Absent where stars don't count.
    std::optional<int> starFragments;
};

/// Each bonus is a share of the attributes that the parts make, so the order doesn't matter. Hangar and match both ask
/// here: a player flies what he was shown.
AircraftAttributes AddBonuses(const AircraftAttributes& ofParts, const AircraftExtras& extras,
                              const RemoteConfigCollection& configs);

}  // namespace Stratolance
