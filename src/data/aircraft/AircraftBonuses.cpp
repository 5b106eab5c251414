/*
 * Gathers the stat shares of paint job, decals and star tier into one increment and applies that
 * sum once to the attributes of the parts. Shares therefore add up and don't compound: 0.1 and 0.2
 * make 0.3 of the parts' value.
 */
#include "data/aircraft/AircraftBonuses.h"

#include "data/RemoteConfigCollection.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/StarTierData.h"

namespace Stratolance {

AircraftAttributes AddBonuses(const AircraftAttributes& ofParts, const AircraftExtras& extras,
                              const RemoteConfigCollection& configs) {
    UpgradeIncrement sum;
    if (const PaintJobConfig* paintJob = configs.PaintJobs().GetById(extras.paintJobId)) {
        sum = sum + paintJob->attributesIncrement;
    }
    for (const std::string& id : extras.decalIds) {
        if (const DecalConfig* decal = configs.Decals().GetById(id)) sum = sum + decal->attributesIncrement;
    }
    const auto& tiers = configs.StarTier().StarTierConfig().tiers;
    // Absent stars become -1, which the range check rejects. 0 is a real value and picks the first
    // tier.
    const int stars = extras.starFragments.value_or(-1);
    if (stars >= 0 && size_t(stars) < tiers.size()) {
        const float share = tiers[size_t(stars)].statIncrement;
        sum = sum + UpgradeIncrement{.durabilityIncrease = share, .attackIncrease = share};
    }
    return ofParts + ofParts * sum;
}

}  // namespace Stratolance
