/*
 * Assembles the record of a match from the match info, the clock and the referee's counts, and
 * describes single kills while the match is running. CreateMatchResult first sizes the list of
 * teams from the referee's sorted jets, then has the referee build each player's result and adds
 * identity, equipment and public information. A jet index is also the position in the match info's
 * player list, so both must have the same order.
 */
#include "match/control/rules/MatchResultBuilder.h"

#include <algorithm>

#include "data/aircraft/AircraftData.h"
#include "engine/base/EnumNames.h"
#include "protocol/account_match/get_match_info.pb.h"

namespace Stratolance::Match {
namespace {

// An index outside the list gives the default message with empty fields, so callers need no check.
// The reference may point into matchInfo, which must outlive it.
const protos::MatchPlayer& PlayerOf(const protos::MatchInfo& matchInfo, int jetIndex) {
    return jetIndex >= 0 && jetIndex < matchInfo.players_size() ? matchInfo.players(jetIndex)
                                                                : protos::MatchPlayer::default_instance();
}

// A template, because enhancements, countermeasures and missiles may be lists of different message
// types. It needs just item_id(), and keeps order and duplicates.
std::vector<std::string> IdsOf(const auto& consumables) {
    std::vector<std::string> ids;
    for (auto& consumable : consumables) ids.push_back(consumable.item_id());
    return ids;
}

}  // namespace

PlayerLoadOut MatchResultBuilder::LoadOutOf(const protos::MatchPlayer& player) {
    PlayerLoadOut loadOut;
    loadOut.enhancements = IdsOf(player.enhancements());
    loadOut.countermeasures = IdsOf(player.countermeasures());
    loadOut.missiles = IdsOf(player.missiles());
    loadOut.decals.assign(player.decal_ids().begin(), player.decal_ids().end());
    loadOut.paintJob = player.paint_job_id();
    loadOut.aircraft = player.aircraft_id();
    return loadOut;
}

PlayerDisplayInfo MatchResultBuilder::DisplayInfoOf(const protos::MatchPlayer& player) {
    PlayerDisplayInfo info;
    info.name = player.name();
    info.clanBadge = player.clan_tag();
    info.hasDivAduzPass = player.has_div_aduz_pass();
    info.flagId = player.country_code();
    info.xp = player.xp();
    return info;
}

// Bots share one id in the match info, so the index is needed to tell them apart. Kill logs and
// results both use this method, which makes a log's target match a playerId.
std::string MatchResultBuilder::GetPlayerIdByJetIndex(const protos::MatchInfo& matchInfo, int jetIndex) {
    return GetIsBotByJetIndex(matchInfo, jetIndex) ? "bot-" + std::to_string(jetIndex)
                                                   : PlayerOf(matchInfo, jetIndex).id();
}

bool MatchResultBuilder::GetIsBotByJetIndex(const protos::MatchInfo& matchInfo, int jetIndex) {
    return PlayerOf(matchInfo, jetIndex).id() == JetSystemsController::BotPlayerId;
}

MatchResult MatchResultBuilder::CreateMatchResult(const protos::MatchInfo& matchInfo, const AircraftData& aircrafts,
                                                  MatchReferee& referee, const std::vector<Team>& winningTeams,
                                                  const MatchReferee::Jets& jets) {
    MatchResult result;
    // Teams count from 1 but results from 0, so TeamId1 becomes 0, its index in result.teams.
    for (Team team : winningTeams) result.winners.push_back(int32_t(team) - 1);
    result.duration = Engine::Saturate<int32_t>(NetTime::Now().time);
    result.endedAt = NetTime::UnixTime() / 1000;
    result.map = matchInfo.environment_key();
    result.gameMode = matchInfo.gamemode_key();

    size_t teamCount = 0;
    for (auto jet : referee.GetPlayersSorted()) {
        const size_t team = size_t(jet->teamComponent->team);
        // One entry for each jet, best first: a team with three jets appears three times.
        result.teamResultSorted.push_back(int32_t(team) - 1);
        // This is the highest team number, not the number of different teams. Teams 1 and 4 alone
        // give four entries, two of them without players, so that team - 1 is a valid index below.
        teamCount = std::max(teamCount, team);
    }
    result.teams.resize(teamCount);
    for (size_t i = 0; i < teamCount; ++i) result.teams[i].finalMatchScore = referee.EvaluateTeamScore(Team(i + 1));

    for (auto jet : jets) {
        const int jetIndex = jet->idComponent->jetIndex;
        const Team team = jet->teamComponent->team;
        // A jet without a team has no entry in result.teams, and team - 1 wouldn't be a valid
        // index for it.
        if (team == Team::None) continue;
        const protos::MatchPlayer& record = PlayerOf(matchInfo, jetIndex);
        const Aircraft* aircraft = aircrafts.GetAircraftById(record.aircraft_id());
        PlayerEndMatchResult player =
            referee.BuildEndMatchResult(*jet, record, std::ranges::count(winningTeams, team) > 0);
        // An aircraft id that isn't in the data gives tier 0.
        player.aircraftTier = aircraft ? aircraft->tier : 0;
        player.playerId = GetPlayerIdByJetIndex(matchInfo, jetIndex);
        player.isBot = GetIsBotByJetIndex(matchInfo, jetIndex);
        player.loadOut = LoadOutOf(record);
        player.displayInfo = DisplayInfoOf(record);
        // The list was sized from the referee's jets, so jets mustn't contain a team with a higher
        // number than theirs.
        result.teams[size_t(team) - 1].players.push_back(std::move(player));
    }
    return result;
}

KillLog MatchResultBuilder::CreateKillLog(const protos::MatchInfo& matchInfo, const DamageSource& source,
                                          const JetSystemsController& target) {
    const Engine::Vector3 position = target.Owner().Position();
    KillLog log;
    // A time of 12.5 becomes 12500. Negative times become 0, and large ones stop at the int32_t
    // limit. GetFirstKiller compares these values.
    log.time = std::max(Engine::Saturate<int32_t>(NetTime::Now().time * 1000), 0);
    log.target = GetPlayerIdByJetIndex(matchInfo, target.idComponent->jetIndex);
    log.damageSourceType = Engine::EnumName(source.damageType);
    log.damageSourceDetails = source.missileConsumableId;
    log.position = {position.x, position.y, position.z};
    return log;
}

}  // namespace Stratolance::Match
