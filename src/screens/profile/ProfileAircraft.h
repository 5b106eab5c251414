#pragma once

#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalCollection.h"
#include "data/cosmetics/PaintJob.h"
#include "metagame/player/MetagameProfile.h"

/// Functions that return what a player's profile says about their aircraft.
namespace Stratolance::ProfileAircraft {

/// Returns the selected aircraft. If none is selected, returns the aircraft with the largest surplus of wins over
/// losses. Null if there is none.
const MetagameAircraft* MainAircraft(const MetagameProfile& profile, const AircraftData& catalogue);

// Cosmetics that the aircraft wears
const PaintJob* WornPaintJob(const MetagameProfile& profile, std::string_view aircraftId,
                             const PaintJobCollection& paintJobs);
std::vector<const Decal*> WornDecals(const MetagameProfile& profile, std::string_view aircraftId,
                                     const DecalCollection& decals);

/// Returns the attributes with all upgrades, stars and cosmetics of the aircraft.
AircraftAttributes Attributes(const MetagameProfile& profile, const MetagameAircraft& owned,
                              const RemoteConfigCollection& configs);

}  // namespace Stratolance::ProfileAircraft
