#include "screens/onboarding/steps/LobbySteps.h"

#include "data/RemoteConfigCollection.h"
#include "data/game/OnboardingConfigData.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"

namespace Stratolance {

static const RegisterSteps<FirstBattleStep> registered;

void FirstBattleStep::Listen() {
    listening += screen->OnStartMatchOffline.Subscribe([this] {
        if (IsDesiredGameModeSelected()) Completed();
    });
    listening += OnboardingController().Caches().matchParams->AddCacheObserverCallback(
        [this](const auto&) { UpdateHighlights(); }, true);
}

void FirstBattleStep::ExecuteStep() {
    if (OnboardingController().Caches().player->TotalBattles() > 0) return Completed();
    ShowSoon();
}

void FirstBattleStep::Show() {
    MetagameMatchParamsCache& wanted = *OnboardingController().Caches().matchParams;
    wanted.Update(DesiredGameMode(), OnboardingController().ConfigCollection().OnboardingConfigData().OnboardingMapKey());
    UpdateHighlights();
}

GameMode FirstBattleStep::DesiredGameMode() const {
    const std::string& mode = OnboardingController().ConfigCollection().OnboardingConfigData().FirstPracticeMatchMode();
    return mode == "payload" ? GameMode::Practice(mode, Team::Defender) : GameMode::Practice("skirmish");
}

bool FirstBattleStep::IsDesiredGameModeSelected() const {
    return OnboardingController().Caches().matchParams->GameMode() == DesiredGameMode();
}

void FirstBattleStep::UpdateHighlights() {
    if (!screen || !screen->View()) return;
    const bool ready = IsDesiredGameModeSelected();
    LobbyView& view = *screen->View();
    HighlightOf(*view.gameModeButton).SetActive(!ready);
    HighlightOf(*view.startButton).SetActive(ready);
}

}  // namespace Stratolance
