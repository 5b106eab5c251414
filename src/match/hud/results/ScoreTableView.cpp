/*
 * Builds a table of one or more player lists and keeps it in step with the match through event
 * subscriptions. Setup creates the rows and indexes them by jet index. After that, score events
 * change single rows, and a change of order in the referee re-sorts the lists. The table's default
 * place is saved at the end of Setup, so that the views after a death and at the end of the match
 * can move the table and restore it. The forcedOpen flag decides whether the player's click on the
 * overlay may close it.
 */
#include "match/hud/results/ScoreTableView.h"

#include "data/progress/RankData.h"
#include "engine/base/Format.h"
#include "match/hud/results/Columns.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<ScoreTablePlayerInfoListHeader, ScoreTablePlayerList, ScoreTableView> registered;

/// Offset of the table at the end of a match.
constexpr Engine::Vector2 Displaced{0, -100};
}  // namespace

// Header and lists

void ScoreTablePlayerInfoListHeader::Describe(Engine::Fields& fields) {
    fields("positionIcon", positionIcon)("nameText", nameText)("livesIcon", livesIcon)("firstKillIcon", firstKillIcon);
    fields("killsIcon", killsIcon)("assistsIcon", assistsIcon)("deathsIcon", deathsIcon);
    fields("objectivesIcon", objectivesIcon);
}

void ScoreTablePlayerInfoListHeader::SetObjectivesPicture(const Engine::Sprite& picture) {
    // objectivesIcon is a plain entity, so its image has to be looked up in the hierarchy.
    objectivesIcon->GetInChildren<Engine::Image>(true)->SetPicture(picture);
}

void ScoreTablePlayerList::Describe(Engine::Fields& fields) {
    fields("header", header)("playerInfoTemplate", playerInfoTemplate);
}

void ScoreTablePlayerList::Setup(int playerCount, bool withHeader) {
    header->Owner().SetActive(withHeader);
    // Old rows must be gone at once: SortPlayerInfos subtracts the number of rows from the number
    // of children, and leftovers would shift its result.
    for (auto& row : playerInfos) row->Owner().DestroyNow();
    playerInfos.clear();
    for (int i = 0; i < playerCount; ++i) playerInfos.push_back(&AddRow(*playerInfoTemplate, Owner()));
}

// ScoreTableView

void ScoreTableView::Describe(Engine::Fields& fields) {
    fields("scoreTableContainer", scoreTableContainer)("overlay", overlay)("table", table)("listTemplate",
                                                                                           listTemplate);
}

void ScoreTableView::OnCreate() {
    overlay->OnClick.Add([this] { Close(); });
}

void ScoreTableView::Close() {
    // The overlay's click handler ends up here too, so a click has no effect while the table is
    // forced open.
    if (!forcedOpen) scoreTableContainer->SetActive(false);
}

void ScoreTableView::Setup(const std::string& gamemodeKey, int localId, TeamComponent& playerTeam,
                           const std::vector<ScoreComponent*>& scoreComponents, MatchReferee& referee) {
    const auto [teams, teammates] = GamemodesUtils::GetGameModeNumberOfTeamsAndTeammates(gamemodeKey);
    // Checked before anything is created, so a wrong number of players leaves the view unchanged.
    if (int(scoreComponents.size()) != teams * teammates) {
        throw std::invalid_argument(Engine::Format(
            "The number of instantiated players ({0}) does not match the game mode's number of players ({1}).",
            scoreComponents.size(), teams * teammates));
    }
    matchReferee = &referee;
    localPlayerId = localId;
    const bool inTeams = teammates > 1;
    // A team mode gets a list for each team, any other mode a single list with a row for each
    // one-player team. Two teams of 4 make two lists of 4 rows, while 8 teams of 1 make one list
    // of 8 rows.
    for (int list = 0; list < (inTeams ? teams : 1); ++list) {
        scoreTablePlayerLists.push_back(&AddRow(*listTemplate, table->Owner()));
        // Just the first list shows a header, which serves for the whole table and is configured
        // below.
        scoreTablePlayerLists.back()->Setup(inTeams ? teammates : teams, list == 0);
    }
    ScoreTablePlayerInfoListHeader& header = scoreTablePlayerLists.front()->Header();
    header.SetPositionColumnVisibility(ShowsColumn(gamemodeKey, "gameplayScoreboardPosition"));
    header.SetObjectivesColumnVisibility(ShowsColumn(gamemodeKey, "objectives"));
    // In a skirmish, this table counts parts of ships. The flag is the picture for whole ships in the result.
    if (gamemodeKey == GamemodesUtils::SkirmishKey) header.SetObjectivesPicture("icon-ship");
    header.SetAssistsColumnVisibility(ShowsColumn(gamemodeKey, "assists"));
    header.ShowFirstKill(referee.HasFirstKiller());

    // Next free row of each list.
    std::vector<size_t> nextRows(scoreTablePlayerLists.size());
    for (ScoreComponent* score : scoreComponents) {
        const Team team = score->Get<TeamComponent>()->team;
        const int id = score->Get<IdComponent>()->jetIndex;
        // Team::TeamId1 fills the first list and other teams the second. Without teams, everyone
        // goes to the first.
        const size_t list = inTeams && team != Team::TeamId1 ? 1 : 0, number = nextRows[list]++;
        auto& rows = scoreTablePlayerLists[list]->PlayerInfos();
        // The total can be right while the split isn't: with 5 against 3 players in lists of 4
        // rows, the fifth player gets number 4, which is past the last row.
        if (number >= rows.size()) throw std::invalid_argument("the teams of this match differ in size");
        scoresById[id] = rows[number].Get();
        // Without teams, the local player is the only one shown as allied.
        SetupRow(*score, *rows[number], int(number), inTeams ? team == playerTeam.team : id == localPlayerId,
                 gamemodeKey);
    }
    subscriptions += referee.ScoresOrderChanged.Subscribe([this] { SortPlayerInfos(); });
    // Rows were filled in the order of scoreComponents, so they are sorted once now instead of
    // waiting for the first change.
    SortPlayerInfos();
    defaultPlace = {table->AnchorMin(),        table->AnchorMax(), table->Pivot(),
                    table->AnchoredPosition(), table->OffsetMin(), table->OffsetMax()};
}

void ScoreTableView::SetupRow(ScoreComponent& score, ScorePlayerInfo& row, int number, bool allied,
                              const std::string& gamemodeKey) {
    // The handlers keep plain references to the row and the health component. Both must exist
    // until RemoveEvents clears the subscriptions.
    subscriptions += score.OnIncrementedKills.Subscribe([&row](int, bool, bool) { row.IncrementKills(); });
    subscriptions += score.OnIncrementedDeaths.Subscribe([&row] { row.IncrementDeaths(); });
    subscriptions += score.OnTargetAmountChange.Subscribe([&row](int targets) { row.SetTargets(targets); });
    row.SetTargets(score.Targets());
    subscriptions += score.OnIncrementedAssists.Subscribe([&row] { row.IncrementAssists(); });
    HealthComponent& health = *score.Get<HealthComponent>();
    // The lives are read when the event fires, not when subscribing, so the row gets the current
    // number.
    subscriptions += health.OnDestroyed.Subscribe([&row, &health](const DamageSource*) { row.SetLives(health.lives); });

    const int id = score.Get<IdComponent>()->jetIndex;
    const NameComponent& name = *score.Get<NameComponent>();
    // A player without a rank gets an empty sprite, since name.rank may be null.
    row.SetPlayerInfo(id == localPlayerId, name.playerName, name.clanTag, name.hasDivAduzPass, name.flag,
                      name.rank ? Engine::Sprite(name.rank->Sprite()) : Engine::Sprite());
    row.SetLives(health.lives);
    row.SetKills(score.Kills());
    row.SetDeaths(score.Deaths());
    row.SetAssists(score.Assists());
    const JetSystemsController* first = matchReferee->GetFirstKiller();
    // The pointer converts to a bool: as long as nobody has made the first kill, the rows have no
    // such column, in line with the header.
    row.SetFirstKillColumnVisibility(first);
    row.ShowFirstKill(first && first->idComponent->jetIndex == id);
    // number counts from 0. This place is provisional until Setup sorts the rows.
    row.SetPosition(number + 1);
    row.SetPositionColumnVisibility(ShowsColumn(gamemodeKey, "gameplayScoreboardPosition"));
    row.SetObjectivesColumnVisibility(ShowsColumn(gamemodeKey, "objectives"));
    row.SetAssistsColumnVisibility(ShowsColumn(gamemodeKey, "assists"));
    row.SetKillerHighlight(false);
    row.SetNameColor(allied);
    // Catches up on players who left before their row existed.
    if (quitPlayers.contains(id)) row.SetPlayerQuitStyle(true);
}

// Walks through the referee's order for the whole match and numbers each list separately. If the
// order is A, B, C and B is in the second list, A gets place 1 and C place 2 in the first list,
// and B gets place 1 in the second.
void ScoreTableView::SortPlayerInfos() {
    std::vector<int> places(scoreTablePlayerLists.size());
    for (const JetSystemsController* jet : matchReferee->GetPlayersSorted()) {
        auto row = scoresById.find(jet->idComponent->jetIndex);
        if (row == scoresById.end()) continue;
        for (size_t i = 0; i < scoreTablePlayerLists.size(); ++i) {
            const ScoreTablePlayerList& list = *scoreTablePlayerLists[i];
            // The parent entity tells which list the row belongs to.
            if (row->second->Owner().Parent() != &list.Owner()) continue;
            // Skip the header and the template
            const int before = list.Owner().ChildCount() - int(list.PlayerInfos().size());
            // With 6 children of which 4 are rows, before is 2, so the best player moves to index
            // 2 and the next to index 3. The increment below then turns the index from 0 into a
            // place from 1.
            row->second->Owner().SetSiblingIndex(before + places[i]);
            row->second->SetPosition(++places[i]);
        }
    }
}

void ScoreTableView::SetupForDeathCam(const Engine::RectTransform& rect) {
    table->SetAnchors(rect.AnchorMin(), rect.AnchorMax());
    table->SetPivot(rect.Pivot());
    table->SetSize(rect.Size());
    table->SetAnchoredPosition(rect.AnchoredPosition());
    // HideRespawn switches the overlay on again and restores the rectangle.
    overlay->Owner().SetActive(false);
}

void ScoreTableView::MarkKiller(int jetIndex) {
    // Players who caused their own death aren't marked. Every row is set, so the previous mark
    // disappears in the same pass.
    for (auto& [id, row] : scoresById) row->SetKillerHighlight(id == jetIndex && id != localPlayerId);
}

void ScoreTableView::ShowRespawn(const DamageSource* deathCause) {
    forcedOpen = true;
    scoreTableContainer->SetActive(true);
    MarkKiller(deathCause ? deathCause->jetIndex : -1);
}

void ScoreTableView::HideRespawn() {
    forcedOpen = false;
    overlay->Owner().SetActive(true);
    scoreTableContainer->SetActive(false);
    ResetRect();
    MarkKiller(-1);
}

void ScoreTableView::ResetRect() {
    // Without Setup, no default place has been saved, and applying the empty one would collapse
    // the table.
    if (!matchReferee) return;
    table->SetAnchors(defaultPlace.anchorMin, defaultPlace.anchorMax);
    table->SetPivot(defaultPlace.pivot);
    table->SetAnchoredPosition(defaultPlace.anchoredPosition);
    table->SetOffsetMin(defaultPlace.offsetMin);
    table->SetOffsetMax(defaultPlace.offsetMax);
}

void ScoreTableView::SetupForMatchEnd() {
    // The table may still be in its place for the death camera, so it is put back before being
    // shifted.
    ResetRect();
    // Stops both the row counters and the sorting, which freezes the scores.
    RemoveEvents();
    forcedOpen = true;
    scoreTableContainer->SetActive(true);
    overlay->Owner().SetActive(false);
    // Both offsets move by the same -100 in y, which shifts the table without changing its size.
    table->SetOffsetMin(defaultPlace.offsetMin + Displaced);
    table->SetOffsetMax(defaultPlace.offsetMax + Displaced);
    MarkKiller(-1);
}

void ScoreTableView::SetPlayerQuitMatch(int playerId) {
    // Remembered even if there is no row yet, because SetupRow checks this set.
    quitPlayers.insert(playerId);
    if (auto row = scoresById.find(playerId); row != scoresById.end()) row->second->SetPlayerQuitStyle(true);
}

}  // namespace Stratolance::Match
