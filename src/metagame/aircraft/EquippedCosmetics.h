#pragma once

#include "data/aircraft/AircraftAttributes.h"

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;
struct CosmeticConfig;
struct MetagameAircraft;

/// Returns whether the aircraft has enough star fragments to wear this decal or paint job.
bool AircraftHaveEnoughStarsToEquip(const RemoteConfigCollection& configs, const MetagameAircraft& aircraft,
                                    const CosmeticConfig& cosmetic);

/// Returns the attributes of an owned aircraft with its upgrades and paint job. Pass true to include its decals or its
/// star tier. All are 0 if the aircraft isn't in the catalogue.
AircraftAttributes GetAttributesWithUpgrades(const MetagameAircraft& aircraft, const RemoteConfigCollection& configs,
                                             const MetagameCacheCollection& caches, bool useDecals, bool useStarTier);
/// Returns the attributes that the aircraft would have with every part fully upgraded. Its paint job, decals and stars
/// stay as they are.
AircraftAttributes GetAttributesAtMaxLevel(MetagameAircraft aircraft, const RemoteConfigCollection& configs,
                                           const MetagameCacheCollection& caches);

}  // namespace Stratolance
