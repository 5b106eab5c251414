/*
 * Presents the outcome of a match: a headline, team colours and a row of player tags that appear
 * one after the other. CinematicPlayerTagsView::Setup fills the tags, hides them and passes
 * victory or defeat on to the motion view and the header. ShowPlayerTags has to come after it,
 * because Setup stores how many tags the routine may reveal. HidePlayerTags cancels a reveal at
 * any point.
 */
#include "match/hud/results/CinematicPlayerTags.h"

#include <algorithm>

#include "data/match/GamemodesUtils.h"
#include "libs/localization/CapitalText.h"

namespace Stratolance::Match {

using Engine::Color;

const Engine::RegisterComponents<CinematicPlayerTag, BackgroundColoring, ResultsHeaderView, CinematicPlayerTagsView,
                                 OstrelView>
    registered;

void CinematicPlayerTag::SetInfo(const CinematicPlayerTagInfo& info) {
    playerNameView->Setup(info.playerName, info.hasDivAduzPass, info.clanTag, info.flag, info.rankIcon);
}

// BackgroundColoring

void BackgroundColoring::Describe(Engine::Fields& fields) {
    fields("backgroundGradient", backgroundGradient)("victoryBackgroundShine", victoryBackgroundShine);
    fields("leftBars", leftBars)("rightBars", rightBars)("topLines_Left", topLinesLeft);
    fields("topLines_Right", topLinesRight)("baseTitle", baseTitle)("backgroundTimeline", backgroundTimeline);
    fields("victoryLightColor", victoryLightColor)("victoryDarkColor", victoryDarkColor);
    fields("defeatLightColor", defeatLightColor)("defeatDarkColor", defeatDarkColor);
}

void BackgroundColoring::SetColors(Color light, Color dark, bool victory) {
    // Each image keeps its own opacity and takes only the hue, so translucent bars and lines stay
    // translucent.
    auto paint = [](Engine::Image& image, Color color) { image.SetColor(color.WithAlpha(image.Alpha())); };
    victoryBackgroundShine->Owner().SetActive(victory);
    backgroundGradient->Owner().SetActive(true);
    paint(*backgroundGradient, dark);
    // The list holds pointers to the references, hence the double dereference.
    for (auto image : {&baseTitle, &topLinesLeft, &topLinesRight}) paint(**image, light);
    for (auto bars : {&leftBars, &rightBars}) {
        for (auto& bar : *bars) paint(*bar, light);
    }
    backgroundTimeline->Play();
}

// ResultsHeaderView

void ResultsHeaderView::Describe(Engine::Fields& fields) {
    fields("glowBg", glowBg)("headerBg", headerBg)("resultText", resultText)("playerTeamText", playerTeamText);
    fields("winnerColor", winnerColor)("loserColor", loserColor);
}

void ResultsHeaderView::Setup(const std::string& playerTeam, bool hasWon) {
    const Color color = hasWon ? winnerColor : loserColor;
    // The header takes the opacity of the configured colour, while the glow keeps its own.
    headerBg->SetColor(color);
    glowBg->SetColor(color.WithAlpha(glowBg->Alpha()));
    resultText->SetText(CapitalText(hasWon ? "victory" : "defeat"));
    playerTeamText->SetText(playerTeam);
    // An empty team name hides the label.
    playerTeamText->Owner().SetActive(!playerTeam.empty());
}

// CinematicPlayerTagsView

void CinematicPlayerTagsView::Describe(Engine::Fields& fields) {
    fields("playerTags", playerTags);
}

void OstrelView::Describe(Engine::Fields& fields) {
    fields("ostrelMotionView", ostrelMotionView)("resultsHeaderView", resultsHeaderView);
    CinematicPlayerTagsView::Describe(fields);
    fields("overlay", overlay)("stageTitle", stageTitle);
}

void CinematicPlayerTagsView::Setup(std::string_view gamemodeKey, const std::vector<CinematicPlayerTagInfo>& players,
                                    const std::vector<Team>& winnerTeam, Team localPlayerTeam) {
    // The shorter list decides: with five players and three tags, the last two players get none.
    // Surplus tags keep their old text but are hidden below.
    for (size_t i = 0; i < std::min(players.size(), playerTags.size()); ++i) {
        if (playerTags[i]) playerTags[i]->SetInfo(players[i]);
    }
    // Also stops a reveal left from an earlier call, so each setup starts with no tag visible.
    HidePlayerTags();
    // Can exceed the number of tags, so ShowInTurn limits it again.
    shown = players.size();
    // Several teams can win. If the list is empty, the result counts as a defeat.
    const bool won = std::find(winnerTeam.begin(), winnerTeam.end(), localPlayerTeam) != winnerTeam.end();
    // The motion view and the header are both optional.
    if (ostrelMotionView) {
        ostrelMotionView->Owner().SetActive(true);
        if (won) {
            ostrelMotionView->SetVictoryColors();
        } else {
            ostrelMotionView->SetDefeatColors();
        }
    }
    if (resultsHeaderView) {
        resultsHeaderView->Setup(
            CapitalText(GamemodesUtils::GetTeamNameKey(gamemodeKey, localPlayerTeam, localPlayerTeam)), won);
    }
}

void CinematicPlayerTagsView::ShowPlayerTags(float delay, float interval) {
    StartRoutine(ShowInTurn(delay, interval));
}

Engine::Routine CinematicPlayerTagsView::ShowInTurn(float delay, float interval) {
    co_await Engine::Seconds(delay);
    for (size_t i = 0; i < std::min(shown, playerTags.size()); ++i) {
        // An empty slot is passed over without waiting, so it leaves no gap in the rhythm. With a
        // delay of 1 and an interval of 0.5, the tags appear after about 1, 1.5 and 2 seconds.
        if (!playerTags[i]) continue;
        playerTags[i]->Owner().SetActive(true);
        co_await Engine::Seconds(interval);
    }
}

void CinematicPlayerTagsView::HidePlayerTags() {
    // Has to happen as well as the hiding, or a pending reveal would switch tags on again
    // afterwards. It ends every routine of this component.
    StopAllRoutines();
    for (auto& tag : playerTags) {
        if (tag) tag->Owner().SetActive(false);
    }
}

void CinematicPlayerTagsView::SetOverlayVisible() {
    // The overlay takes the place of the stage title. Either may be absent.
    if (overlay) overlay->SetActive(true);
    if (stageTitle) stageTitle->SetActive(false);
}

}  // namespace Stratolance::Match
