/*
 * Plays the films before and after a match and decides who appears in them. PlayIntro runs while
 * the match is already going on: it hides the jets and ships, waits for the film, then shows them
 * again and hands over the controls. PlayVictory hides them too, but doesn't bring them back. Both
 * get their film from MakeCutscene, which destroys the previous cutscene first, so a victory film
 * also removes an intro that is still playing.
 */
#include <algorithm>

#include "data/RemoteConfigCollection.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesUtils.h"
#include "engine/world/EntityLoader.h"
#include "match/control/client/MatchControllerClient.h"
#include "match/control/rules/MatchResultBuilder.h"

// The cutscenes before and after a match. The rest of the class is in MatchControllerClient.cpp.
namespace Stratolance::Match {

// Returns null if no film is configured; the callers then go on without one. The previous cutscene
// is destroyed in that case, too.
ICutscene* MatchControllerClient::MakeCutscene(const std::string& film, Engine::Vector3 place) {
    if (cutscene) cutscene->Destroy();
    if (film.empty()) return nullptr;
    cutscene = &Engine::MakeFromTemplate(film, &Owner());
    // Face the centre of the map.
    const Engine::Vector3 way{-place.x, 0, -place.z};
    // With y at 0 the film stays level: from (300, 50, -400) it looks along (-300, 0, 400). A
    // place straight above the centre gives no direction to look in, so it keeps the default
    // rotation.
    cutscene->SetPlace(place, way == Engine::Vector3() ? Engine::Quaternion() : Engine::Quaternion::LookRotation(way));
    return cutscene->Get<ICutscene>();
}

void MatchControllerClient::SetVisualsActive(bool active) {
    for (JetSystemsController* jet : activeJets) {
        // Jets that were shot down stay hidden even when the others are shown again.
        if (jet->AircraftModel()) jet->AircraftModel()->SetActive(active && jet->healthComponent->IsAlive());
    }
    shipsController->SetVisualsActive(active);
}

Engine::Task<> MatchControllerClient::PlayIntro() {
    const Team team = PlayerJet().teamComponent->team;
    const CutscenesData* places =
        match->configs->EnvironmentData().GetCutscenesDataByKey(match->matchData.matchInfo.environment_key());
    ICutscene* film = MakeCutscene(team == Team::TeamId1 ? team1IntroCutscene : team2IntroCutscene,
                                   places ? places->GetIntroPosition(GameModeKey(), team) : Engine::Vector3());
    if (!film) {
        GiveControls();
        co_return;
    }
    ICutscene::Cast cast{.gamemodeKey = GameModeKey(), .matchType = match->matchData.matchType, .team = team};
    size_t next = 0;
    cast.jets[next++] = &PlayerJet();
    for (const JetSystemsController* jet : activeJets) {
        // The player's jet already has place 0. Of a team of five, two more jets fit in and the
        // rest are left out; a lone player leaves places 1 and 2 null.
        if (jet == &PlayerJet() || jet->teamComponent->team != team || next == cast.jets.size()) continue;
        cast.jets[next++] = jet;
    }
    film->SetupCinematic(cast);
    SetVisualsActive(false);
    services->views.hud->HideBlackOverlay(0.5f);
    co_await film->Perform();
    // If the match ended during the film, going on would show the HUD and the jets that
    // PlayVictory has hidden.
    if (status != MatchStatus::Ongoing) co_return;
    film->FinishCinematic();
    cutscene->Destroy();
    SetVisualsActive(true);
    GiveControls();
}

void MatchControllerClient::GiveControls() {
    constexpr float FadeTime = 1.5f;
    services->views.hud->SetHudAndSubviewsActive(true);
    services->views.hud->HideBlackOverlay(FadeTime);
    if (camera) camera->InitializePostProcess();
    OnMatchStartCutsceneEnded();
}

ICutscene::Cast MatchControllerClient::CastOfVictory(const MatchResult& result) const {
    const std::vector<Team> winners = result.GetWinnerTeams();
    const Team winner = winners.empty() ? Team::TeamId1 : winners[0];
    ICutscene::Cast cast{.gamemodeKey = GameModeKey(),
                         .matchType = match->matchData.matchType,
                         .team = winner,
                         .isStartCutscene = false};
    std::vector<const JetSystemsController*> heroes, opponents;
    if (GamemodesUtils::IsGameModeTeamBased(GameModeKey())) {
        for (const JetSystemsController* jet : activeJets) {
            (jet->teamComponent->team == winner ? heroes : opponents).push_back(jet);
        }
        // The best player comes first.
        auto scoreOf = [&](const JetSystemsController* jet) {
            auto player = result.GetPlayerResultById(
                MatchResultBuilder::GetPlayerIdByJetIndex(match->matchData.matchInfo, jet->idComponent->jetIndex));
            return player ? player->score : 0;
        };
        // A jet whose player has no result counts as 0. The stable sort keeps equal scores in the
        // order of activeJets: 200, 500, 200 becomes 500, then the first 200, then the second.
        std::ranges::stable_sort(heroes, std::greater(), scoreOf);
    } else {
        for (Team team : result.GetTeamResultSorted()) {
            // One jet stands for each team, the first one found. With five teams, the first three
            // in the ranking supply the heroes and the other two the opponents. A team without an
            // active jet is skipped.
            auto jet = std::ranges::find(activeJets, team, [](auto one) { return one->teamComponent->team; });
            if (jet != activeJets.end()) (heroes.size() < 3 ? heroes : opponents).push_back(*jet);
        }
    }
    for (size_t i = 0; i < cast.jets.size(); ++i) {
        if (i < heroes.size()) cast.jets[i] = heroes[i];
        if (i < opponents.size()) cast.opponents[i] = opponents[i];
        auto& ships = shipsController->SkirmishShips();
        if (i < ships.size()) cast.ships[i] = ships[i].Get();
    }
    return cast;
}

Engine::Task<> MatchControllerClient::PlayVictory(const MatchResult& result) {
    const ICutscene::Cast cast = CastOfVictory(result);
    const bool byTeam1 = std::ranges::count(result.GetWinnerTeams(), Team::TeamId1) > 0;
    const CutscenesData* places =
        match->configs->EnvironmentData().GetCutscenesDataByKey(match->matchData.matchInfo.environment_key());
    ICutscene* film = MakeCutscene(byTeam1 ? team1VictoryCutscene : team2VictoryCutscene,
                                   places ? places->GetVictoryPosition(GameModeKey(), cast.team) : Engine::Vector3());
    if (!film) {
        // A completed task lets the caller wait in the same way with and without a film.
        Engine::TaskSource<> over;
        over.Complete();
        return over.GetTask();
    }
    subscriptions += film->OnSignal.Subscribe([this](const std::string& signal) {
        if (signal == "ShowMvp") OnMatchEndCutsceneShowsMvp();
        if (signal == "ShowOstrel") OnMatchEndCutsceneShowsOstrel();
    });
    services->views.hud->SetHudAndSubviewsActive(false);
    // cast ends with this method, while the film is still playing, so the film must copy what it
    // needs later.
    film->SetupCinematic(cast);
    film->SetupAudioEvent(result.IsPlayerWinner(match->playerId));
    SetVisualsActive(false);
    for (auto& jet : jets) DisableJet(*jet);
    if (camera) camera->HaltPostProcess();
    return film->Perform();
}

}  // namespace Stratolance::Match
