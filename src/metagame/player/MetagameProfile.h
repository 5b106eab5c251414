#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/aircraft/MetagameAircraft.h"
#include "data/cosmetics/MetagamePaintJob.h"
#include "data/progress/LeaguesData.h"
#include "metagame/clans/MetagameClan.h"
#include "metagame/decals/MetagameDecalsCache.h"

namespace protos {
class PartyProfile;
class Profile;
}  // namespace protos

namespace Stratolance {

class MetagameCacheCollection;

/// A player's data as their profile screen shows it.
struct MetagameProfile {
    std::string playerId, playerName;
    /// Country code.
    std::string playerFlagId;
    int64_t playerXp = 0;
    /// Only known for the local player, like divAduzUntil.
    int playerTier = 0;
    int wins = 0, losses = 0;
    int64_t createdAtUnix = 0;
    std::vector<MetagameAircraft> aircrafts;
    int leagueIndex = 0;
    /// Empty if the player has no clan.
    std::optional<MetagameClan> clan;
    std::vector<MetagameDecal> decals;
    std::vector<MetagamePaintJob> paintJobs;
    bool hasDivAduzPass = false;
    Engine::DateTime divAduzUntil;
    int64_t serverId = 0;

    /// Creates the profile of the local player from the caches.
    explicit MetagameProfile(const MetagameCacheCollection& caches);
    explicit MetagameProfile(const protos::Profile& message);

    bool HasClan() const { return clan.has_value(); }
    League GetLeague(const LeaguesData& leagues) const { return leagues.GetByIndex(leagueIndex); }
    /// Sorts by wins minus losses, highest first.
    void SortAirplanesByWinsLosses();
};

/// A party member's data, as other members see it.
struct Profile {
    std::string name, aircraftId, clanTag;
    /// Country code.
    std::string flag;
    int64_t xp = 0;
    std::string paintJobId;
    std::vector<std::string> decalIds;
    bool hasDivAduzPass = false;

    Profile() = default;
    explicit Profile(const protos::PartyProfile& message);
};

}  // namespace Stratolance
