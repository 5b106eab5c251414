#pragma once

#include "data/aircraft/AircraftData.h"

namespace Stratolance {

/// Puts the catalogue into the orders in which players see it. Aircraft that are equal keep theirs.
struct AircraftSortUtils {
    using List = AircraftData::AircraftList;

    static List SortByTier(List aircrafts);
    /// From legendary to rare, and equal ones in the opposite of their order.
    static List SortByRarityReverse(List aircrafts);
    /// By the milliseconds within a second of the unlock date.
    static List SortByUnlockDate(List aircrafts, const IPlayerState& player);
    static List RemoveHiddenAircrafts(List aircrafts, const IPlayerState& player);
    static List WhereIsOwned(List aircrafts, const IPlayerState& player);

    static List SortAircraftStore(const AircraftData& catalogue, const IPlayerState& player);
    /// The player's own aircraft first.
    static List SortAircraftStoreInNewEconomy(const AircraftData& catalogue, const IPlayerState& player);
};

}  // namespace Stratolance
