/*
 * Runs the screen of the tutorial. InternalSetup attaches the views, connects the input and
 * finally hands the views to TutorialController, which drives the lessons and calls back for
 * dialogs, fades and the skip button. Quitting and losing the focus both pause the game through
 * StandStill. When the match ends, the views of the flight are removed and the end view takes
 * over, which leads to a restart of the game.
 */
#include "screens/tutorial/TutorialViewController.h"

#include "core/IAppDelegate.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "data/RemoteConfigCollection.h"
#include "data/Services.h"
#include "data/match/CountermeasureData.h"
#include "data/match/MissileData.h"
#include "libs/localization/CapitalText.h"
#include "match/hud/controls/ActionHint.h"
#include "match/hud/inset/PictureInPictureView.h"
#include "match/tutorial/views/ControlSelectionViews.h"
#include "match/tutorial/views/TutorialEndView.h"
#include "match/tutorial/views/TutorialGyroView.h"
#include "match/tutorial/views/TutorialLockMissileView.h"
#include "match/tutorial/views/TutorialObjectiveView.h"
#include "screens/ViewControllerFactory.h"
#include "screens/onboarding/DialogViewController.h"
#include "screens/tutorial/TutorialLayers.h"
#include "ui/framework/SceneWireframe.h"

namespace Stratolance {

using namespace Match;

// Added to this screen's own stack order. The skip button stays usable above dialogs, while the
// fade cover and the question about quitting lie above the skip button.
static constexpr int AboveDialogs = 5, AboveAllLayers = 8;

// Holds a set of actions of its own with the gameplay map enabled, separate from the action map
// that ControllerInputManager switches.
struct TutorialViewController::PermanentActions {
    explicit PermanentActions(Engine::Input& input) : actions(input) { actions.Asset.FindMap("Gameplay")->Enable(); }
    PlayerInputActions actions;
};

TutorialViewController::TutorialViewController(const GameplayServices& services, IAppDelegate& appDelegate)
    : GameplayViewController(services), appDelegate(appDelegate) {}

// Defined here because unique_ptr needs the complete type PermanentActions to delete it, and the
// header only declares it.
TutorialViewController::~TutorialViewController() = default;

// Creates a child controller and gives its ownership to AttachViewController. The reference stays
// valid after the move, because the controller itself remains at its place on the heap. The raw
// pointers kept in the members are valid until the child is detached.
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
    // The tutorial has no full map, so hide the hints for opening it.
    for (auto* hint : view->RadarSystem().Owner().GetAllInChildren<ActionHint>(true)) hint->Owner().SetActive(false);
    configs.Missile().ResetMissiles();
    configs.PlayerCountermeasure().ResetCountermeasures();

    const PlayerJetComponent& jet = tutorialController->PlayerJetComponent();
    pictureInPictureViewController = &Attach<PictureInPictureViewController>(
        *ComponentsContainer<PictureInPictureCameraComponent>::First(), *jet.Get<TargetComponent>(),
        *jet.Get<JetMissileSystem>(), *jet.Get<HealthComponent>(), configs, false);
    tutorialSkipButtonViewController = &Attach<TutorialSkipButtonViewController>();
    tutorialSkipButtonViewController->Setup();
    tutorialSkipButtonViewController->SetStackOrder(StackOrder() + AboveDialogs);
    subscriptions += tutorialSkipButtonViewController->View()->OnSkipClicked.Subscribe([this] { SkipHandler(); });
    // The button stays hidden until TutorialController calls SetSkipEnabled.
    SetSkipEnabled(false);
    subscriptions += view->OnLeverValueChanged.Subscribe([this](float value) { HandleLeverValueChanged(value); });
    permanentActions = std::make_unique<PermanentActions>(Engine::Input::Of(view->GetWorld()));
    auto& actions = permanentActions->actions.Gameplay;
    subscriptions += actions.Quit.OnPerformed.Subscribe([this](const Engine::InputAction&) { Back(); });
    // The action for the scores does the same as the skip button here, but only while that button
    // is active. Otherwise a key press could skip a section before skipping is offered.
    subscriptions += actions.ShowScores.OnPerformed.Subscribe([this](const Engine::InputAction&) {
        if (tutorialSkipButtonViewController->View()->Owner().ActiveSelf()) SkipHandler();
    });
    // Must come last, since it passes references to the views attached above.
    SetupGameModeController();
}

void TutorialViewController::SetupGameModeController() {
    // Subscribed before Setup, so that no end of the match can be missed.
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

// Called by TutorialController

void TutorialViewController::CreateDialogPopup(const std::vector<std::string>& messages, Action onDialogClosed) {
    // The reference shown is taken before the dialog is moved away, because the unique_ptr is
    // empty afterwards. This method needs the objective's controller, so it can't be used after
    // OnMatchEnded, which removes it.
    auto dialog = factory.CreateDialogViewController(DialogCharacterType::ViperUnknown, messages);
    DialogViewController& shown = *dialog;
    subscriptions += shown.OnDialogClosed.Subscribe(std::move(onDialogClosed));
    // The last dialog is still open if the jet crashed just as it appeared.
    tutorialObjectiveViewController->DismissPresentedViewController();
    // Presented there to be drawn above the objective.
    tutorialObjectiveViewController->PresentViewController(std::move(dialog));
    shown.View()->KeepLow();
    shown.StartDialog(nullptr);
}

void TutorialViewController::SetSkipEnabled(bool enabled) {
    tutorialSkipButtonViewController->View()->SetActive(enabled);
}

void TutorialViewController::FadeIn() {
    fadeScreenViewController->FadeIn();
}

void TutorialViewController::FadeAnimation(Action callback) {
    // The callback must be set before the fade starts. It stays stored until the next call
    // replaces it.
    fadeScreenViewController->SetCallback(std::move(callback));
    fadeScreenViewController->StartFadingAnimation();
}

// Events during the tutorial

void TutorialViewController::Back() {
    // A second press while the question is open does nothing, so popups don't pile up.
    if (asking || !tutorialController->IsRunning()) return;
    auto popup = factory.CreateGenericPopupViewController();
    popup->SetupTwoButtons(
        {CapitalText("exitGameTitle"), Services::GetLocalizedString("exitGameMessage")},
        {GenericPopupButtonColor::White, CapitalText("cancel"), {}},
        {GenericPopupButtonColor::Red, CapitalText("exitGameTitle"), [] { Engine::World::Current().Quit(); }}, [] {});
    // The current action map is captured here, before SwitchControls changes it below. Closing the
    // popup thus gives back the controls that were active when the question was asked, whichever
    // they were. Cancel needs no action of its own, because everything is restored after the
    // dismissal.
    subscriptions +=
        popup->AfterDismiss.Subscribe([this, map = ControllerInputManager::Instance()->CurrentActionMap()] {
            wireframe.DismissCrosshair();
            SwitchControls(map);
            asking = false;
            StandStill();
        });
    // StandStill reads asking, so the flag has to be set first. The same holds when the popup
    // closes.
    asking = true;
    StandStill();
    wireframe.PresentCrosshairView();  // the cursor for keys and gamepads
    SwitchControls(ActionMap::Metagame);
    ViewController& shown = *popup;
    PresentViewController(std::move(popup));
    shown.SetStackOrder(StackOrder() + AboveAllLayers);
}

// Works out from asking and away whether time should stand still, and acts only on a change. If
// the window loses focus while the question is open, time already stands still and nothing
// happens; if the question is then closed, away still holds time at 0. Time runs again once both
// are false.
void TutorialViewController::StandStill() {
    Engine::Clock& time = view->GetWorld().Time();
    const bool still = asking || away;
    // Returning when nothing changes also protects pausedBefore: a second reason to pause would
    // otherwise find the match clock stopped by the first one and take it for a pause of the
    // tutorial, and the clock would never be started again.
    if (still == (time.Scale() == 0) || !tutorialController->IsRunning()) return;
    time.SetScale(still ? 0 : 1);
    // The match has a clock of its own. The tutorial may have stopped it already, until the player does what they are
    // shown; don't start it then.
    if (still) pausedBefore = MatchClock().IsPaused();
    // With pausedBefore true, neither the pause nor the return touches the systems, so the
    // tutorial's own pause lasts.
    if (!pausedBefore) tutorialController->SetSystemsPause(still);
}

void TutorialViewController::OnAppFocus(bool focus) {
    away = !focus;
    StandStill();
}

void TutorialViewController::SkipHandler() {
    // The action for the scores isn't tied to the active controls, so it can still arrive while
    // the question about quitting is open.
    if (asking) return;
    // A dialog may still be open.
    tutorialObjectiveViewController->DismissPresentedViewController();
    tutorialController->SkipToNextCheckpoint();
}

void TutorialViewController::HandleLeverValueChanged(float value) {
    constexpr float Slow = 0.3f;
    // The lever can still move after OnMatchEnded has removed the warning. Before that, a value of
    // 0.25 shows the warning and exactly 0.3 hides it.
    if (!tutorialSpeedWarningViewController) return;
    tutorialSpeedWarningViewController->SetWarning(value < Slow);
}

// May run only once, since the pointers it exchanges are null afterwards. The tutorial is marked
// as finished at once and not when the end view is closed.
void TutorialViewController::OnMatchEnded() {
    EnvPlayerPrefs::FinishedOfflineTutorial = true;
    view->SetHudAndSubviewsActive(false);
    // The pointer is cleared before the controller is detached, so HandleLeverValueChanged never
    // sees one that has been removed.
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
