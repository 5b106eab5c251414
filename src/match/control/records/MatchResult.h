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
/// How often, by id.
using Counts = Engine::OrderedMap<std::string, int32_t>;

/// A jet that a player shot down.
struct KillLog {
    /// Match time in milliseconds.
    int32_t time = 0;
    /// Player id.
    std::string target;
    /// The name of a DamageType, and the missile if it was one.
    std::string damageSourceType, damageSourceDetails;
    /// x, y and z.
    std::vector<double> position;

    KillLog() = default;
    explicit KillLog(const protos::KillLog& message);
    protos::KillLog ToProto() const;
    void OnSerialize(Scheme& scheme);
};

/// As a kill, for what is no jet.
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

/// What a player flew with, as ids.
struct PlayerLoadOut {
    std::vector<std::string> enhancements, countermeasures, missiles, decals;
    std::string paintJob, aircraft;

    PlayerLoadOut() = default;
    explicit PlayerLoadOut(const protos::PlayerLoadOut& message);
    protos::PlayerLoadOut ToProto() const;
    void OnSerialize(Scheme& scheme);
};

/// How others see a player.
struct PlayerDisplayInfo {
    std::string name;
    /// The clan's tag; empty without clan.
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

    /// In brackets; empty without clan.
    std::string GetFormattedClanBadge() const { return clanBadge.empty() ? "" : "[" + clanBadge + "]"; }
};

/// How one player did.
struct PlayerEndMatchResult {
    std::string playerId;
    /// Unknown, thus false, in results that come from messages.
    bool isBot = false;
    int32_t aircraftTier = 0;
    int32_t kills = 0, deaths = 0, objectives = 0, targets = 0, assists = 0;
    /// Of missiles.
    int32_t totalEvades = 0;
    Counts consumablesUsed;
    /// Kills by missile id.
    Counts killByMissiles;
    /// What quests ask for: ids of what was used and worn. The first one is empty for losers.
    Counts wonWithCondition, playedMatchWithCondition;
    int32_t score = 0;
    bool consumedEnergy = false;
    std::vector<KillLog> killLog;
    std::vector<ObjectiveLog> objectiveLog;
    int32_t evadesWithCountermeasure = 0;
    /// The match counts for this player.
    bool validMatch = false;
    PlayerLoadOut loadOut;
    PlayerDisplayInfo displayInfo;
    int32_t maxStreak = 0;
    int32_t revangeKill = 0;
    /// The match was a level of a combat trial, this one.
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

/// How a match ended. Whoever ran it makes it once; the other players' games, the metagame server and the views after
/// the match read it.
class MatchResult {
public:
    // Teams are indices into teams here, one less than their numbers

    /// Empty when nobody won. Free-for-all fills places for which there is no player with -1.
    std::vector<int32_t> winners;
    std::string gameMode;
    /// Unix seconds.
    int64_t endedAt = 0;
    /// Seconds of match time.
    int32_t duration = 0;
    std::vector<TeamResult> teams;
    /// Of every player, the best first: a team stands there once for each of its players.
    std::vector<int32_t> teamResultSorted;
    /// Key of the environment.
    std::string map;

    MatchResult() = default;
    explicit MatchResult(const protos::EndMatchArgs& message);
    protos::EndMatchArgs ToProto() const;
    void OnSerialize(Scheme& scheme);

    /// Null for an unknown player.
    const PlayerEndMatchResult* GetPlayerResultById(std::string_view id) const;
    std::vector<Team> GetWinnerTeams() const { return TeamsOf(winners); }
    std::vector<Team> GetTeamResultSorted() const { return TeamsOf(teamResultSorted); }
    /// Throws std::out_of_range for a team that did not play.
    const TeamResult& GetTeamResult(Team team) const { return teams.at(size_t(team) - 1); }
    /// None for an unknown player.
    Team GetPlayerTeam(std::string_view id) const;
    /// Team by team.
    std::vector<const PlayerEndMatchResult*> GetAllPlayerResults() const;
    /// The players of each entry of teamResultSorted, so that those of one team come as often as it has players.
    std::vector<const PlayerEndMatchResult*> GetRankedPlayers() const;
    std::vector<const PlayerEndMatchResult*> GetRankedPlayersOfTeam(Team team) const;
    // From 1; -1 for an unknown player
    int GetPlayerPosition(std::string_view id) const;
    int GetPlayerPositionInTeam(std::string_view id) const;

    bool IsPlayerWinner(std::string_view id) const;
    /// Of equals the first in team order. Without an id when nobody killed anybody.
    PlayerEndMatchResult GetFirstKillPlayer() const;
    int GetNumberOfBotsInTeam(Team team) const { return GetNumberOfBotsInTeam(GetTeamResult(team)); }
    static int GetNumberOfBotsInTeam(const TeamResult& team);
    std::vector<int> GetNumberOfBotsPerTeam() const;

private:
    static std::vector<Team> TeamsOf(const std::vector<int32_t>& indices);
};

}  // namespace Stratolance::Match
