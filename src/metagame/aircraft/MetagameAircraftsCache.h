#pragma once

#include <deque>

#include "data/aircraft/MetagameAircraft.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class Aircraft;
}

namespace Stratolance {

class AircraftData;

/// The aircraft that the player owns, and which of them is selected. Pointers to the entries stay valid, because
/// aircraft are never removed.
class MetagameAircraftsCache final : public MetagameCache<MetagameAircraftsCache> {
public:
    static constexpr int MaxStarFragments = 25;

    void UpdateCache(const MessageList<protos::Aircraft>& aircrafts);

    const std::deque<MetagameAircraft>& OwnedAircrafts() const { return ownedAircrafts; }
    /// Null if the player doesn't own the aircraft.
    const MetagameAircraft* TryGetOwnedAircraftById(std::string_view aircraftId) const;
    bool IsOwned(std::string_view aircraftId) const { return TryGetOwnedAircraftById(aircraftId) != nullptr; }
    /// Logs an error and adds nothing if the player already owns the aircraft.
    void AddOwnedAircraft(const MetagameAircraft& aircraft);

    /// Null before the login.
    const MetagameAircraft* SelectedAircraft() const { return TryGetOwnedAircraftById(selectedAircraftId); }
    const std::string& SelectedAircraftId() const { return selectedAircraftId; }
    bool IsSelected(std::string_view aircraftId) const { return aircraftId == selectedAircraftId; }
    /// Returns false and changes nothing if the player doesn't own the aircraft.
    bool SetSelectedAircraft(std::string_view aircraftId);

    /// Does nothing if the aircraft isn't owned or doesn't have this part.
    void UpdateAircraftUpgradePart(std::string_view aircraftId, std::string_view part, int level);
    /// Returns 0 if the player doesn't own the aircraft.
    int GetStarFragments(std::string_view aircraftId) const;
    void IncrementStarFragments(std::string_view aircraftId);
    /// Adds a win or a loss to the aircraft, or to the selected aircraft if the player doesn't own this one.
    void AddBattle(bool win, std::string_view aircraftId);

    /// Returns the owned aircraft of the highest tier; among equals, the one with the most upgrades. Null before the
    /// login.
    const MetagameAircraft* GetCurrentStrongestPlayerAircraft(const AircraftData& catalogue) const;
    /// Returns -1 if the aircraft isn't in the catalogue.
    static int GetAircraftTier(const AircraftData& catalogue, const MetagameAircraft& aircraft);

private:
    MetagameAircraft* Find(std::string_view aircraftId);

    std::deque<MetagameAircraft> ownedAircrafts;
    std::string selectedAircraftId;
};

}  // namespace Stratolance
