#include "metagame/aircraft/EquippedCosmetics.h"

#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/StarTierData.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/decals/MetagameDecalsCache.h"
#include "metagame/paintjobs/MetagamePaintJobsCache.h"

namespace Stratolance {

bool AircraftHaveEnoughStarsToEquip(const RemoteConfigCollection& configs, const MetagameAircraft& aircraft,
                                    const CosmeticConfig& cosmetic) {
    return !configs.IsNewEconomyOn() || aircraft.starFragments >= cosmetic.requiredStarFragmentsToEquip;
}

AircraftAttributes GetAttributesWithUpgrades(const MetagameAircraft& aircraft, const RemoteConfigCollection& configs,
                                             const MetagameCacheCollection& caches, bool useDecals, bool useStarTier) {
    const Aircraft* entry = configs.Aircrafts().GetAircraftById(aircraft.aircraftId);
    if (!entry) return {};
    const AircraftAttributes base = entry->GetCurrentLevelAttributes(aircraft.upgrades);
    AircraftAttributes result = base;

    const MetagamePaintJob* paintJob = caches.paintJobs->GetSelectedPaintJobForAircraft(aircraft.aircraftId);
    const PatternConfig* pattern = paintJob ? configs.PaintJobs().GetPatternById(paintJob->id) : nullptr;
    if (pattern) result = result + base * pattern->attributesIncrement;

    if (useDecals) {
        for (const std::string& id : caches.decals->GetSelectedAndActiveDecals(aircraft.aircraftId)) {
            if (const DecalConfig* decal = configs.Decals().GetById(id)) {
                result = result + base * decal->attributesIncrement;
            }
        }
    }

    const auto& tiers = configs.StarTier().StarTierConfig().tiers;
    if (useStarTier && configs.IsNewEconomyOn() && size_t(aircraft.starFragments) < tiers.size()) {
        float increment = tiers[size_t(aircraft.starFragments)].statIncrement;
        result = result + base * UpgradeIncrement{.durabilityIncrease = increment, .attackIncrease = increment};
    }
    return result;
}

AircraftAttributes GetAttributesAtMaxLevel(MetagameAircraft aircraft, const RemoteConfigCollection& configs,
                                           const MetagameCacheCollection& caches) {
    const Aircraft* entry = configs.Aircrafts().GetAircraftById(aircraft.aircraftId);
    if (!entry) return {};
    for (auto& [part, levels] : entry->upgrades) aircraft.upgrades[part] = int(levels.size());
    return GetAttributesWithUpgrades(aircraft, configs, caches, true, true);
}

}  // namespace Stratolance
