/*
 * Leads the player through the pages after a match: the best player, the top three, the result
 * tables and, after an online match, the rewards. SetupResultsViews fills the player and result
 * views while they are hidden, then ShowMvpView and ShowOstrelView put the first two pages on
 * screen. Once a routine has revealed the right button, input drives the rest through Continue and
 * SwitchFace. No field stores the current page: Continue derives it from whether ostrelView is
 * active and whether matchResultsView has shown a result.
 */
#include "match/hud/results/MatchEndView.h"

#include "core/audio/AudioManager.h"
#include "core/audio/FeedbackManager.h"
#include "core/input/ControllerInputManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/match/GamemodesUtils.h"
#include "data/progress/RankData.h"
#include "engine/ui/Pointer.h"
#include "libs/localization/CapitalText.h"

namespace Stratolance::Match {
namespace {
const Engine::RegisterComponents<MatchEndView> registered;

namespace Sfx {
constexpr uint32_t EndgameMVP = AudioEvents::SfxEndgameMVP, EndgameSecondPlace = AudioEvents::SfxEndgameSecondPlace,
                   EndgameThirdPlace = AudioEvents::SfxEndgameThirdPlace,
                   EndgameContinueButton = AudioEvents::SfxEndgameContinueButton,
                   MatchScoreBoard = AudioEvents::SfxMatchScoreBoard, GeneralButton = AudioEvents::SfxGeneralButton;
}

/// Returns the top three of the winning team, or of all players in modes without teams.
std::vector<CinematicPlayerTagInfo> BestPlayers(const ResultSources& sources, const std::vector<Team>& winnerTeam,
                                                const MatchResult& matchResult) {
    constexpr size_t Places = 3;
    std::vector<const PlayerEndMatchResult*> best;
    for (const PlayerEndMatchResult* player : matchResult.GetRankedPlayers()) {
        const Team team = matchResult.GetPlayerTeam(player->playerId);
        // If winnerTeam is empty in a team mode, nobody counts and the list stays empty. Without
        // teams, the winners are ignored and every player counts.
        const bool counts = !GamemodesUtils::IsGameModeTeamBased(matchResult.gameMode) ||
                            std::find(winnerTeam.begin(), winnerTeam.end(), team) != winnerTeam.end();
        // GetRankedPlayers can return the same player more than once in team modes.
        if (counts && std::find(best.begin(), best.end(), player) == best.end()) best.push_back(player);
    }
    // In modes without teams, they are already sorted.
    if (GamemodesUtils::IsGameModeTeamBased(matchResult.gameMode)) {
        // Equal scores keep the order of GetRankedPlayers. The whole list is sorted before it is
        // cut to three, as a later entry can have a higher score.
        std::stable_sort(best.begin(), best.end(), [](auto a, auto b) { return a->score > b->score; });
    }
    std::vector<CinematicPlayerTagInfo> infos;
    for (size_t i = 0; i < std::min(best.size(), Places); ++i) {
        const PlayerDisplayInfo& shown = best[i]->displayInfo;
        const Rank* rank = sources.configs.Ranks().GetByXp(shown.xp);
        infos.push_back({sources.collections.flags.GetByCountryCode(shown.flagId).Sprite(),
                         rank ? Engine::Sprite(rank->Sprite()) : Engine::Sprite(), shown.name,
                         shown.GetFormattedClanBadge(), shown.hasDivAduzPass});
    }
    return infos;
}

/// Sorts each team by score. Places and medals follow this order, but a match that ran locally lists players by jet
/// index.
MatchResult BestFirst(MatchResult result) {
    // The parameter is a copy, so the caller's result keeps its order. Players with equal scores
    // also stay in the order they had.
    for (TeamResult& team : result.teams) {
        std::ranges::stable_sort(team.players, std::greater(), &PlayerEndMatchResult::score);
    }
    return result;
}
}  // namespace

void MatchEndView::Describe(Engine::Fields& fields) {
    fields("mvpView", mvpView)("ostrelView", ostrelView)("matchResultsView", matchResultsView);
    fields("rewardsContainer", rewardsContainer);
}

void MatchEndView::OnEnable() {
    RegularView::OnEnable();
    // Kept in inputs so that OnDisable can drop them. Otherwise, each time the view is enabled
    // again, one press would run its handler once more.
    inputs += matchResultsView->OnRightClick.Subscribe([this] { Continue(); });
    inputs += matchResultsView->OnLeftClick.Subscribe([this] { SwitchFace(); });
    auto& actions = ControllerInputManager::Instance()->PlayerInputActions().GameplayUI;
    inputs += actions.TakeUIAction.OnPerformed.Subscribe([this](const Engine::InputAction&) {
        // The action calls Continue without going through the button, so it has to check here that
        // the button is visible, that nothing covers the view, and that the page has settled since
        // the last Continue.
        const bool isNewPage = Engine::InterfaceInput::Of(GetWorld()).IsSettling(matchResultsView->Owner());
        if (matchResultsView->IsShowingRightButton() && !isNewPage && !IsCovered()) Continue();
    });
    // There is no settling check here, since SwitchFace cycles through the faces of one page and
    // cannot skip a page.
    inputs += actions.TakeUIAction_Alternative.OnPerformed.Subscribe([this](const Engine::InputAction&) {
        if (matchResultsView->IsShowingLeftButton() && !IsCovered()) SwitchFace();
    });
}

void MatchEndView::OnDisable() {
    inputs.Clear();
    StopAllRoutines();
    RegularView::OnDisable();
}

void MatchEndView::SetupResultsViews(const ResultSources& sources, bool isOnline, std::string_view playerId,
                                     const std::vector<Team>& winnerTeam, const MatchResult& matchResult) {
    isOnlineMatch = isOnline;
    rewardsContainer->Owner().SetActive(false);
    mvpView->Owner().SetActive(false);
    ostrelView->Owner().SetActive(false);
    matchResultsView->Setup(sources, BestFirst(matchResult), playerId);
    const Team localTeam = matchResult.GetPlayerTeam(playerId);
    std::vector<CinematicPlayerTagInfo> best = BestPlayers(sources, winnerTeam, matchResult);
    ostrelView->Setup(matchResult.gameMode, best, winnerTeam, localTeam);
    // Both views share one list, so the order matters: ostrelView gets up to three players before
    // the list is cut to the first one for mvpView. An empty list stays empty.
    best.resize(std::min<size_t>(best.size(), 1));
    mvpView->Setup(matchResult.gameMode, best, winnerTeam, localTeam);
}

void MatchEndView::ShowMvpView() {
    AudioManager::SendAudioEvent(Sfx::EndgameMVP);
    mvpView->Owner().SetActive(true);
    mvpView->ShowPlayerTags(0, TagInterval);
}

void MatchEndView::ShowOstrelView() {
    mvpView->Owner().SetActive(false);
    ostrelView->Owner().SetActive(true);
    ostrelView->ShowPlayerTags(0, TagInterval);
    StartRoutine(ShowTopThree());
}

Engine::Routine MatchEndView::ShowTopThree() {
    constexpr float BetweenPlaces = 0.4f, UntilContinue = 2;
    co_await Engine::Seconds(BetweenPlaces);
    AudioManager::SendAudioEvent(Sfx::EndgameSecondPlace);
    co_await Engine::Seconds(BetweenPlaces);
    AudioManager::SendAudioEvent(Sfx::EndgameThirdPlace);
    // Waits the remaining 1.2 seconds, so the button appears 2 seconds after the routine starts,
    // with the sounds at 0.4 and 0.8.
    co_await Engine::Seconds(UntilContinue - 2 * BetweenPlaces);
    matchResultsView->SetRightButtonActive(true);
}

void MatchEndView::Continue() {
    // The same button continues from each page, so a double click would skip one.
    Engine::InterfaceInput::Of(GetWorld()).LetSettle(matchResultsView->Owner());
    FeedbackManager::PlayConfirmButton();
    AudioManager::SendAudioEvent(Sfx::EndgameContinueButton);
    // An online match takes three presses: score table, rewards, then OnContinueClick, because
    // ostrelView is inactive by then. A local match takes two, since the second press finds
    // isOnlineMatch false.
    const bool onStage = ostrelView->Owner().ActiveSelf();
    if (onStage && !matchResultsView->IsShowingMatchResults()) {
        mvpView->HidePlayerTags();
        ostrelView->HidePlayerTags();
        ostrelView->SetOverlayVisible();
        matchResultsView->ToggleToScoreTableView();
        matchResultsView->ShowLeftButton(CapitalText("performanceDetails"));
        AudioManager::SendAudioEvent(Sfx::MatchScoreBoard);
    } else if (onStage && isOnlineMatch) {
        mvpView->Owner().SetActive(false);
        ostrelView->Owner().SetActive(false);
        matchResultsView->HideMatchResults();
        matchResultsView->SetLeftButtonActive(false);
        rewardsContainer->Owner().SetActive(true);
        // The panel reports false when a rank-up animation starts and true when it ends, so the
        // button is hidden in between. Without a rank-up it reports nothing, and the button stays
        // visible.
        rewardsContainer->Play([this](bool ready) { matchResultsView->SetRightButtonActive(ready); });
    } else {
        OnContinueClick();
    }
}

void MatchEndView::SwitchFace() {
    AudioManager::SendAudioEvent(Sfx::GeneralButton);
    // The faces cycle from score table to counts to points and back. Each caption names the face
    // that the next press opens, not the one on screen.
    if (matchResultsView->IsShowingScoreTable()) {
        matchResultsView->ToggleToQuantityScoreBreakDown();
        matchResultsView->ShowLeftButton(CapitalText("scoreDetails"));
    } else if (matchResultsView->IsShowingQuantityScoreBreakDown()) {
        matchResultsView->ToggleToMultipliedScoreBreakDown();
        matchResultsView->ShowLeftButton(CapitalText("scoreboard"));
    } else {
        matchResultsView->ToggleToScoreTableView();
        matchResultsView->ShowLeftButton(CapitalText("performanceDetails"));
        AudioManager::SendAudioEvent(Sfx::MatchScoreBoard);
    }
}

}  // namespace Stratolance::Match
