/*
 * Works out an aircraft's attributes from its upgrades and the cosmetics selected in the caches,
 * and checks the star requirement of a cosmetic. The maximum level is computed by raising the
 * upgrades on a copy and sending it down the same path as the real aircraft.
 */
#include "metagame/aircraft/EquippedCosmetics.h"

#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/aircraft/EquippedAttributes.h"
#include "data/cosmetics/CosmeticConfig.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"

namespace Stratolance {

bool AircraftHaveEnoughStarsToEquip(const RemoteConfigCollection& configs, const MetagameAircraft& aircraft,
                                    const CosmeticConfig& cosmetic) {
    // Without the new economy there is no requirement. With it, exactly the required number is
    // enough.
    return !configs.IsNewEconomyOn() || aircraft.starFragments >= cosmetic.requiredStarFragmentsToEquip;
}

AircraftAttributes GetAttributesWithUpgrades(const MetagameAircraft& aircraft, const RemoteConfigCollection& configs,
                                             const MetagameCacheCollection& caches, bool useDecals, bool useStarTier) {
    const MetagamePaintJob* paintJob = caches.paintJobs->GetSelectedPaintJobForAircraft(aircraft.aircraftId);
    std::vector<std::string> decals;
    if (useDecals) decals = caches.decals->GetSelectedAndActiveDecals(aircraft.aircraftId);
    // No selected paint job is passed on as an empty id, and unused decals as an empty list.
    return EquippedAttributes(aircraft, configs, paintJob ? paintJob->id : "", decals, useStarTier);
}

AircraftAttributes GetAttributesAtMaxLevel(MetagameAircraft aircraft, const RemoteConfigCollection& configs,
                                           const MetagameCacheCollection& caches) {
    const Aircraft* entry = configs.Aircrafts().GetAircraftById(aircraft.aircraftId);
    if (!entry) return {};
    // The number of levels becomes the level, so a part with 5 entries is set to 5.
    for (auto& [part, levels] : entry->upgrades) aircraft.upgrades[part] = int(levels.size());
    return GetAttributesWithUpgrades(aircraft, configs, caches, true, true);
}

}  // namespace Stratolance
