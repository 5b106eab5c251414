#pragma once

#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalCollection.h"
#include "data/cosmetics/PaintJob.h"
#include "metagame/player/MetagameProfile.h"

/// What a player's profile tells of his aircraft.
namespace Stratolance::ProfileAircraft {

/// The one that he flies, or his best. Null when he has none that is in the catalogue.
const MetagameAircraft* MainAircraft(const MetagameProfile& profile, const AircraftData& catalogue);

// What it wears
const PaintJob* WornPaintJob(const MetagameProfile& profile, std::string_view aircraftId,
                             const PaintJobCollection& paintJobs);
std::vector<const Decal*> WornDecals(const MetagameProfile& profile, std::string_view aircraftId,
                                     const DecalCollection& decals);

/// With its parts and all that it wears.
AircraftAttributes Attributes(const MetagameProfile& profile, const MetagameAircraft& owned, const Aircraft& model,
                              const RemoteConfigCollection& configs);

}  // namespace Stratolance::ProfileAircraft
