#pragma once

#include <optional>

#include "analytics/AnalyticsManager.h"
#include "data/aircraft/AircraftData.h"

namespace Stratolance {

class MetagameAircraftsCache;

/// An upgrade that the player can still get: for an aircraft that they own, to a level that the part hasn't reached
/// yet.
struct OwnedAircraftUpgrade {
    AircraftUpgradeInfo info;
    int currentLevel = 0;
    // The aircraft and the upgrade in the catalogue. Never null if created by FromId.
    const Aircraft* aircraft = nullptr;
    const AircraftPartUpgrade* upgrade = nullptr;

    /// Empty if the id is malformed or unknown, if the player doesn't own the aircraft, or if the part has reached the
    /// level.
    static std::optional<OwnedAircraftUpgrade> FromId(std::string_view upgradeId, const AircraftData& catalogue,
                                                      const MetagameAircraftsCache& aircrafts);
    AnalyticsManager::AircraftPart ForAnalytics() const {
        return {info.aircraftId, aircraft->tier, info.aircraftPart, info.level};
    }
};

}  // namespace Stratolance
