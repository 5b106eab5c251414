#include "standins/metagame/PlayedMatches.h"

#include <algorithm>

#include "data/match/GamemodesUtils.h"
#include "data/progress/MatchResultsData.h"
#include "standins/metagame/Request.h"

namespace Stratolance::Local::PlayedMatches {
namespace {

void KeepWhatIsShown(protos::PlayerEndMatchResult& result) {
    // The game compares the times of the players' first kills, to show who made the first one of the match.
    if (result.kill_log_size() > 1) result.mutable_kill_log()->DeleteSubrange(1, result.kill_log_size() - 1);
    for (auto& kill : *result.mutable_kill_log()) {
        const int32_t time = kill.time();
        kill.Clear();
        kill.set_time(time);
    }
    result.clear_objective_log();
    result.clear_consumables_used();
    result.clear_kill_by_missiles();
    result.clear_won_with_condition();
    result.clear_played_match_with_condition();
}

void Insert(Request& request, const std::string& playerId, localserver::PlayedMatch match) {
    KeepWhatIsShown(*match.mutable_entry()->mutable_player_result());
    for (auto& team : *match.mutable_report()->mutable_teams()) {
        for (auto& player : *team.mutable_players()) KeepWhatIsShown(player);
    }
    request.database.Run("INSERT INTO played(player, played) VALUES(?, ?)", playerId, Protocol::Encode(match));
}

/// Accounts from earlier versions contain their matches. Moves them to the table.
void MoveMatchesToTable(Request& request, Account& player) {
    auto& matches = *player.record.mutable_matches();
    for (auto match = matches.rbegin(); match != matches.rend(); ++match) Insert(request, player.Id(), *match);
    matches.Clear();
}

}  // namespace

localserver::PlayedMatch Describe(const std::string& matchId, const protos::EndMatchArgs& report,
                                  const std::string& playerId) {
    localserver::PlayedMatch played;
    *played.mutable_report() = report;
    protos::MatchHistoryEntry& entry = *played.mutable_entry();
    const MatchResultsData results(report);
    const int team = results.GetPlayerTeam(playerId);
    entry.set_match_id(matchId);
    entry.set_won(std::ranges::find(report.winners(), team) != report.winners().end());
    entry.set_game_mode(report.game_mode());
    entry.set_ended_at(report.ended_at());
    entry.set_duration(report.duration());
    entry.set_map(report.map());
    entry.set_team(team);
    int best = 0;
    std::optional<int> bestOfTeam;
    std::string firstOfTeam;  // several players may have the best score, but only one is the MVP
    results.ForEachPlayerResult([&](const protos::PlayerEndMatchResult& one, int itsTeam) {
        best = std::max(best, one.score());
        if (itsTeam == team && (!bestOfTeam || one.score() > *bestOfTeam)) {
            bestOfTeam = one.score();
            firstOfTeam = one.player_id();
        }
        if (one.player_id() == playerId) *entry.mutable_player_result() = one;
    });
    const int score = entry.player_result().score();
    entry.set_is_tmvp(playerId == firstOfTeam);
    // The film at the end of the match names the same player: the best one of the winners or, without teams, the first
    // one of the ranking, which goes by kills.
    const auto& ranking = report.team_result_sorted();
    const bool isFirst = ranking.empty() ? score == best : ranking[0] == team;
    const bool inTeams = GamemodesUtils::IsGameModeTeamBased(report.game_mode());
    entry.set_is_mvp(entry.won() && (inTeams ? entry.is_tmvp() : isFirst));
    return played;
}

void Add(Request& request, Account& player, localserver::PlayedMatch match) {
    constexpr int64_t Remembered = 20;
    MoveMatchesToTable(request, player);
    Insert(request, player.Id(), std::move(match));
    request.database.Run(
        "DELETE FROM played WHERE player = ? AND number <= "
        "(SELECT number FROM played WHERE player = ? ORDER BY number DESC LIMIT 1 OFFSET ?)",
        player.Id(), player.Id(), Remembered);
}

std::vector<localserver::PlayedMatch> Of(Request& request, Account& player) {
    MoveMatchesToTable(request, player);
    std::vector<localserver::PlayedMatch> matches;
    auto rows = request.database.Run("SELECT played FROM played WHERE player = ? ORDER BY number DESC", player.Id());
    while (rows.Next()) {
        if (auto match = Protocol::Decode<localserver::PlayedMatch>(rows.Text(0))) matches.push_back(std::move(*match));
    }
    return matches;
}

}  // namespace Stratolance::Local::PlayedMatches
