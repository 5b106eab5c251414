#pragma once

#include "data/aircraft/AircraftData.h"

namespace Stratolance {

/// Sorts and filters the catalogue for the aircraft screens. Equal aircraft keep their order, unless noted.
struct AircraftSortUtils {
    using List = AircraftData::AircraftList;

    static List SortByTier(List aircrafts);
    /// Sorts from legendary to rare. Reverses the order of equal aircraft.
    static List SortByRarityReverse(List aircrafts);
    /// Compares only the milliseconds of the unlock dates, so dates in whole seconds don't change the order.
    static List SortByUnlockDate(List aircrafts, const IPlayerState& player);
    static List RemoveHiddenAircrafts(List aircrafts, const IPlayerState& player);
    static List WhereIsOwned(List aircrafts, const IPlayerState& player);

    static List SortAircraftStore(const AircraftData& catalogue, const IPlayerState& player);
    /// Sorts by rarity, with the player's own aircraft first.
    static List SortAircraftStoreInNewEconomy(const AircraftData& catalogue, const IPlayerState& player);
};

}  // namespace Stratolance
