#pragma once

#include <deque>

#include "data/aircraft/MetagameAircraft.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class Aircraft;
}

namespace Stratolance {

class AircraftData;

/// The aircraft that the player owns, one of which he flies. They are known by their catalogue ids, and what is handed
/// out of them stays valid: nobody ever loses one.
class MetagameAircraftsCache final : public MetagameCache<MetagameAircraftsCache> {
public:
    static constexpr int MaxStarFragments = 25;

    void UpdateCache(const MessageList<protos::Aircraft>& aircrafts);

    const std::deque<MetagameAircraft>& OwnedAircrafts() const { return ownedAircrafts; }
    /// Null for one that he doesn't own.
    const MetagameAircraft* TryGetOwnedAircraftById(std::string_view aircraftId) const;
    bool IsOwned(std::string_view aircraftId) const { return TryGetOwnedAircraftById(aircraftId) != nullptr; }
    /// One that he owns already is logged and changes nothing.
    void AddOwnedAircraft(const MetagameAircraft& aircraft);

    /// Null before the login.
    const MetagameAircraft* SelectedAircraft() const { return TryGetOwnedAircraftById(selectedAircraftId); }
    const std::string& SelectedAircraftId() const { return selectedAircraftId; }
    bool IsSelected(std::string_view aircraftId) const { return aircraftId == selectedAircraftId; }
    /// False for one that he doesn't own.
    bool SetSelectedAircraft(std::string_view aircraftId);

    /// Nothing happens for a part that the aircraft hasn't.
    void UpdateAircraftUpgradePart(std::string_view aircraftId, std::string_view part, int level);
    /// 0 for an aircraft that he doesn't own.
    int GetStarFragments(std::string_view aircraftId) const;
    void IncrementStarFragments(std::string_view aircraftId);
    /// Counts a battle for the aircraft that flew it, or for the selected one if the player doesn't own that.
    void AddBattle(bool win, std::string_view aircraftId);

    /// By tier, then by the levels of its parts. Null while he owns none.
    const MetagameAircraft* GetCurrentStrongestPlayerAircraft(const AircraftData& catalogue) const;
    /// -1 for an aircraft that isn't in the catalogue.
    static int GetAircraftTier(const AircraftData& catalogue, const MetagameAircraft& aircraft);

private:
    MetagameAircraft* Find(std::string_view aircraftId);

    std::deque<MetagameAircraft> ownedAircrafts;
    std::string selectedAircraftId;
};

}  // namespace Stratolance
