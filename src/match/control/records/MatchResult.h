#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/match/Team.h"
#include "engine/base/OrderedMap.h"
#include "match/net/scheme/Scheme.h"

namespace protos {
class EndMatchArgs;
class KillLog;
class ObjectiveLog;
class PlayerDisplayInfo;
class PlayerEndMatchResult;
class PlayerLoadOut;
class TeamResult;
}  // namespace protos

namespace Stratolance::Match {

using SchemeSerialization::Scheme;
/// Numbers of uses, kills and the like, by id.
using Counts = Engine::OrderedMap<std::string, int32_t>;

/// A jet that a player shot down.
struct KillLog {
    /// Match time in milliseconds.
    int32_t time = 0;
    /// Id of the player who was shot down.
    std::string target;
    /// Name of a DamageType. For missiles, the details contain the missile's id.
    std::string damageSourceType, damageSourceDetails;
    /// x, y and z.
    std::vector<double> position;

    KillLog() = default;
    explicit KillLog(const protos::KillLog& message);
    protos::KillLog ToProto() const;
    void OnSerialize(Scheme& scheme);
};

/// An objective, such as a part of a ship, that a player destroyed. Jets are in KillLog.
struct ObjectiveLog {
    int32_t time = 0;
    std::string targetType;
    std::string damageSourceType, damageSourceDetails;
    std::vector<double> position;

    ObjectiveLog() = default;
    explicit ObjectiveLog(const protos::ObjectiveLog& message);
    protos::ObjectiveLog ToProto() const;
    void OnSerialize(Scheme& scheme);
};

/// Ids of the aircraft and the items that a player used.
struct PlayerLoadOut {
    std::vector<std::string> enhancements, countermeasures, missiles, decals;
    std::string paintJob, aircraft;

    PlayerLoadOut() = default;
    explicit PlayerLoadOut(const protos::PlayerLoadOut& message);
    protos::PlayerLoadOut ToProto() const;
    void OnSerialize(Scheme& scheme);
};

/// A player's public information.
struct PlayerDisplayInfo {
    std::string name;
    /// Tag of the player's clan. Empty if they have no clan.
    std::string clanBadge;
    std::string clanId;
    bool hasDivAduzPass = false;
    /// Country code.
    std::string flagId;
    int64_t xp = 0;

    PlayerDisplayInfo() = default;
    explicit PlayerDisplayInfo(const protos::PlayerDisplayInfo& message);
    protos::PlayerDisplayInfo ToProto() const;
    void OnSerialize(Scheme& scheme);

    /// Returns the clan's tag in brackets. Empty if the player has no clan.
    std::string GetFormattedClanBadge() const { return clanBadge.empty() ? "" : "[" + clanBadge + "]"; }
};

/// The result of one player.
struct PlayerEndMatchResult {
    std::string playerId;
    /// Always false in results that were read from protos messages, which don't contain it.
    bool isBot = false;
    int32_t aircraftTier = 0;
    int32_t kills = 0, deaths = 0, objectives = 0, targets = 0, assists = 0;
    /// Number of missiles that the player evaded.
    int32_t totalEvades = 0;
    Counts consumablesUsed;
    /// Kills by missile id.
    Counts killByMissiles;
    /// Counts that quests check, by item id: consumables used, kills by missile, and 1 for each equipped decal and
    /// paint job. wonWithCondition is empty if the player lost.
    Counts wonWithCondition, playedMatchWithCondition;
    int32_t score = 0;
    bool consumedEnergy = false;
    std::vector<KillLog> killLog;
    std::vector<ObjectiveLog> objectiveLog;
    int32_t evadesWithCountermeasure = 0;
    /// False if the player gets no rewards for the match, for example because they left early.
    bool validMatch = false;
    PlayerLoadOut loadOut;
    PlayerDisplayInfo displayInfo;
    int32_t maxStreak = 0;
    int32_t revangeKill = 0;
    /// isTrial is true if the match was a level of a combat trial; trialIndex is the level.
    bool isTrial = false;
    int32_t trialIndex = 0;

    PlayerEndMatchResult() = default;
    explicit PlayerEndMatchResult(const protos::PlayerEndMatchResult& message);
    protos::PlayerEndMatchResult ToProto() const;
    void OnSerialize(Scheme& scheme);
};

struct TeamResult {
    int32_t finalMatchScore = 0;
    std::vector<PlayerEndMatchResult> players;

    TeamResult() = default;
    explicit TeamResult(const protos::TeamResult& message);
    protos::TeamResult ToProto() const;
    void OnSerialize(Scheme& scheme);
};

/// The result of a match. Created once by the program that ran the match, and read by the other players' games, the
/// metagame server and the screens after the match.
class MatchResult {
public:
    // Teams are given as indices into `teams`, which are one less than their Team values

    /// The winning teams. Empty if nobody won. In free-for-all, places without a player contain -1.
    std::vector<int32_t> winners;
    std::string gameMode;
    /// When the match ended, in Unix seconds.
    int64_t endedAt = 0;
    /// Duration of the match in seconds.
    int32_t duration = 0;
    std::vector<TeamResult> teams;
    /// The team of each player, best player first. A team appears once for each of its players.
    std::vector<int32_t> teamResultSorted;
    /// Key of the map.
    std::string map;

    MatchResult() = default;
    explicit MatchResult(const protos::EndMatchArgs& message);
    protos::EndMatchArgs ToProto() const;
    void OnSerialize(Scheme& scheme);

    /// Null if the player is unknown.
    const PlayerEndMatchResult* GetPlayerResultById(std::string_view id) const;
    std::vector<Team> GetWinnerTeams() const { return TeamsOf(winners); }
    std::vector<Team> GetTeamResultSorted() const { return TeamsOf(teamResultSorted); }
    /// Throws std::out_of_range if the team didn't play.
    const TeamResult& GetTeamResult(Team team) const { return teams.at(size_t(team) - 1); }
    /// Team::None if the player is unknown.
    Team GetPlayerTeam(std::string_view id) const;
    /// Returns all players, sorted by team.
    std::vector<const PlayerEndMatchResult*> GetAllPlayerResults() const;
    /// Returns the players of each entry of teamResultSorted. In team modes, each player therefore appears several
    /// times.
    std::vector<const PlayerEndMatchResult*> GetRankedPlayers() const;
    std::vector<const PlayerEndMatchResult*> GetRankedPlayersOfTeam(Team team) const;
    // Positions start at 1; -1 if the player is unknown
    int GetPlayerPosition(std::string_view id) const;
    int GetPlayerPositionInTeam(std::string_view id) const;

    bool IsPlayerWinner(std::string_view id) const;
    /// Returns the player with the first kill of the match. If several had it at the same time, returns the first in
    /// team order. The result has no playerId if there were no kills.
    PlayerEndMatchResult GetFirstKillPlayer() const;
    int GetNumberOfBotsInTeam(Team team) const { return GetNumberOfBotsInTeam(GetTeamResult(team)); }
    static int GetNumberOfBotsInTeam(const TeamResult& team);
    std::vector<int> GetNumberOfBotsPerTeam() const;

private:
    static std::vector<Team> TeamsOf(const std::vector<int32_t>& indices);
};

}  // namespace Stratolance::Match
