/*
 * Turns an upgrade id into the matching catalogue entries and the player's current level of that
 * part, and yields a value only while the upgrade is still ahead of the player.
 */
#include "metagame/aircraft/OwnedAircraftUpgrade.h"

#include "metagame/aircraft/MetagameAircraftsCache.h"

namespace Stratolance {

std::optional<OwnedAircraftUpgrade> OwnedAircraftUpgrade::FromId(std::string_view upgradeId,
                                                                 const AircraftData& catalogue,
                                                                 const MetagameAircraftsCache& aircrafts) {
    auto info = AircraftUpgradeInfo::FromId(upgradeId);
    const Aircraft* aircraft = info ? catalogue.GetAircraftById(info->aircraftId) : nullptr;
    const AircraftPartUpgrade* upgrade = aircraft ? aircraft->GetUpgrade(info->aircraftPart, info->level) : nullptr;
    const MetagameAircraft* owned = info ? aircrafts.TryGetOwnedAircraftById(info->aircraftId) : nullptr;
    const int* level = owned ? owned->upgrades.Find(info->aircraftPart) : nullptr;
    // A failed lookup above makes those that depend on it null, so these two pointers cover the
    // whole chain. With the part at level 2, an id for level 2 is rejected, while level 3 and also
    // level 4 pass.
    if (!upgrade || !level || *level >= info->level) return std::nullopt;
    return OwnedAircraftUpgrade{*info, *level, aircraft, upgrade};
}

}  // namespace Stratolance
