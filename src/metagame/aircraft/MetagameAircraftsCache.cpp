/*
 * Keeps the player's owned aircraft in a deque and the selection as an id, and resolves ids by a
 * linear search in Find, which the public lookups and the changing methods share. Messages are
 * merged by id, while the other methods edit the stored entry in place. Observers are notified at
 * the end of a change, so they read the finished state and not a half-updated one.
 */
#include "metagame/aircraft/MetagameAircraftsCache.h"

#include <algorithm>
#include <tuple>

#include "data/aircraft/AircraftData.h"
#include "libs/logging/Logger.h"
#include "protocol/economy/player_aircraft.pb.h"

namespace Stratolance {

// Merges the messages instead of replacing the collection: an aircraft that the list doesn't
// mention keeps its entry. If several messages are marked as selected, the last one sets
// selectedAircraftId.
void MetagameAircraftsCache::UpdateCache(const MessageList<protos::Aircraft>& aircrafts) {
    for (const protos::Aircraft& message : aircrafts) {
        // A known aircraft is overwritten in place and a new one is appended at the end. Neither
        // moves the other elements of a deque, so pointers handed out earlier still point to their
        // aircraft.
        MetagameAircraft* owned = Find(message.aircraft_id());
        (owned ? *owned : ownedAircrafts.emplace_back()) = MetagameAircraft(message);
        if (message.selected()) selectedAircraftId = message.aircraft_id();
    }
    NotifyObservers();
}

void MetagameAircraftsCache::AddOwnedAircraft(const MetagameAircraft& aircraft) {
    if (IsOwned(aircraft.aircraftId)) {
        Logger::LogError("[MetagameAircraftsCache] Trying to add duplicated aircraft {0} to cache!",
                         aircraft.aircraftId);
    } else {
        ownedAircrafts.push_back(aircraft);
    }
    NotifyObservers();
}

MetagameAircraft* MetagameAircraftsCache::Find(std::string_view aircraftId) {
    auto found = std::find_if(ownedAircrafts.begin(), ownedAircrafts.end(),
                              [&](const MetagameAircraft& aircraft) { return aircraft.aircraftId == aircraftId; });
    return found == ownedAircrafts.end() ? nullptr : &*found;
}
const MetagameAircraft* MetagameAircraftsCache::TryGetOwnedAircraftById(std::string_view aircraftId) const {
    // The cast only lets the const lookup reuse Find, which changes nothing itself. The result
    // becomes a pointer to const again on return.
    return const_cast<MetagameAircraftsCache*>(this)->Find(aircraftId);
}

bool MetagameAircraftsCache::SetSelectedAircraft(std::string_view aircraftId) {
    if (!IsOwned(aircraftId)) return false;
    selectedAircraftId = aircraftId;
    // Rewrites the flag of each entry, so the previously selected aircraft loses it in the same
    // pass.
    for (MetagameAircraft& aircraft : ownedAircrafts) aircraft.selected = aircraft.aircraftId == selectedAircraftId;
    NotifyObservers();
    return true;
}

void MetagameAircraftsCache::UpdateAircraftUpgradePart(std::string_view aircraftId, std::string_view part, int level) {
    MetagameAircraft* aircraft = Find(aircraftId);
    // Find gives a pointer to the stored level, so a part is changed only if it already has an
    // entry and is never added here.
    int* current = aircraft ? aircraft->upgrades.Find(part) : nullptr;
    if (!current) return;
    *current = level;
    NotifyObservers();
}

int MetagameAircraftsCache::GetStarFragments(std::string_view aircraftId) const {
    const MetagameAircraft* aircraft = TryGetOwnedAircraftById(aircraftId);
    return aircraft ? aircraft->starFragments : 0;
}
void MetagameAircraftsCache::IncrementStarFragments(std::string_view aircraftId) {
    MetagameAircraft* aircraft = Find(aircraftId);
    if (!aircraft) return;
    // Stops at the maximum: 24 becomes 25, and 25 becomes 26 and is clamped back to 25.
    aircraft->starFragments = std::clamp(aircraft->starFragments + 1, 0, MaxStarFragments);
    NotifyObservers();
}

void MetagameAircraftsCache::AddBattle(bool win, std::string_view aircraftId) {
    MetagameAircraft* aircraft = Find(aircraftId);
    if (!aircraft) aircraft = Find(selectedAircraftId);
    if (!aircraft) return;
    ++(win ? aircraft->wins : aircraft->losses);
    NotifyObservers();
}

const MetagameAircraft* MetagameAircraftsCache::GetCurrentStrongestPlayerAircraft(const AircraftData& catalogue) const {
    // Negating the tier and the upgrade sum makes the smallest key the strongest aircraft. Tier 5
    // with 3 upgrades gives (-5, -3), which comes before tier 4 with 20 upgrades, (-4, -20). The
    // id settles full ties, so the result doesn't depend on the order of the deque. An aircraft
    // outside the catalogue has tier -1, hence key 1, and sorts behind those with a tier of 0 or
    // more.
    auto order = [&](const MetagameAircraft& aircraft) {
        return std::tuple(-GetAircraftTier(catalogue, aircraft), -aircraft.GetUpgradesSum(),
                          std::string_view(aircraft.aircraftId));
    };
    auto strongest = std::min_element(ownedAircrafts.begin(), ownedAircrafts.end(),
                                      [&](auto& a, auto& b) { return order(a) < order(b); });
    return strongest == ownedAircrafts.end() ? nullptr : &*strongest;
}

int MetagameAircraftsCache::GetAircraftTier(const AircraftData& catalogue, const MetagameAircraft& aircraft) {
    const Aircraft* entry = catalogue.GetAircraftById(aircraft.aircraftId);
    return entry ? entry->tier : -1;
}

}  // namespace Stratolance
