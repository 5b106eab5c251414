#include "metagame/aircraft/EquippedCosmetics.h"

#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftBonuses.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/CosmeticConfig.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"

namespace Stratolance {
namespace {

bool IsNewEconomyOn(const RemoteConfigCollection& configs) {
    auto economy = configs.NewEconomyConfiguration();
    return economy && economy->enabled;
}

}  // namespace

bool AircraftHaveEnoughStarsToEquip(const RemoteConfigCollection& configs, const MetagameAircraft& aircraft,
                                    const CosmeticConfig& cosmetic) {
    return !IsNewEconomyOn(configs) || aircraft.starFragments >= cosmetic.requiredStarFragmentsToEquip;
}

AircraftAttributes GetAttributesWithUpgrades(const MetagameAircraft& aircraft, const RemoteConfigCollection& configs,
                                             const MetagameCacheCollection& caches, bool useDecals, bool useStarTier) {
    const Aircraft* entry = configs.Aircrafts().GetAircraftById(aircraft.aircraftId);
    if (!entry) return {};
    AircraftExtras extras;
    const MetagamePaintJob* paintJob = caches.paintJobs->GetSelectedPaintJobForAircraft(aircraft.aircraftId);
    if (paintJob) extras.paintJobId = paintJob->id;
    if (useDecals) extras.decalIds = caches.decals->GetSelectedAndActiveDecals(aircraft.aircraftId);
    if (useStarTier && IsNewEconomyOn(configs)) extras.starFragments = aircraft.starFragments;
    return AddBonuses(entry->GetCurrentLevelAttributes(aircraft.upgrades), extras, configs);
}

AircraftAttributes GetAttributesAtMaxLevel(MetagameAircraft aircraft, const RemoteConfigCollection& configs,
                                           const MetagameCacheCollection& caches) {
    const Aircraft* entry = configs.Aircrafts().GetAircraftById(aircraft.aircraftId);
    if (!entry) return {};
    for (auto& [part, levels] : entry->upgrades) aircraft.upgrades[part] = int(levels.size());
    return GetAttributesWithUpgrades(aircraft, configs, caches, true, true);
}

}  // namespace Stratolance
