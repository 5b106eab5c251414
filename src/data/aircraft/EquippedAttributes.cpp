/*
 * Works out an owned aircraft's attributes in two stages: the catalogue's base values with the
 * player's part levels, then bonuses for paint job, decals and stars. Each bonus is taken from the
 * first stage's result.
 */
#include "data/aircraft/EquippedAttributes.h"

#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/aircraft/MetagameAircraft.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/StarTierData.h"

namespace Stratolance {

AircraftAttributes EquippedAttributes(const MetagameAircraft& aircraft, const RemoteConfigCollection& configs,
                                      std::string_view paintJobId, std::span<const std::string> decalIds,
                                      bool useStarTier) {
    const Aircraft* entry = configs.Aircrafts().GetAircraftById(aircraft.aircraftId);
    if (!entry) return {};
    // Stays unchanged so that bonuses don't compound: on a value of 100, shares of 0.1 and 0.2
    // make 130, not 132.
    const AircraftAttributes base = entry->GetCurrentLevelAttributes(aircraft.upgrades);
    AircraftAttributes result = base;
    if (const PaintJobConfig* paintJob = configs.PaintJobs().GetById(paintJobId)) {
        result = result + base * paintJob->attributesIncrement;
    }
    for (const std::string& id : decalIds) {
        if (const DecalConfig* decal = configs.Decals().GetById(id)) {
            result = result + base * decal->attributesIncrement;
        }
    }
    const auto& tiers = configs.StarTier().StarTierConfig().tiers;
    // A negative count turns into a huge number here and fails the size check below, so it adds
    // nothing.
    const auto stars = size_t(aircraft.starFragments);
    if (useStarTier && configs.IsNewEconomyOn() && stars < tiers.size()) {
        const float increment = tiers[stars].statIncrement;
        result = result + base * UpgradeIncrement{.durabilityIncrease = increment, .attackIncrease = increment};
    }
    return result;
}

}  // namespace Stratolance
