/*
 * Takes a new player through two practice matches in the lobby, with an explanation of the
 * loadouts in between. The battle steps light the mode button until the desired mode is chosen,
 * then the start button, and complete when that match starts. The second battle waits until the
 * dialog about the loadouts has completed, and that dialog waits until the second mode is chosen.
 */
#include "screens/onboarding/steps/LobbySteps.h"

#include "data/RemoteConfigCollection.h"
#include "data/game/OnboardingConfigData.h"
#include "metagame/matchmaking/MetagameMatchParamsCache.h"

namespace Stratolance {

const RegisterSteps<FirstBattleStep, SecondBattleStep, EquipConsumablesBattleViewStep> registered;

// The side matters only for "payload": the first match is then played as Defender, the second as
// Attacker. Any other configured value gives "skirmish" for both, so the mode of the first match
// also counts as the right one for the second.
static GameMode PracticeFor(const OnboardingController& onboarding, Team payloadSide) {
    const std::string& mode = onboarding.ConfigCollection().OnboardingConfigData().FirstPracticeMatchMode();
    return mode == "payload" ? GameMode::Practice(mode, payloadSide) : GameMode::Practice("skirmish");
}

GameMode FirstPracticeMode(const OnboardingController& onboarding) {
    return PracticeFor(onboarding, Team::Defender);
}

GameMode SecondPracticeMode(const OnboardingController& onboarding) {
    return PracticeFor(onboarding, Team::Attacker);
}

// PracticeBattleStep

void PracticeBattleStep::Listen() {
    // Starting a match in another mode doesn't complete the step.
    listening += screen->OnStartMatchOffline.Subscribe([this] {
        if (IsTurn() && IsReady() && IsDesiredGameModeSelected()) Completed();
    });
    listening += OnboardingController().Caches().matchParams->AddCacheObserverCallback(
        [this](const auto&) { UpdateHighlights(); }, true);
}

void PracticeBattleStep::ExecuteStep() {
    if (HasBattled()) return Completed();
    if (IsTurn()) ShowSoon();
}

bool PracticeBattleStep::IsDesiredGameModeSelected() const {
    return OnboardingController().Caches().matchParams->GameMode() == DesiredGameMode();
}

// If the mode is wrong, its button is lit and the start button is disabled. If the mode is right
// but the step isn't ready, neither is lit and the start button stays disabled. Out of turn,
// nothing is touched, or SecondBattleStep could disable the start button while the first match is
// still due.
void PracticeBattleStep::UpdateHighlights() {
    if (!screen || !screen->View() || !IsTurn()) return;
    const bool chosen = IsDesiredGameModeSelected(), ready = chosen && IsReady();
    LobbyView& view = *screen->View();
    HighlightOf(*view.gameModeButton).SetActive(!chosen);
    view.startButton->button->SetInteractable(ready);
    HighlightOf(*view.startButton->button).SetActive(ready);
}

void FirstBattleStep::ExecuteStep() {
    if (!HasBattled()) screen->View()->ShowLoadouts(false);
    PracticeBattleStep::ExecuteStep();
}

void SecondBattleStep::Listen() {
    PracticeBattleStep::Listen();
    // Completing that step makes IsReady true without changing the mode, so the observer of the
    // match parameters alone wouldn't enable the start button.
    ListenFor("EquipConsumablesBattleViewStep");
}

// EquipConsumablesBattleViewStep

void EquipConsumablesBattleViewStep::Listen() {
    dialogPresented = false;
    // The player may come back from choosing the game mode.
    listening += screen->ViewControllerDismissed.Subscribe([this](ViewController&) {
        if (CanExecute()) ShowSoon();
    });
}

bool EquipConsumablesBattleViewStep::CanExecute() const {
    return screen && HasCompleted("FirstBattleStep") &&
           OnboardingController().Caches().matchParams->GameMode() == SecondPracticeMode(OnboardingController());
}

void EquipConsumablesBattleViewStep::ExecuteStep() {
    if (HasBattled() || HasCompleted("SecondBattleStep")) return Completed();
    if (!HasCompleted("FirstBattleStep")) return;
    // The loadouts stay hidden until Show, even if the player has yet to choose the mode.
    screen->View()->ShowLoadouts(false);
    if (CanExecute()) ShowSoon();
}

void EquipConsumablesBattleViewStep::Show() {
    // Several dismissed screens can lead here during one visit, but the dialog is shown once.
    if (std::exchange(dialogPresented, true)) return;
    // Raise the dialog's box, so that it doesn't cover the loadouts that it explains.
    constexpr float AboveLoadouts = 130;
    screen->View()->ShowLoadouts(true);
    RaiseAboveDialogs(*screen->View()->loadoutsPanel);
    DialogViewController& dialog = Speak({DialogCharacterType::AdmiralX},
                                         {"tutorialIntroduceLoadoutStepDialog1", "tutorialIntroduceLoadoutStepDialog2",
                                          "tutorialIntroduceLoadoutStepDialog3", "tutorialIntroduceLoadoutStepDialog4",
                                          "tutorialIntroduceLoadoutStepDialog5"});
    dialog.View()->Raise(AboveLoadouts);
    listening += dialog.OnNextMessage.Subscribe([this](int message) { HighlightLoadout(message); });
    dialog.WhenClosed([this] { Completed(); });
}

void EquipConsumablesBattleViewStep::HighlightLoadout(int message) {
    if (!screen || !screen->View()) return;
    LobbyView& view = *screen->View();
    // Messages count from 0, so message 2 lights the enhancements. Messages 0 and 4 match no
    // loadout and switch all three off, which is why Completed passes 0.
    int about = 1;
    for (LoadoutView* loadout :
         {view.missileLoadout.Get(), view.enhancementLoadout.Get(), view.countermeasureLoadout.Get()}) {
        HighlightOf(*loadout).SetActive(about++ == message);
    }
}

void EquipConsumablesBattleViewStep::Completed() {
    HighlightLoadout(0);
    // Undoes RaiseAboveDialogs. The step can also complete without having been shown, so the panel
    // may have no canvas.
    if (auto* canvas = screen && screen->View() ? screen->View()->loadoutsPanel->Get<Engine::Canvas>() : nullptr) {
        canvas->SetOverridesSorting(false);
        canvas->SetReceivesPointers(true);
    }
    ScreenStep::Completed();
}

}  // namespace Stratolance
