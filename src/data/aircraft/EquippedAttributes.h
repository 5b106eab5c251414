#pragma once

#include <span>
#include <string>
#include <string_view>

#include "data/aircraft/AircraftAttributes.h"

namespace Stratolance {

class RemoteConfigCollection;
struct MetagameAircraft;

/// How strong an aircraft of a player's is, with its parts and what it wears; the paint job may be empty. Stars count
/// in the new economy only. Zeros for an aircraft that isn't in the catalogue.
AircraftAttributes EquippedAttributes(const MetagameAircraft& aircraft, const RemoteConfigCollection& configs,
                                      std::string_view paintJobId, std::span<const std::string> decalIds,
                                      bool useStarTier);

}  // namespace Stratolance
