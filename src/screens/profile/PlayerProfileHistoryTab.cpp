/*
 * Builds the rows of the match history and controls the view of a single match's results.
 * PlayerProfileHistoryTab::Setup replaces its rows with one for each match whose aircraft is in
 * the configs, and a click on a row raises OnEntryClicked with the match's id. MatchDetailsView
 * sorts the players of a result, hands it to the results view and then flips between the score
 * table and the performance breakdown, by button or controller.
 */
#include "screens/profile/PlayerProfileHistoryTab.h"

#include <algorithm>

#include "core/input/ControllerInputManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "data/match/GamemodesUtils.h"
#include "data/time/Duration.h"
#include "libs/localization/CapitalText.h"
#include "protocol/account_match/match_history.pb.h"

namespace Stratolance {

using Dravo::LocalizationManager;

const Engine::RegisterComponents<MatchHistoryEntry, PlayerProfileHistoryTab, MatchDetailsView> registered;

/// Returns the background picture for a map. Maps without a picture of their own get that of the archipelago.
static std::string HistoryBackground(const std::string& map) {
    // A map with a picture of its own must be named in this test. "desert" gives
    // "background-desert", while a name not listed gives "background-archipelago".
    return "background-" + (map == "desert" || map == "volcano" ? map : std::string("archipelago"));
}

// The team number counts only in payload mode, where 0 attacks and any other number defends. Other
// modes get "alpha" whatever the number.
static std::string_view HistoryTeamKey(const protos::MatchHistoryEntry& entry) {
    if (entry.game_mode() != GamemodesUtils::PayloadKey) return "alpha";
    return entry.team() == 0 ? "attackers" : "defenders";
}

void MatchHistoryEntry::Describe(Engine::Fields& fields) {
    fields("scoreBreakdownButton", scoreBreakdownButton)("background", background);
    fields("outcomeBackground", outcomeBackground)("aircraftThumbnail", aircraftThumbnail);
    fields("aircraftNameText", aircraftNameText)("tierText", tierText)("victoryText", victoryText);
    fields("defeatText", defeatText)("teamText", teamText)("gameModeText", gameModeText)("dateText", dateText);
    fields("timeText", timeText)("scoreText", scoreText)("mvpTag", mvpTag)("tmvpTag", tmvpTag);
    fields("WinColorBackground", WinColorBackground)("LoseColorBackground", LoseColorBackground);
}

void MatchHistoryEntry::Setup(const protos::MatchHistoryEntry& entry, const Aircraft& aircraft) {
    const std::string name = aircraft.GetNameLocalized();
    aircraftThumbnail->SetPicture(PaintedThumbnail(aircraft.prefabIdentifier));
    // Keeps only the first word of the name, so "Storm Petrel" becomes "Storm". If there is no
    // space, find returns npos and substr keeps the whole name.
    aircraftNameText->SetText(name.substr(0, name.find(' ')));
    tierText->SetText(LocalizationManager::GetLocalizedString("tierX", aircraft.tier));
    victoryText->Owner().SetActive(entry.won());
    defeatText->Owner().SetActive(!entry.won());
    teamText->SetText(GamemodesUtils::IsGameModeTeamBased(entry.game_mode())
                          ? LocalizationManager::GetLocalizedString(HistoryTeamKey(entry))
                          : "");
    const std::string_view mode = GamemodesUtils::GetNameKey(entry.game_mode());
    // A mode without a name key leaves the text blank instead of looking up an empty key.
    gameModeText->SetText(mode.empty() ? "" : LocalizationManager::GetLocalizedString(mode));
    dateText->SetText(FormatUtils::FormatDate(FormatUtils::UnixToDateTime(entry.ended_at(), true)));
    timeText->SetText(FormatUtils::TimeSpanShort(Engine::TimeSpan::FromSeconds(entry.duration())));
    scoreText->SetText(TextUtils::GetIconMesh(TextUtils::IconScore) + " " +
                       FormatUtils::FormatInteger(entry.player_result().score()));
    mvpTag->SetActive(entry.is_mvp());
    // Shown only if mvpTag isn't, so a row has at most one of the two tags, and never this one in
    // modes without teams.
    tmvpTag->SetActive(!entry.is_mvp() && entry.is_tmvp() && GamemodesUtils::IsGameModeTeamBased(entry.game_mode()));
    background->SetPicture(Engine::Sprite(HistoryBackground(entry.map())));
    outcomeBackground->SetColor(entry.won() ? WinColorBackground : LoseColorBackground);
}

void PlayerProfileHistoryTab::Describe(Engine::Fields& fields) {
    fields("historyScroll", historyScroll)("historyEntryTemplate", historyEntryTemplate);
    fields("noMatchesLabel", noMatchesLabel);
}

void PlayerProfileHistoryTab::Setup(const ScreenServices& services, const protos::MatchHistory& history) {
    // The handlers go first, before the rows whose buttons they listen to are destroyed.
    clicks.Clear();
    for (auto& row : rows) {
        if (row) row->DestroyNow();
    }
    rows.clear();
    for (auto& entry : history.entries()) {
        const Aircraft* aircraft =
            services.configs.Aircrafts().GetAircraftById(entry.player_result().load_out().aircraft());
        // Skipped matches leave no gap, but there can be fewer rows than entries. The rest are
        // added in the order of history, which isn't sorted here.
        if (!aircraft) continue;
        auto& row = AddRow(*historyEntryTemplate, historyScroll->Content()->Owner());
        row.Setup(entry, *aircraft);
        // The id is copied into the handler, because history need not live longer than this call.
        clicks += row.scoreBreakdownButton->OnClick.Subscribe([this, id = entry.match_id()] { OnEntryClicked(id); });
        rows.emplace_back(&row.Owner());
    }
    // Tests the rows rather than history, so the label also appears if all matches were skipped.
    noMatchesLabel->SetActive(rows.empty());
}

void MatchDetailsView::SetupViews(const ScreenServices& services, Match::MatchResult result,
                                  const std::string& playerId) {
    // Positions and medals depend on the order of the players within their team.
    for (auto& team : result.teams) {
        // Highest score first. The stable sort keeps tied players in their given order: scores of
        // 300, 500 and 300 become 500, then the first 300, then the second.
        std::ranges::stable_sort(team.players, std::greater(), &Match::PlayerEndMatchResult::score);
    }
    matchResultsView->Setup({services.collections, services.configs}, result, playerId);
    // Resets the face, so that a new match opens on the score table even if the last one was left
    // on the breakdown.
    ShowScoreTable();
}

void MatchDetailsView::OnEnable() {
    inputs += matchResultsView->OnLeftClick.Subscribe([this] { SwitchFace(); });
    auto& actions = ControllerInputManager::Instance()->PlayerInputActions().Metagame;
    inputs +=
        actions.TakeUIAction_Alternative.OnPerformed.Subscribe([this](const Engine::InputAction&) { SwitchFace(); });
}

void MatchDetailsView::SwitchFace() {
    matchResultsView->IsShowingScoreTable() ? ShowPerformance() : ShowScoreTable();
}

void MatchDetailsView::ShowScoreTable() {
    matchResultsView->ToggleToScoreTableView();
    // The button names the face that it leads to, not the one on screen. ShowPerformance does the
    // reverse, so each toggle must be paired with its label.
    matchResultsView->ShowLeftButton(CapitalText("performanceDetails"));
}

void MatchDetailsView::ShowPerformance() {
    matchResultsView->ToggleToQuantityScoreBreakDown();
    matchResultsView->ShowLeftButton(CapitalText("scoreboard"));
}

}  // namespace Stratolance
