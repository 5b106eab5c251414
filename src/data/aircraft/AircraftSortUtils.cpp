/*
 * Orders and filters lists of catalogue pointers for the store screens. The sorts go through
 * SortBy, which is stable, so the store functions chain them from the least important key to the
 * most important one. Lists are passed by value, which leaves the caller's list alone.
 */
#include "data/aircraft/AircraftSortUtils.h"

#include <algorithm>

#include "data/PlayerState.h"

namespace Stratolance {
namespace {

using List = AircraftSortUtils::List;

template <class Key>
List SortBy(List list, Key key) {
    // Computes each key once instead of at each comparison. The list[0] inside decltype is never
    // evaluated, so an empty list is fine.
    std::vector<std::pair<decltype(key(*list[0])), const Aircraft*>> keyed;
    for (const Aircraft* aircraft : list) keyed.emplace_back(key(*aircraft), aircraft);
    std::stable_sort(keyed.begin(), keyed.end(), [](auto& a, auto& b) { return a.first < b.first; });
    std::transform(keyed.begin(), keyed.end(), list.begin(), [](auto& one) { return one.second; });
    return list;
}

}  // namespace

List AircraftSortUtils::SortByTier(List aircrafts) {
    return SortBy(std::move(aircrafts), [](const Aircraft& one) { return one.tier; });
}

List AircraftSortUtils::SortByRarityReverse(List aircrafts) {
    List sorted = SortBy(std::move(aircrafts), [](const Aircraft& one) { return one.rarity; });
    // Reversing after an ascending sort also turns round aircraft of equal rarity.
    std::reverse(sorted.begin(), sorted.end());
    return sorted;
}

List AircraftSortUtils::SortByUnlockDate(List aircrafts, const IPlayerState& player) {
    return SortBy(std::move(aircrafts),
                  [&](const Aircraft& one) { return one.GetUnlockDateTime(player).Millisecond(); });
}

List AircraftSortUtils::RemoveHiddenAircrafts(List aircrafts, const IPlayerState& player) {
    std::erase_if(aircrafts, [&](const Aircraft* one) { return one->IsHidden(player); });
    return aircrafts;
}

List AircraftSortUtils::WhereIsOwned(List aircrafts, const IPlayerState& player) {
    std::erase_if(aircrafts, [&](const Aircraft* one) { return !player.IsOwned(one->id); });
    return aircrafts;
}

List AircraftSortUtils::SortAircraftStore(const AircraftData& catalogue, const IPlayerState& player) {
    // Sorts by tier first, so that aircraft with equal date keys stay in tier order.
    return RemoveHiddenAircrafts(SortByUnlockDate(SortByTier(catalogue.GetAllAircrafts()), player), player);
}

List AircraftSortUtils::SortAircraftStoreInNewEconomy(const AircraftData& catalogue, const IPlayerState& player) {
    List list = RemoveHiddenAircrafts(SortByRarityReverse(catalogue.GetAllAircrafts()), player);
    // Must come after the rarity sort. Being stable, it keeps that order within both the owned and
    // the other aircraft.
    std::stable_partition(list.begin(), list.end(), [&](const Aircraft* one) { return player.IsOwned(one->id); });
    return list;
}

}  // namespace Stratolance
