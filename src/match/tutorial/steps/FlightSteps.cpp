/*
 * Implements the flying lessons: steering, flying through a ring, throttle, switching the controls
 * and banking. A lesson about a control pauses the match in OnEnterStartState and shows its hint,
 * so its own input check in Update, or the handler of a HUD event, has to notice the player's
 * reaction while the jets stand still. The results are kept in flags that IsFinished and
 * SanityCheck read, and OnEnterStartState resets them because a section can be repeated with the
 * same step objects. CleanUp must also work directly after OnEnterStartState, without an Update in
 * between.
 */
#include "match/tutorial/steps/FlightSteps.h"

#include "core/audio/AudioManager.h"
#include "match/jets/health/DroneHealthSystem.h"
#include "match/tutorial/TutorialEvents.h"
#include "match/tutorial/views/ControlSelectionViews.h"
#include "match/tutorial/views/TutorialGyroView.h"

namespace Stratolance::Match {
namespace {

// Only the vertical axis counts, in both directions: a y of -0.05 passes, while a purely sideways
// movement does not.
bool StickMoved(const InputComponent& input) {
    return std::abs(input.buffer.steerDirection.y) > 0.01f;
}
// Needs a clear push of the lever, up or down: a thrust of 0.5 is ignored, 0.8 and -0.8 both pass.
bool ThrottleMoved(const InputComponent& input) {
    return std::abs(input.buffer.thrust) > 0.7f;
}

}  // namespace

// TutorialFirstRingAnalogStickStep

void TutorialFirstRingAnalogStickStep::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("firstTutorialRing", firstTutorialRing)("inputComponent", inputComponent);
    fields("playerJetInitialPosition", playerJetInitialPosition)("playerAutoShootSystem", playerAutoShootSystem);
}

void TutorialFirstRingAnalogStickStep::OnEnterPopupState() {
    // The messages are about the ring.
    firstTutorialRing->Owner().SetActive(true);
    tutorialController->TeleportPlayer(*playerJetInitialPosition);
}

void TutorialFirstRingAnalogStickStep::OnEnterStartState() {
    AnalogStickSystem& stick = playerHud->AnalogStickSystem();
    stick.SetVisibility(true);
    playerHud->ToastManager().SetVisibility(true);
    playerHud->RadarSystem().SetVisibility(true);
    // Repeats the activation of OnEnterPopupState, which is left out the first time if
    // avoidFirstTransition is set.
    firstTutorialRing->Owner().SetActive(true);
    playerAutoShootSystem->SetEnabled(false);
    ShowObjective(false);
    Pause();
    stick.SetCanHide(tutorialController->TutorialOverlayViewController().View()->FliesByMouse());
    hasMoved = shownPopup = showsHint = false;
    secondsShown = 0;
}

void TutorialFirstRingAnalogStickStep::Update(float deltaTime) {
    // The question is opened by the first Update and not by OnEnterStartState. When the controller
    // runs through earlier steps before a repeated section, it calls no Update, so the question
    // does not appear again.
    if (!std::exchange(shownPopup, true)) {
        SwitchControls(ActionMap::GameplayUI);
        tutorialController->ControlOrientationSelectionViewController().Show([this](bool isInverted) {
            TutorialEvents::OfflineOnboardingControlOrientationSelected(analyticsStepName, isInverted);
            SetupAnalogStickStep(isInverted);
        });
        return;
    }
    // Wait a moment, because the mouse movement of the answer would count as steering.
    constexpr float ReadingTime = 1;
    // The time grows only while the hint is visible, since the second operand is skipped
    // otherwise. With frames of 0.25 s, the input of the first three frames is ignored and the
    // fourth, which reaches 1 s, is checked.
    if (showsHint && (secondsShown += deltaTime) < ReadingTime) return;
    if (hasMoved || !StickMoved(*inputComponent)) return;
    Resume();
    HideHint();
    hasMoved = true;
}

// Continues the step after the answer. The match is still paused here; Update resumes it when the
// stick is moved. The last line gives back the flight controls that Update had replaced by
// GameplayUI for the question, and without them the stick could not be moved.
void TutorialFirstRingAnalogStickStep::SetupAnalogStickStep(bool isInverted) {
    showsHint = true;
    tutorialController->ControlOrientationSelectionViewController().Hide();
    tutorialController->TutorialOverlayViewController().View()->Owner().SetActive(true);
    Settings::InvertYAxis = isInverted;  // the hint names the keys accordingly
    Settings::Save();
    ShowStickHint(isInverted ? AnimationType::SwipeDown : AnimationType::SwipeUp);
    SwitchControls(ActionMap::Gameplay);
}

void TutorialFirstRingAnalogStickStep::CleanUp() {
    HideHint();
    tutorialController->ControlOrientationSelectionViewController().Hide();
    // The step can be skipped before the question is answered.
    SwitchControls(ActionMap::Gameplay);
    ShowObjective(true);
}

// TutorialAirplaneRingApproximation

void TutorialAirplaneRingApproximation::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("maxDistanceToRing", maxDistanceToRing)("playerJetComponent", playerJetComponent);
    fields("ringComponent", ringComponent);
}

void TutorialAirplaneRingApproximation::OnEnterStartState() {
    // CleanUp hides the ring, so a repeated attempt has to show it again.
    ringComponent->Owner().SetActive(true);
    finished = playerMissed = false;
    // Old handlers go first, so that a second start cannot make one pass through the ring count
    // twice.
    subscriptions.Clear();
    subscriptions += ringComponent->PlayerPassedThrough.Subscribe([this] {
        finished = true;
        AudioManager::SendAudioEvent(AudioEvents::RewardCollected);
    });
    subscriptions += ringComponent->PlayerMissed.Subscribe([this] { playerMissed = true; });
}

// Either reason is enough to fail: the ring reported a miss, or the jet has strayed. With the
// default limit of 3000, a distance of 2999 is still accepted and 3000 is not.
bool TutorialAirplaneRingApproximation::SanityCheck() const {
    return !playerMissed &&
           Distance(playerJetComponent->Owner().Position(), ringComponent->Owner().Position()) < maxDistanceToRing;
}

void TutorialAirplaneRingApproximation::CleanUp() {
    ringComponent->Owner().SetActive(false);
    subscriptions.Clear();
}

// TutorialSecondRingLeverStep

void TutorialSecondRingLeverStep::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("secondTutorialRing", secondTutorialRing)("inputComponent", inputComponent);
    fields("playerJetInitialPosition", playerJetInitialPosition)("playerAutoShootSystem", playerAutoShootSystem);
}

void TutorialSecondRingLeverStep::OnEnterPopupState() {
    secondTutorialRing->Owner().SetActive(true);
    tutorialController->TeleportPlayer(*playerJetInitialPosition);
}

void TutorialSecondRingLeverStep::OnEnterStartState() {
    playerHud->LeverSystem().SetVisibility(true);
    playerHud->ToastManager().SetVisibility(true);
    playerHud->RadarSystem().SetVisibility(true);
    secondTutorialRing->Owner().SetActive(true);
    playerAutoShootSystem->SetEnabled(false);
    ShowObjective(true);
    tutorialController->TutorialOverlayViewController().View()->Owner().SetActive(true);
    showingOverlay = false;
    // The handle is kept so that CleanUp can stop the routine while it is still waiting.
    hintRoutine = tutorialController->StartControllerCoroutine(ShowLever());
    Pause();
    hasMoved = false;
}

Engine::Routine TutorialSecondRingLeverStep::ShowLever() {
    // Wait until the lever is in its final position.
    co_await Engine::NextFrame{};
    co_await Engine::NextFrame{};
    // Opens the gate in Update. Until then a throttle that is already past the limit cannot finish
    // the step before the hint has appeared.
    showingOverlay = true;
    ShowHint(playerHud->LeverSystem().Owner(), nullptr, AnimationType::SwipeUp, HandType::PointingRight);
}

void TutorialSecondRingLeverStep::Update(float) {
    if (!showingOverlay || hasMoved || !ThrottleMoved(*inputComponent)) return;
    Resume();
    HideHint();
    hasMoved = true;
}

void TutorialSecondRingLeverStep::CleanUp() {
    showingOverlay = false;
    // If the step is cleaned up within the two frames that ShowLever waits, the routine would
    // otherwise show its hint during a later step. Stop it before hiding the hint.
    tutorialController->StopControllerCoroutine(hintRoutine);
    HideHint();
}

// TutorialAdvancedAnalogStickStep

void TutorialAdvancedAnalogStickStep::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("inputComponent", inputComponent);
}

void TutorialAdvancedAnalogStickStep::OnEnterStartState() {
    playerHud->AnalogStickSystem().SetVisibility(true);
    ShowObjective(true);
    tutorialController->TutorialOverlayViewController().View()->Owner().SetActive(true);
    // Uses the answer that TutorialFirstRingAnalogStickStep has stored in the settings: with
    // inverted controls, the player climbs by pulling down.
    ShowStickHint(Settings::InvertYAxis ? AnimationType::SwipeDown : AnimationType::SwipeUp);
    Pause();
    hasMoved = false;
}

void TutorialAdvancedAnalogStickStep::Update(float) {
    if (hasMoved || !StickMoved(*inputComponent)) return;
    Resume();
    HideHint();
    hasMoved = true;
}

// TutorialAirplaneControl

void TutorialAirplaneControl::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("idleTimeLimit", idleTimeLimit)("movementTutorialDrone", movementTutorialDrone);
    fields("inputComponent", inputComponent);
}

void TutorialAirplaneControl::OnEnterStartState() {
    playerHud->AnalogStickSystem().SetVisibility(true);
    playerHud->ToastManager().SetVisibility(true);
    movementTutorialDrone->RespawnDrone();
    ShowStickHint(AnimationType::SwipeUp);
    Pause();
    hasMoved = false;
    idleTime = 0;
}

// The free flight is timed from the first stick movement, and the frame of that movement already
// counts. With the default limit of 5 and frames of 0.5 s, the step is finished after ten such
// frames. Time spent looking at the hint is not counted.
void TutorialAirplaneControl::Update(float deltaTime) {
    if (!hasMoved) {
        if (!StickMoved(*inputComponent)) return;
        Resume();
        HideHint();
        hasMoved = true;
    }
    idleTime += deltaTime;
}

void TutorialAirplaneControl::CleanUp() {
    HideHint();
    playerHud->AnalogStickSystem().SetVisibility(false);
    movementTutorialDrone->DisableDrone();
}

// TutorialSwitchControls

void TutorialSwitchControls::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("playerJetInitialPosition", playerJetInitialPosition)("ringComponent", ringComponent);
}

void TutorialSwitchControls::OnEnterPopupState() {
    tutorialController->TeleportPlayer(*playerJetInitialPosition);
}

void TutorialSwitchControls::OnEnterStartState() {
    ringComponent->Owner().SetActive(true);
    PlayerHudSubView& button = playerHud->SwitchControlsButton();
    button.SetVisibility(true);
    Pause();
    ShowHint(button.Owner(), nullptr, AnimationType::Touch, HandType::PointingLeft);
    finished = false;
    // The handler only marks the step as finished and removes the hint. The match stays paused
    // until CleanUp resumes it.
    controlsChanged = playerHud->OnChangedController.Subscribe([this] {
        finished = true;
        HideHint();
    });
}

void TutorialSwitchControls::CleanUp() {
    Resume();
    HideHint();
    playerHud->SwitchControlsButton().SetVisibility(false);
    controlsChanged.Reset();
}

// TutorialTurnPhone

void TutorialTurnPhone::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("ringComponent", ringComponent)("inputComponent", inputComponent)("ghostJet", ghostJet);
    fields("playerSystemsController", playerSystemsController);
}

void TutorialTurnPhone::OnEnterStartState() {
    playerHud->TargetScreen().SetVisibility(false);
    playerHud->GyroSystem().Owner().SetActive(true);
    playerHud->AnalogStickSystem().SetVisibility(false);
    constexpr float Bank = 45, GhostAhead = 10, GhostSeconds = 2;
    Engine::Entity& model = *playerSystemsController->AircraftModel();
    ghostJet->SetTargetTransform(&model);
    ghostJet->rotateZAxis = Bank;
    // This offset lasts until the first Update, which calculates it anew in every frame. For a
    // level jet both give 10.
    ghostJet->positionOffset = model.Forward() * GhostAhead;
    ghostJet->Show(GhostSeconds);
    Pause();
    tutorialController->TutorialGyroViewController().Show();
    missed = ringComponent->PlayerMissed.Subscribe([this] { playerMissed = true; });
    rotatingJet = playerMissed = finished = false;
    finishTimer = 0;
}

void TutorialTurnPhone::Update(float deltaTime) {
    constexpr float Bank = 45, GhostAhead = 40, Tolerance = 15, TiltedEnough = -0.3f;
    const Engine::Entity& jet = inputComponent->Owner();
    // Angle between the right wing and the vertical: 90 in level flight, 45 when the right wing is
    // raised by half a right angle, which is the wanted bank.
    const float angle = Engine::Angle(jet.Right(), Engine::Vector3::Up);
    // The ghost moves closer as the player approaches the bank angle. Level flight gives 45 / 180
    // * 40 = 10 ahead, the wanted bank gives 0, and a bank of 45 degrees to the wrong side (angle
    // 135) gives 20.
    ghostJet->positionOffset = jet.Forward() * (GhostAhead * std::min(std::abs(angle - Bank) / 180, 1.0f));
    // Only a tilt to the negative side starts the flight; a z of 0.5 leaves the match paused. The
    // flag makes sure that this happens once per attempt.
    if (!rotatingJet && inputComponent->buffer.rotation.z < TiltedEnough) {
        rotatingJet = true;
        Resume();
        playerHud->TargetScreen().SetVisibility(true);
        tutorialController->TutorialGyroViewController().Hide();
    }
    // The bank has to be held without interruption. Angles between 30 and 60 count, and a single
    // frame outside sets the timer back to 0, even after 0.9 s. Level flight, at 90, never counts.
    finishTimer = std::abs(angle - Bank) < Tolerance ? finishTimer + deltaTime : 0;
    if (finishTimer >= FinishTimerLimit) finished = true;
}

void TutorialTurnPhone::CleanUp() {
    ghostJet->Hide();
    // The ghost jet is an object of the scene and not owned by the step, so its bank must not
    // remain for the next user.
    ghostJet->rotateZAxis = 0;
    tutorialController->TutorialGyroViewController().Hide();
    // OnEnterStartState hides the target screen and Update shows it only after the first tilt, so
    // it has to be restored here in case that never happened.
    playerHud->TargetScreen().SetVisibility(true);
    missed.Reset();
}

}  // namespace Stratolance::Match
