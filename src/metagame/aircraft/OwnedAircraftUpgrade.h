#pragma once

#include <optional>

#include "analytics/AnalyticsManager.h"
#include "data/aircraft/AircraftData.h"

namespace Stratolance {

class MetagameAircraftsCache;

/// An upgrade that a player can get: of an aircraft that he owns, to a level that its part hasn't reached.
struct OwnedAircraftUpgrade {
    AircraftUpgradeInfo info;
    int currentLevel = 0;
    // Of the catalogue
    const Aircraft* aircraft = nullptr;
    const AircraftPartUpgrade* upgrade = nullptr;

    static std::optional<OwnedAircraftUpgrade> FromId(std::string_view upgradeId, const AircraftData& catalogue,
                                                      const MetagameAircraftsCache& aircrafts);
    AnalyticsManager::AircraftPart ForAnalytics() const {
        return {info.aircraftId, aircraft->tier, info.aircraftPart, info.level};
    }
};

}  // namespace Stratolance
