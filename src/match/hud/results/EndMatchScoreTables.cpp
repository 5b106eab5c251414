/*
 * Builds the final score tables, one for two teams and one for game modes without teams. Both walk
 * through the players of the match result and let an EndMatchScorePlayerInfo fill each row. The
 * team table puts the local player's team on the left and the opponents on the right, using a
 * fixed number of rows, and gives the header both scores. The other table has a single ranked list
 * and clones rows as it needs them. Column labels use the same rules as the rows, so that both
 * hide the same columns.
 */
#include "match/hud/results/EndMatchScoreTables.h"

#include <algorithm>

#include "engine/base/Format.h"
#include "libs/localization/CapitalText.h"
#include "match/hud/results/Columns.h"
#include "match/jets/state/Identity.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<EndMatchScoreHeaderView, EndMatchScoreTableLabels, EndMatchScoreTableView,
                                 NoTeamScoreTableView>
    registered;

// Shows points as icons: the first ones are opaque, the rest faded. With 2 points and three icons,
// the third is faded. Points beyond the number of icons have no effect.
void ShowCargo(const std::vector<Engine::Ref<Engine::Image>>& icons, int points) {
    for (size_t i = 0; i < icons.size(); ++i) icons[i]->SetAlpha(int(i) < points ? 1 : 0.15f);
}
}  // namespace

// EndMatchScoreHeaderView

void EndMatchScoreHeaderView::Describe(Engine::Fields& fields) {
    fields("defaultLayout", defaultLayout)("allyScore", allyScore)("enemyScore", enemyScore);
    fields("payloadLayout", payloadLayout)("allyPayloadTeamName", allyPayloadTeamName);
    fields("enemyPayloadTeamName", enemyPayloadTeamName)("allyCargoIcons", allyCargoIcons);
    fields("enemyCargoIcons", enemyCargoIcons)("allyWinnerBadge", allyWinnerBadge)("enemyWinnerBadge",
                                                                                   enemyWinnerBadge);
}

void EndMatchScoreHeaderView::Setup(const std::string& gameModeKey, int allyPoints, int enemyPoints, Team ally,
                                    const std::vector<Team>& winners) {
    const bool isPayload = gameModeKey == GamemodesUtils::PayloadKey;
    // Exactly one layout is active, and only its texts or icons are updated below. The other keeps
    // old values, which is harmless while it is hidden.
    payloadLayout->SetActive(isPayload);
    defaultLayout->SetActive(!isPayload);
    if (isPayload) {
        const bool allyIsAttacker = ally == Team::Attacker;
        allyPayloadTeamName->SetText(CapitalText(allyIsAttacker ? "attackers" : "defenders"));
        enemyPayloadTeamName->SetText(CapitalText(allyIsAttacker ? "defenders" : "attackers"));
        ShowCargo(allyCargoIcons, allyPoints);
        ShowCargo(enemyCargoIcons, enemyPoints);
    } else {
        allyScore->SetText(Engine::Format("{0}", allyPoints));
        enemyScore->SetText(Engine::Format("{0}", enemyPoints));
    }
    // The badges exclude each other. If the ally is among the winners, only the ally's badge
    // shows, and if there are no winners, neither does.
    const bool isAllyWinner = std::ranges::find(winners, ally) != winners.end();
    allyWinnerBadge->SetActive(isAllyWinner);
    enemyWinnerBadge->SetActive(!isAllyWinner && !winners.empty());
}

// EndMatchScoreTableLabels

void EndMatchScoreTableLabels::Describe(Engine::Fields& fields) {
    fields("firstKillLabel", firstKillLabel)("killsLabel", killsLabel)("assistsLabel", assistsLabel);
    fields("deathsLabel", deathsLabel)("objectivesLabel", objectivesLabel);
}

// Takes the team because ShowsObjectives hides the column for defenders in payload mode, so the
// two sides of a table may have different labels.
void EndMatchScoreTableLabels::Setup(const MatchResult& matchResult, Team team) {
    objectivesLabel->SetActive(ShowsObjectives(matchResult.gameMode, team));
    assistsLabel->SetActive(ShowsColumn(matchResult.gameMode, "assists"));
}

// EndMatchScoreTableView

void EndMatchScoreTableView::Describe(Engine::Fields& fields) {
    fields("headerView", headerView)("leftLabels", leftLabels)("rightLabels", rightLabels);
    fields("winnerTeamMembers", winnerTeamMembers)("defeatedTeamMembers", defeatedTeamMembers);
    fields("winnerHeaderBg", winnerHeaderBg)("defeatedHeaderBg", defeatedHeaderBg);
}

void EndMatchScoreTableView::Setup(const ResultSources& sources, const MatchResult& matchResult,
                                   std::string_view localPlayerId) {
    const Team localTeam = matchResult.GetPlayerTeam(localPlayerId);
    size_t left = 0, right = 0;
    for (const PlayerEndMatchResult* player : matchResult.GetAllPlayerResults()) {
        // Sides are chosen by team, not by result: despite their names, winnerTeamMembers and
        // winnerHeaderBg serve the local player's team even if it lost.
        const bool own = matchResult.GetPlayerTeam(player->playerId) == localTeam;
        auto& rows = own ? winnerTeamMembers : defeatedTeamMembers;
        size_t& row = own ? left : right;
        // Skips players for whom their side has no row left. The loop must go on, since the other
        // side may still have room.
        if (row >= rows.size()) continue;
        rows[row]->Owner().SetActive(true);
        rows[row++]->FillValues(sources, matchResult, *player, localPlayerId, own ? winnerHeaderBg : defeatedHeaderBg);
    }
    // left and right now hold the number of rows filled on each side, so these loops hide just the
    // remaining ones.
    for (; left < winnerTeamMembers.size(); ++left) winnerTeamMembers[left]->Owner().SetActive(false);
    for (; right < defeatedTeamMembers.size(); ++right) defeatedTeamMembers[right]->Owner().SetActive(false);

    const Team opponents = TeamExtension::OpponentTeam(localTeam);
    auto pointsOf = [&](Team team) {
        // Teams are stored from index 0, with the team of value 1 first. A team of value 0 wraps
        // around to the largest size_t, fails the range check and gets 0 points.
        const size_t index = size_t(team) - 1;
        return index < matchResult.teams.size() ? matchResult.teams[index].finalMatchScore : 0;
    };
    headerView->Setup(matchResult.gameMode, pointsOf(localTeam), pointsOf(opponents), localTeam,
                      matchResult.GetWinnerTeams());
    leftLabels->Setup(matchResult, localTeam);
    rightLabels->Setup(matchResult, opponents);
}

// NoTeamScoreTableView

void NoTeamScoreTableView::Describe(Engine::Fields& fields) {
    fields("attributesHeader", attributesHeader)("PlayerInfoContainer", playerInfoContainer);
    fields("playerInfoTemplate", playerInfoTemplate);
}

void NoTeamScoreTableView::Setup(const ResultSources& sources, const MatchResult& matchResult,
                                 std::string_view localPlayerId) {
    // Hides the rows of an earlier Setup first, so that extra ones don't stay visible when this
    // match has fewer players.
    for (EndMatchScorePlayerInfo* row : playerInfoInstances) row->Owner().SetActive(false);
    size_t number = 0;
    for (const PlayerEndMatchResult* player : matchResult.GetRankedPlayers()) {
        // Clones the template only when the existing rows have run out. After a match with 5
        // players, one with 7 adds 2 rows, and a later one with 3 adds none.
        if (number == playerInfoInstances.size()) {
            Engine::Entity& copy = playerInfoTemplate->Owner().Clone(playerInfoContainer.Get());
            playerInfoInstances.push_back(copy.Get<EndMatchScorePlayerInfo>());
        }
        EndMatchScorePlayerInfo& row = *playerInfoInstances[number++];
        row.Owner().SetActive(true);
        // The empty sprite makes FillValues keep the background picture that the row got from the
        // template.
        row.FillValues(sources, matchResult, *player, localPlayerId, {});
    }
    // The table has a single set of labels, so the local player's team decides which ones are
    // shown.
    attributesHeader->Setup(matchResult, matchResult.GetPlayerTeam(localPlayerId));
}

}  // namespace Stratolance::Match
