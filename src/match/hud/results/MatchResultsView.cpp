/*
 * Switches one area of the screen between the score table and the two forms of the score
 * breakdown. Setup fills the parts and hides them, and has to come before the Toggle functions,
 * which activate the parts of one face and record it in a field. Clicks on the two buttons are
 * passed on as events, so the owner decides what they do.
 */
#include "match/hud/results/MatchResultsView.h"

#include "core/utilities/FormatUtils.h"
#include "data/match/GamemodesUtils.h"
#include "libs/localization/CapitalText.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MatchInfoHeaderView, MatchResultsView> registered;

// MatchInfoHeaderView

void MatchInfoHeaderView::Describe(Engine::Fields& fields) {
    fields("gameModeIconObject", gameModeIconObject)("gameModeName", gameModeName)("matchDuration", matchDuration);
    fields("gameModeIcons", gameModeIcons);
}

void MatchInfoHeaderView::Setup(const std::string& gameModeKey, int matchDurationInSeconds) {
    const Engine::Sprite* icon = gameModeIcons.Find(gameModeKey);
    // A mode without an icon, or with an empty one, falls back to the deathmatch icon. If there is
    // no entry for that either, the current picture stays.
    if (!icon || !*icon) icon = gameModeIcons.Find(GamemodesUtils::DeathmatchKey);
    if (icon) gameModeIconObject->SetPicture(*icon);
    // The text key is built from the mode, so "payload" would look up "gameModePayload".
    gameModeName->SetText(CapitalText("gameMode" + FormatUtils::FirstCharToUpper(gameModeKey)));
    matchDuration->SetText(FormatUtils::MatchDurationInSecondsToMinutesAndSecondsString(matchDurationInSeconds));
}

// MatchResultsView

void MatchResultsView::Describe(Engine::Fields& fields) {
    fields("GameModeAndTimer", gameModeAndTimer)("TwoTeamScoreTableView", twoTeamScoreTableView);
    fields("NoTeamScoreTableView", noTeamScoreTableView)("ScoreBreakdownView", scoreBreakdownView);
    fields("LeftButton", leftButton)("RightButton", rightButton);
}

void MatchResultsView::OnCreate() {
    rightButton->OnClick.Add([this] { OnRightClick(); });
    leftButton->OnClick.Add([this] { OnLeftClick(); });
}

void MatchResultsView::Setup(const ResultSources& sources, const MatchResult& matchResult,
                             std::string_view localPlayerId) {
    // Stored because ToggleToScoreTableView picks the table by it. Only the table for this kind of
    // mode is filled.
    isTeamBasedGameMode = GamemodesUtils::IsGameModeTeamBased(matchResult.gameMode);
    if (isTeamBasedGameMode) {
        twoTeamScoreTableView->Setup(sources, matchResult, localPlayerId);
    } else {
        noTeamScoreTableView->Setup(sources, matchResult, localPlayerId);
    }
    scoreBreakdownView->Setup(sources, matchResult, matchResult.GetPlayerTeam(localPlayerId));
    gameModeAndTimer->Setup(matchResult.gameMode, matchResult.duration);
    HideMatchResults();
    SetRightButtonActive(false);
    SetLeftButtonActive(false);
}

void MatchResultsView::ToggleToScoreTableView() {
    face = Face::ScoreTable;
    twoTeamScoreTableView->Owner().SetActive(isTeamBasedGameMode);
    noTeamScoreTableView->Owner().SetActive(!isTeamBasedGameMode);
    gameModeAndTimer->Owner().SetActive(true);
    scoreBreakdownView->Owner().SetActive(false);
}

void MatchResultsView::ShowBreakdown(Face value) {
    // The header with mode and duration is not touched, so it stays as ToggleToScoreTableView left
    // it.
    face = value;
    twoTeamScoreTableView->Owner().SetActive(false);
    noTeamScoreTableView->Owner().SetActive(false);
    scoreBreakdownView->Owner().SetActive(true);
}

void MatchResultsView::ToggleToQuantityScoreBreakDown() {
    scoreBreakdownView->ShowQuantityScore();
    ShowBreakdown(Face::Counts);
}

void MatchResultsView::ToggleToMultipliedScoreBreakDown() {
    scoreBreakdownView->ShowMultipliedScore();
    ShowBreakdown(Face::Points);
}

void MatchResultsView::HideMatchResults() {
    // The refs have different types, so the list has to name their common base. The face keeps its
    // value, which is why IsShowingMatchResults stays true after this.
    for (Engine::Component* part :
         std::initializer_list<Engine::Component*>{scoreBreakdownView.Get(), gameModeAndTimer.Get(),
                                                   twoTeamScoreTableView.Get(), noTeamScoreTableView.Get()}) {
        part->Owner().SetActive(false);
    }
}

void MatchResultsView::ShowLeftButton(const std::string& label) {
    leftButton->SetCaption(label);
    SetLeftButtonActive(true);
}

}  // namespace Stratolance::Match
