#include "screens/onboarding/steps/LobbySteps.h"

#include "data/RemoteConfigCollection.h"
#include "data/game/OnboardingConfigData.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"

namespace Stratolance {

static const RegisterSteps<FirstBattleStep, SecondBattleStep> registered;

void PracticeBattleStep::Listen() {
    listening += screen->OnStartMatchOffline.Subscribe([this] {
        if (IsTurn() && IsDesiredGameModeSelected()) Completed();
    });
    listening += OnboardingController().Caches().matchParams->AddCacheObserverCallback(
        [this](const auto&) { UpdateHighlights(); }, true);
}

void PracticeBattleStep::ExecuteStep() {
    if (HasBattled()) return Completed();
    if (IsTurn()) ShowSoon();
}

void PracticeBattleStep::Show() {
    MetagameMatchParamsCache& wanted = *OnboardingController().Caches().matchParams;
    wanted.Update(DesiredGameMode(), OnboardingController().ConfigCollection().OnboardingConfigData().OnboardingMapKey());
    UpdateHighlights();
}

GameMode PracticeBattleStep::DesiredGameMode() const {
    const std::string& mode = OnboardingController().ConfigCollection().OnboardingConfigData().FirstPracticeMatchMode();
    return mode == "payload" ? GameMode::Practice(mode, payloadSide) : GameMode::Practice("skirmish");
}

bool PracticeBattleStep::IsDesiredGameModeSelected() const {
    return OnboardingController().Caches().matchParams->GameMode() == DesiredGameMode();
}

void PracticeBattleStep::UpdateHighlights() {
    if (!screen || !screen->View() || !IsTurn()) return;
    const bool ready = IsDesiredGameModeSelected();
    LobbyView& view = *screen->View();
    HighlightOf(*view.gameModeButton).SetActive(!ready);
    HighlightOf(*view.startButton->button).SetActive(ready);
}

}  // namespace Stratolance
