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

/// A player as his profile shows him.
struct MetagameProfile {
    std::string playerId, playerName;
    /// A country code.
    std::string playerFlagId;
    int64_t playerXp = 0;
    /// Known of the local player only, like the end of his pass.
    int playerTier = 0;
    int wins = 0, losses = 0;
    int64_t createdAtUnix = 0;
    std::vector<MetagameAircraft> aircrafts;
    int leagueIndex = 0;
    /// None for a player without a clan.
    std::optional<MetagameClan> clan;
    std::vector<MetagameDecal> decals;
    std::vector<MetagamePaintJob> paintJobs;
    bool hasDivAduzPass = false;
    Engine::DateTime divAduzUntil;
    int64_t serverId = 0;

    /// The local player, as he is now.
    explicit MetagameProfile(const MetagameCacheCollection& caches);
    explicit MetagameProfile(const protos::Profile& message);

    bool HasClan() const { return clan.has_value(); }
    League GetLeague(const LeaguesData& leagues) const { return leagues.GetByIndex(leagueIndex); }
    /// Those that win most first.
    void SortAirplanesByWinsLosses();
};

/// A member of the party.
struct Profile {
    std::string name, aircraftId, clanTag;
    /// A country code.
    std::string flag;
    int64_t xp = 0;
    std::string paintJobId;
    std::vector<std::string> decalIds;
    bool hasDivAduzPass = false;

    Profile() = default;
    explicit Profile(const protos::PartyProfile& message);
};

}  // namespace Stratolance
