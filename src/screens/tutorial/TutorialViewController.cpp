#include "screens/tutorial/TutorialViewController.h"

#include "core/IAppDelegate.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "data/RemoteConfigCollection.h"
#include "data/Services.h"
#include "data/match/CountermeasureData.h"
#include "data/match/MissileData.h"
#include "match/hud/inset/PictureInPictureView.h"
#include "match/tutorial/views/ControlSelectionViews.h"
#include "match/tutorial/views/TutorialEndView.h"
#include "match/tutorial/views/TutorialGyroView.h"
#include "match/tutorial/views/TutorialLockMissileView.h"
#include "match/tutorial/views/TutorialObjectiveView.h"
#include "screens/ViewControllerFactory.h"
#include "screens/onboarding/DialogViewController.h"
#include "screens/tutorial/TutorialLayers.h"

namespace Stratolance {

using namespace Match;

/// More than what is said in front of them.
static constexpr int AboveAllLayers = 8;

TutorialViewController::TutorialViewController(const GameplayServices& services, IAppDelegate& appDelegate)
    : GameplayViewController(services), appDelegate(appDelegate) {}

template <class Controller, class... Args>
Controller& TutorialViewController::Attach(Args&&... args) {
    auto controller = std::make_unique<Controller>(std::forward<Args>(args)...);
    Controller& attached = *controller;
    AttachViewController(std::move(controller));
    return attached;
}

void TutorialViewController::InternalSetup() {
    tutorialController = ComponentsContainer<TutorialController>::First();
    fadeScreenViewController = &Attach<FadeScreenViewController>();
    fadeScreenViewController->SetStackOrder(StackOrder() + AboveAllLayers);
    tutorialOverlayViewController = &Attach<TutorialOverlayViewController>();
    tutorialEndViewController = &Attach<TutorialEndViewController>();
    tutorialEndViewController->Setup([this] { FinishTutorial(); });
    tutorialObjectiveViewController = &Attach<TutorialObjectiveViewController>();
    tutorialGyroViewController = &Attach<TutorialGyroViewController>();
    tutorialSpeedWarningViewController = &Attach<TutorialSpeedWarningViewController>();
    controlTypeSelectionViewController = &Attach<ControlTypeSelectionViewController>();
    controlOrientationSelectionViewController = &Attach<ControlOrientationSelectionViewController>();
    controlOrientationSelectionViewController->Setup();
    tutorialLockMissileViewController = &Attach<TutorialLockMissileViewController>();
    view->SetConnectionQualityVisible(false);
    configs.Missile().ResetMissiles();
    configs.PlayerCountermeasure().ResetCountermeasures();

    const PlayerJetComponent& jet = tutorialController->PlayerJetComponent();
    pictureInPictureViewController = &Attach<PictureInPictureViewController>(
        *ComponentsContainer<PictureInPictureCameraComponent>::First(), *jet.Get<TargetComponent>(),
        *jet.Get<JetMissileSystem>(), *jet.Get<HealthComponent>(), configs, false);
    tutorialSkipButtonViewController = &Attach<TutorialSkipButtonViewController>();
    tutorialSkipButtonViewController->Setup();
    subscriptions += tutorialSkipButtonViewController->View()->OnSkipClicked.Subscribe([this] { SkipHandler(); });
    SetSkipEnabled(false);
    subscriptions += view->OnLeverValueChanged.Subscribe([this](float value) { HandleLeverValueChanged(value); });
    SetupGameModeController();
}

void TutorialViewController::SetupGameModeController() {
    subscriptions += tutorialController->OnMatchEnded.Subscribe([this] { OnMatchEnded(); });
    tutorialController->Setup(aircraftVisuals,
                              {.overlay = *tutorialOverlayViewController,
                               .objective = *tutorialObjectiveViewController,
                               .gyro = *tutorialGyroViewController,
                               .controlType = *controlTypeSelectionViewController,
                               .controlOrientation = *controlOrientationSelectionViewController,
                               .lockMissile = *tutorialLockMissileViewController,
                               .pictureInPicture = *pictureInPictureViewController,
                               .playerHud = *view},
                              *this);
}

// What the lesson asks for

void TutorialViewController::CreateDialogPopup(const std::vector<std::string>& messages, Action onDialogClosed) {
    auto dialog = factory.CreateDialogViewController(DialogCharacterType::ViperUnknown, messages);
    DialogViewController& shown = *dialog;
    subscriptions += shown.OnDialogClosed.Subscribe(std::move(onDialogClosed));
    // Above the objective.
    tutorialObjectiveViewController->PresentViewController(std::move(dialog));
    shown.StartDialog(nullptr);
}

void TutorialViewController::SetSkipEnabled(bool enabled) {
    tutorialSkipButtonViewController->View()->SetActive(enabled);
}

void TutorialViewController::FadeIn() {
    fadeScreenViewController->FadeIn();
}

void TutorialViewController::FadeAnimation(Action callback) {
    fadeScreenViewController->SetCallback(std::move(callback));
    fadeScreenViewController->StartFadingAnimation();
}

// What happens in it

void TutorialViewController::Back() {
    if (IsPresentingViewController() || !tutorialController->IsRunning()) return;
    auto text = [](const char* key) {
        return Services::GetLocalizedStringWithPreprocessing(key, Dravo::LocalizationPreprocess::AllUpperCase);
    };
    // It may stand still already, until the player does what he is shown.
    auto& input = *ControllerInputManager::Instance();
    auto stay = [this, &input, map = input.CurrentActionMap(), paused = MatchClock().IsPaused()] {
        input.SwitchCurrentActionMap(map);
        if (!paused) tutorialController->SetSystemsPause(false);
    };
    auto popup = factory.CreateGenericPopupViewController();
    popup->SetupTwoButtons({text("quitGameTitle"), Services::GetLocalizedString("quitGameMessage")},
                           {GenericPopupButtonColor::White, text("cancel"), stay},
                           {GenericPopupButtonColor::Red, text("quitGame"), [] { Engine::World::Current().Quit(); }},
                           stay);
    tutorialController->SetSystemsPause(true);
    input.SwitchCurrentActionMap(ActionMap::GameplayUI);
    ViewController& shown = *popup;
    PresentViewController(std::move(popup));
    shown.SetStackOrder(StackOrder() + AboveAllLayers);
}

void TutorialViewController::SkipHandler() {
    tutorialController->SkipToNextCheckpoint();
}

void TutorialViewController::HandleLeverValueChanged(float value) {
    constexpr float Slow = 0.3f;
    if (tutorialSpeedWarningViewController) tutorialSpeedWarningViewController->SetWarning(value < Slow);
}

void TutorialViewController::OnMatchEnded() {
    EnvPlayerPrefs::FinishedOfflineTutorial = true;
    view->SetHudAndSubviewsActive(false);
    DettachViewController(*std::exchange(tutorialSpeedWarningViewController, nullptr));
    DettachViewController(*std::exchange(tutorialObjectiveViewController, nullptr));
    DettachViewController(*std::exchange(pictureInPictureViewController, nullptr));
    tutorialEndViewController->Show();
    ControllerInputManager::Instance()->SwitchCurrentActionMap(ActionMap::GameplayUI);
}

void TutorialViewController::FinishTutorial() {
    appDelegate.RestartGame();
}

}  // namespace Stratolance
