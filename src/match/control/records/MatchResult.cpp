/*
 * Converts the result of a match between the game's records and protos messages, describes the
 * records' fields to a Scheme, and answers questions about teams and players. Each record converts
 * its own level and leaves nested ones to their constructors and ToProto, so a new field must be
 * added to the constructor, ToProto and OnSerialize alike. The queries read two numberings:
 * winners and teamResultSorted hold indices into teams, starting at 0, whereas Team values start
 * at 1. No query sorts by score; ranks follow the order in which teams and players are stored.
 */
#include "match/control/records/MatchResult.h"

#include <algorithm>

#include "protocol/Message.h"
#include "protocol/account_match/end_match.pb.h"

namespace Stratolance::Match {
namespace {

// Constructs a To from each element, so lists of messages become lists of records through the
// records' constructors. An empty list gives an empty vector.
template <class To, class From>
std::vector<To> ListOf(const From& list) {
    return {list.begin(), list.end()};
}

// If a key occurs twice, the later entry overwrites the earlier one.
template <class Entry>
Counts CountsOf(const Protocol::Map<Entry>& map) {
    Counts counts;
    for (const Entry& entry : map) counts[entry.key()] = entry.value();
    return counts;
}

// Adds entries without clearing the map first, so the map should be empty, as it is in the new
// messages that ToProto fills.
template <class Entry>
void SetCounts(const Counts& counts, Protocol::Map<Entry>& map) {
    for (auto& [id, count] : counts) {
        Entry& entry = *map.Add();
        entry.set_key(id);
        entry.set_value(count);
    }
}

// Appends like SetCounts, in the order of the records. Each Record needs a ToProto that returns a
// Message.
template <class Record, class Message>
void SetMessages(const std::vector<Record>& records, google::protobuf::RepeatedPtrField<Message>& messages) {
    for (const Record& record : records) *messages.Add() = record.ToProto();
}

// Replaces what the field contained, unlike SetMessages, which appends.
void SetTexts(const std::vector<std::string>& from, google::protobuf::RepeatedPtrField<std::string>& to) {
    to.Assign(from.begin(), from.end());
}

/// Reads the fields that both kinds of log entries have.
template <class Log, class Message>
void ReadCause(const Message& message, Log& log) {
    log.time = message.time();
    log.damageSourceType = message.damage_source_type();
    log.damageSourceDetails = message.damage_source_details();
    log.position = ListOf<double>(message.position());
}
// Counterpart of ReadCause. A field shared by both kinds of log entries has to be added to both
// functions, or it is lost on the way through protos.
template <class Log, class Message>
void WriteCause(const Log& log, Message& message) {
    message.set_time(log.time);
    message.set_damage_source_type(log.damageSourceType);
    message.set_damage_source_details(log.damageSourceDetails);
    message.mutable_position()->Assign(log.position.begin(), log.position.end());
}

bool Holds(const TeamResult& team, std::string_view id) {
    return std::ranges::find(team.players, id, &PlayerEndMatchResult::playerId) != team.players.end();
}

/// Returns the player's position, starting at 1. -1 if they aren't in the list.
int PlaceOf(std::string_view id, const std::vector<const PlayerEndMatchResult*>& players) {
    // The lambda states its return type so that it yields a view instead of copying each id. The
    // view stays valid because it refers to the player's own string, not to the lambda's
    // parameter.
    auto place = std::ranges::find(players, id, [](auto player) -> std::string_view { return player->playerId; });
    return place == players.end() ? -1 : int(place - players.begin()) + 1;
}

}  // namespace

// KillLog, ObjectiveLog

KillLog::KillLog(const protos::KillLog& message) : target(message.target()) {
    // Only the target is specific to this kind of entry; the shared fields are filled in here,
    // after the initializer list.
    ReadCause(message, *this);
}

protos::KillLog KillLog::ToProto() const {
    protos::KillLog message;
    message.set_target(target);
    WriteCause(*this, message);
    return message;
}

void KillLog::OnSerialize(Scheme& scheme) {
    scheme.SetAll(time, target, damageSourceType, damageSourceDetails, position);
}

// Differs from KillLog only in storing the type of the target; ReadCause fills in the rest.
ObjectiveLog::ObjectiveLog(const protos::ObjectiveLog& message) : targetType(message.target_type()) {
    ReadCause(message, *this);
}

protos::ObjectiveLog ObjectiveLog::ToProto() const {
    protos::ObjectiveLog message;
    message.set_target_type(targetType);
    WriteCause(*this, message);
    return message;
}

void ObjectiveLog::OnSerialize(Scheme& scheme) {
    scheme.SetAll(time, targetType, damageSourceType, damageSourceDetails, position);
}

// PlayerLoadOut

PlayerLoadOut::PlayerLoadOut(const protos::PlayerLoadOut& message)
    : enhancements(ListOf<std::string>(message.enhancements())),
      countermeasures(ListOf<std::string>(message.countermeasures())),
      missiles(ListOf<std::string>(message.missiles())),
      decals(ListOf<std::string>(message.decals())),
      paintJob(message.paint_job()),
      aircraft(message.aircraft()) {}

// The four lists are replaced as a whole, so their order is kept and duplicates remain.
protos::PlayerLoadOut PlayerLoadOut::ToProto() const {
    protos::PlayerLoadOut message;
    SetTexts(enhancements, *message.mutable_enhancements());
    SetTexts(countermeasures, *message.mutable_countermeasures());
    SetTexts(missiles, *message.mutable_missiles());
    SetTexts(decals, *message.mutable_decals());
    message.set_paint_job(paintJob);
    message.set_aircraft(aircraft);
    return message;
}

void PlayerLoadOut::OnSerialize(Scheme& scheme) {
    scheme.SetAll(enhancements, countermeasures, missiles, decals, paintJob, aircraft);
}

// PlayerDisplayInfo

PlayerDisplayInfo::PlayerDisplayInfo(const protos::PlayerDisplayInfo& message)
    : name(message.name()),
      clanBadge(message.clan_badge()),
      clanId(message.clan_id()),
      hasDivAduzPass(message.has_div_aduz_pass()),
      flagId(message.flag_id()),
      xp(message.xp()) {}

protos::PlayerDisplayInfo PlayerDisplayInfo::ToProto() const {
    protos::PlayerDisplayInfo message;
    message.set_name(name);
    message.set_clan_badge(clanBadge);
    message.set_clan_id(clanId);
    message.set_has_div_aduz_pass(hasDivAduzPass);
    message.set_flag_id(flagId);
    message.set_xp(xp);
    return message;
}

void PlayerDisplayInfo::OnSerialize(Scheme& scheme) {
    scheme.SetAll(name, clanBadge, clanId, hasDivAduzPass, flagId, xp);
}

// PlayerEndMatchResult

PlayerEndMatchResult::PlayerEndMatchResult(const protos::PlayerEndMatchResult& message)
    : playerId(message.player_id()),
      aircraftTier(message.aircraft_tier()),
      kills(message.kills()),
      deaths(message.deaths()),
      objectives(message.objectives()),
      targets(message.targets()),
      assists(message.assists()),
      totalEvades(message.total_evades()),
      consumablesUsed(CountsOf(message.consumables_used())),
      killByMissiles(CountsOf(message.kill_by_missiles())),
      wonWithCondition(CountsOf(message.won_with_condition())),
      playedMatchWithCondition(CountsOf(message.played_match_with_condition())),
      score(message.score()),
      consumedEnergy(message.consumed_energy()),
      killLog(ListOf<KillLog>(message.kill_log())),
      objectiveLog(ListOf<ObjectiveLog>(message.objective_log())),
      evadesWithCountermeasure(message.evades_with_countermeasure()),
      validMatch(message.valid_match()),
      loadOut(message.load_out()),
      displayInfo(message.display_info()),
      maxStreak(message.max_streak()),
      revangeKill(message.revange_kill()),
      isTrial(message.is_trial()),
      trialIndex(message.trial_index()) {}

// Writes the same fields that the constructor reads. isBot isn't among them, so a result that has
// been through protos has the default there; only OnSerialize carries it.
protos::PlayerEndMatchResult PlayerEndMatchResult::ToProto() const {
    protos::PlayerEndMatchResult message;
    message.set_player_id(playerId);
    message.set_aircraft_tier(aircraftTier);
    message.set_kills(kills);
    message.set_deaths(deaths);
    message.set_objectives(objectives);
    message.set_targets(targets);
    message.set_assists(assists);
    message.set_total_evades(totalEvades);
    // The message is new, so its maps and logs are empty and the helpers that append produce exact
    // copies.
    SetCounts(consumablesUsed, *message.mutable_consumables_used());
    SetCounts(killByMissiles, *message.mutable_kill_by_missiles());
    SetCounts(wonWithCondition, *message.mutable_won_with_condition());
    SetCounts(playedMatchWithCondition, *message.mutable_played_match_with_condition());
    message.set_score(score);
    message.set_consumed_energy(consumedEnergy);
    SetMessages(killLog, *message.mutable_kill_log());
    SetMessages(objectiveLog, *message.mutable_objective_log());
    message.set_evades_with_countermeasure(evadesWithCountermeasure);
    message.set_valid_match(validMatch);
    *message.mutable_load_out() = loadOut.ToProto();
    *message.mutable_display_info() = displayInfo.ToProto();
    message.set_max_streak(maxStreak);
    message.set_revange_kill(revangeKill);
    message.set_is_trial(isTrial);
    message.set_trial_index(trialIndex);
    return message;
}

void PlayerEndMatchResult::OnSerialize(Scheme& scheme) {
    scheme.SetAll(playerId, isBot);
    // The list holds pointers because a braced list can't hold references, and Set must reach the
    // members themselves. They are visited in the order written here, between isBot and the maps.
    for (int32_t* count : {&aircraftTier, &kills, &deaths, &objectives, &targets, &assists, &totalEvades}) {
        scheme.Set(*count);
    }
    scheme.SetAll(consumablesUsed, killByMissiles, wonWithCondition, playedMatchWithCondition, score, consumedEnergy,
                  killLog, objectiveLog, evadesWithCountermeasure, validMatch, loadOut, displayInfo, maxStreak,
                  revangeKill, isTrial, trialIndex);
}

// TeamResult

TeamResult::TeamResult(const protos::TeamResult& message)
    : finalMatchScore(message.final_match_score()), players(ListOf<PlayerEndMatchResult>(message.players())) {}

protos::TeamResult TeamResult::ToProto() const {
    protos::TeamResult message;
    message.set_final_match_score(finalMatchScore);
    // The order of the players must survive the conversion, because the ranking queries of
    // MatchResult rely on it.
    SetMessages(players, *message.mutable_players());
    return message;
}

void TeamResult::OnSerialize(Scheme& scheme) {
    scheme.SetAll(finalMatchScore, players);
}

// MatchResult

MatchResult::MatchResult(const protos::EndMatchArgs& message)
    : winners(ListOf<int32_t>(message.winners())),
      gameMode(message.game_mode()),
      endedAt(message.ended_at()),
      duration(message.duration()),
      teams(ListOf<TeamResult>(message.teams())),
      teamResultSorted(ListOf<int32_t>(message.team_result_sorted())),
      map(message.map()) {}

protos::EndMatchArgs MatchResult::ToProto() const {
    protos::EndMatchArgs message;
    // Copies the indices as they are, starting at 0; they aren't turned into Team values here.
    message.mutable_winners()->Assign(winners.begin(), winners.end());
    message.set_game_mode(gameMode);
    message.set_ended_at(endedAt);
    message.set_duration(duration);
    SetMessages(teams, *message.mutable_teams());
    message.mutable_team_result_sorted()->Assign(teamResultSorted.begin(), teamResultSorted.end());
    message.set_map(map);
    return message;
}

void MatchResult::OnSerialize(Scheme& scheme) {
    scheme.SetAll(winners, gameMode, endedAt, duration, teams, teamResultSorted, map);
}

// Turns indices into teams into Team values: {1, 0} becomes the teams 2 and 1. The indices aren't
// checked against the number of teams.
std::vector<Team> MatchResult::TeamsOf(const std::vector<int32_t>& indices) {
    std::vector<Team> teams;
    for (int32_t index : indices) teams.push_back(Team(index + 1));
    return teams;
}

// Lists the players team by team in stored order. The pointers refer into teams, so they become
// invalid when this result is destroyed or its lists are changed.
std::vector<const PlayerEndMatchResult*> MatchResult::GetAllPlayerResults() const {
    std::vector<const PlayerEndMatchResult*> all;
    for (const TeamResult& team : teams) {
        for (const PlayerEndMatchResult& player : team.players) all.push_back(&player);
    }
    return all;
}

// Returns null if nobody has this id, and the first match if several do. The pointer has the same
// lifetime as those of GetAllPlayerResults.
const PlayerEndMatchResult* MatchResult::GetPlayerResultById(std::string_view id) const {
    for (const PlayerEndMatchResult* player : GetAllPlayerResults()) {
        if (player->playerId == id) return player;
    }
    return nullptr;
}

Team MatchResult::GetPlayerTeam(std::string_view id) const {
    auto team = std::ranges::find_if(teams, [&](const TeamResult& one) { return Holds(one, id); });
    // Inverse of TeamsOf: a player in teams[0] belongs to Team 1. An unknown id gives None, which
    // callers must check before they use the value as an index.
    return team == teams.end() ? Team::None : Team(team - teams.begin() + 1);
}

// Puts the players of the best team first: with teamResultSorted {1, 0}, those of teams[1] precede
// those of teams[0]. Within a team, the stored order applies. Players of a team that isn't listed
// are missing.
std::vector<const PlayerEndMatchResult*> MatchResult::GetRankedPlayers() const {
    std::vector<const PlayerEndMatchResult*> ranked;
    for (int32_t team : teamResultSorted) {
        // The indices come from the message, so those outside teams are skipped. The sign is
        // tested first, because a negative number would turn into a huge size_t.
        if (team < 0 || size_t(team) >= teams.size()) continue;
        for (const PlayerEndMatchResult& player : teams[size_t(team)].players) ranked.push_back(&player);
    }
    return ranked;
}

std::vector<const PlayerEndMatchResult*> MatchResult::GetRankedPlayersOfTeam(Team team) const {
    std::vector<const PlayerEndMatchResult*> ranked = GetRankedPlayers();
    // Removing the others keeps the order of the overall ranking. The team is looked up by id, so
    // an unknown team gives an empty list.
    std::erase_if(ranked, [&](auto player) { return GetPlayerTeam(player->playerId) != team; });
    return ranked;
}

// Counts across all teams: behind a first team of 3 players, the first player of the second team
// is in place 4. Gives -1 also for a player whose team is missing from teamResultSorted.
int MatchResult::GetPlayerPosition(std::string_view id) const {
    return PlaceOf(id, GetRankedPlayers());
}

int MatchResult::GetPlayerPositionInTeam(std::string_view id) const {
    const Team team = GetPlayerTeam(id);
    if (team == Team::None) return -1;
    auto& players = GetTeamResult(team).players;
    // GetPlayerTeam has found the id in this team, so the search succeeds. The place follows the
    // stored order and doesn't depend on teamResultSorted.
    return int(std::ranges::find(players, id, &PlayerEndMatchResult::playerId) - players.begin()) + 1;
}

bool MatchResult::IsPlayerWinner(std::string_view id) const {
    const Team team = GetPlayerTeam(id);
    // winners holds indices from 0, so Team 2 is looked up as 1. Several teams can win, and an
    // unknown player never does.
    return team != Team::None && std::ranges::count(winners, int32_t(team) - 1) > 0;
}

// Compares only the first entry of each kill log, which relies on the logs being in order of time.
// Returns a copy, so the caller may keep it longer than this result.
PlayerEndMatchResult MatchResult::GetFirstKillPlayer() const {
    const PlayerEndMatchResult* first = nullptr;
    for (const PlayerEndMatchResult* player : GetAllPlayerResults()) {
        // front() must not be called on an empty log.
        if (player->killLog.empty()) continue;
        // The strict comparison leaves a tie to the player who comes first in GetAllPlayerResults.
        if (!first || player->killLog.front().time < first->killLog.front().time) first = player;
    }
    // If nobody has a kill, the caller gets a default result instead of a null pointer.
    return first ? *first : PlayerEndMatchResult();
}

int MatchResult::GetNumberOfBotsInTeam(const TeamResult& team) {
    return int(std::ranges::count(team.players, true, &PlayerEndMatchResult::isBot));
}

// The entries line up with teams, so a team without bots still contributes a 0.
std::vector<int> MatchResult::GetNumberOfBotsPerTeam() const {
    std::vector<int> bots;
    for (const TeamResult& team : teams) bots.push_back(GetNumberOfBotsInTeam(team));
    return bots;
}

}  // namespace Stratolance::Match
