/*
 * Walks the teams and players of a match report to answer questions about it. The search for the
 * first kill runs once, in the constructor, while each team lookup walks the report again.
 */
#include "data/progress/MatchResultsData.h"

namespace Stratolance {

using protos::PlayerEndMatchResult;

// The search reads report, which is set by then because it is declared before the pointer.
MatchResultsData::MatchResultsData(const protos::EndMatchArgs& report)
    : report(report), firstKillPlayerResult(&GetFirstKillPlayer()) {}

void MatchResultsData::ForEachPlayerResult(const std::function<void(const PlayerEndMatchResult&, int)>& action) const {
    for (int team = 0; team < report.teams_size(); ++team) {
        for (const PlayerEndMatchResult& player : report.teams(team).players()) action(player, team);
    }
}

int MatchResultsData::GetPlayerTeam(std::string_view playerId) const {
    int found = -1;
    ForEachPlayerResult([&](const PlayerEndMatchResult& player, int team) {
        if (found < 0 && player.player_id() == playerId) found = team;
    });
    return found;
}

const PlayerEndMatchResult& MatchResultsData::GetFirstKillPlayer() const {
    // This shared default instance lives as long as the program, so the stored pointer stays valid
    // without kills.
    const PlayerEndMatchResult* first = &PlayerEndMatchResult::default_instance();
    int best = INT32_MAX;
    ForEachPlayerResult([&](const PlayerEndMatchResult& player, int) {
        // Each player's log must start with their earliest kill, since later entries aren't read.
        // On equal times, the player visited first stays.
        if (player.kill_log().empty() || player.kill_log(0).time() >= best) return;
        best = player.kill_log(0).time();
        first = &player;
    });
    return *first;
}

}  // namespace Stratolance
