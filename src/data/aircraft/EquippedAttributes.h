#pragma once

#include <span>
#include <string>
#include <string_view>

#include "data/aircraft/AircraftAttributes.h"

namespace Stratolance {

class RemoteConfigCollection;
struct MetagameAircraft;

/// Returns the attributes of an owned aircraft with its upgrades, paint job, decals and, in the new economy, stars. The
/// paint job may be empty. All are 0 if the aircraft isn't in the catalogue.
AircraftAttributes EquippedAttributes(const MetagameAircraft& aircraft, const RemoteConfigCollection& configs,
                                      std::string_view paintJobId, std::span<const std::string> decalIds,
                                      bool useStarTier);

}  // namespace Stratolance
