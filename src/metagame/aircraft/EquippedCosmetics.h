#pragma once

#include "data/aircraft/AircraftAttributes.h"

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;
struct CosmeticConfig;
struct MetagameAircraft;

/// Whether an aircraft has risen high enough to wear a decal or a paint job.
bool AircraftHaveEnoughStarsToEquip(const RemoteConfigCollection& configs, const MetagameAircraft& aircraft,
                                    const CosmeticConfig& cosmetic);

/// How strong an aircraft of the player's is, with its parts and its paint job. Zeros for one that isn't in the
/// catalogue.
AircraftAttributes GetAttributesWithUpgrades(const MetagameAircraft& aircraft, const RemoteConfigCollection& configs,
                                             const MetagameCacheCollection& caches, bool useDecals, bool useStarTier);
/// What it would be with every upgrade, and all else that it has now.
AircraftAttributes GetAttributesAtMaxLevel(MetagameAircraft aircraft, const RemoteConfigCollection& configs,
                                           const MetagameCacheCollection& caches);

}  // namespace Stratolance
