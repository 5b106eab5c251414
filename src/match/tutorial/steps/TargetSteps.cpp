/*
 * Runs four lesson steps around a drone: flying up to it, locking missiles on it, downing it with
 * the automatic gun, and downing it with the gun button. Entry methods place the aircraft and set
 * up the HUD and weapons; after that, IsFinished and SanityCheck read the current state of the jet
 * and the drone. The gun steps also use Update to notice that the drone is disabled and to let
 * some time pass before they finish. Changes to components outlast a step unless something sets
 * them back, so each entry method sets the values its own step depends on.
 */
#include "match/tutorial/steps/TargetSteps.h"

#include "data/match/JetWeaponData.h"
#include "match/jets/scene/ConfigSection.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/jets/weapons/MachineGunSystem.h"
#include "match/tutorial/TutorialEvents.h"
#include "match/tutorial/views/TutorialLockMissileView.h"

namespace Stratolance::Match {

// TutorialAirplaneTargetApproximation

void TutorialAirplaneTargetApproximation::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("maxDistanceFromTarget", maxDistanceFromTarget)("reachDistance", reachDistance);
    fields("droneInitialPosition", droneInitialPosition)("droneTarget", droneTarget);
    fields("droneMoveSystem", droneMoveSystem)("droneTargetableComponent", droneTargetableComponent);
    fields("playerJet", playerJet)("playerJetInitialPosition", playerJetInitialPosition);
    fields("playerAutoShootSystem", playerAutoShootSystem);
}

// The drone is respawned first, so the step can start again after the drone has been disabled, and
// it is activated once it stands at its starting place.
void TutorialAirplaneTargetApproximation::OnEnterPopupState() {
    droneTarget->RespawnDrone();
    droneTarget->Owner().SetPlace(droneInitialPosition->Position(), droneInitialPosition->Rotation());
    droneTarget->Owner().SetActive(true);
    tutorialController->TeleportPlayer(*playerJetInitialPosition);
}

void TutorialAirplaneTargetApproximation::OnEnterStartState() {
    // Automatic shooting is off during the approach; TutorialTargeting switches it on again.
    playerAutoShootSystem->SetEnabled(false);
    droneTargetableComponent->showLeadingIndicator = false;
    playerHud->AnalogStickSystem().SetVisibility(true);
    playerHud->LeverSystem().SetVisibility(true);
    playerHud->RadarSystem().SetVisibility(true);
    droneMoveSystem->velocityFracionFromPlayer = 0.8f;
    // This must stay below reachDistance, or the drone could keep too far ahead for the step to
    // finish. With the defaults, 390 leaves 110 metres of room below 500.
    droneMoveSystem->minimumDistanceFromPlayer = 390;
}

// Both the goal and the limit of the step are measured with this. With the default values, 2000
// metres lets the step go on, 500 finishes it, and exactly 3000 already fails SanityCheck.
float TutorialAirplaneTargetApproximation::DistanceToDrone() const {
    return Distance(playerJet->Owner().Position(), droneTarget->Owner().Position());
}

// TutorialTargeting

void TutorialTargeting::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("droneTarget", droneTarget)("jetWeaponData", jetWeaponData)("playerTargetComponent", playerTargetComponent);
    fields("playerAutoShootSystem", playerAutoShootSystem);
}

void TutorialTargeting::OnEnterStartState() {
    SwitchControls(ActionMap::GameplayUI);
    // The callback runs SetupStep, which hides the popup, gives the flight controls back and
    // resumes the game.
    tutorialController->TutorialLockMissileViewController().Show([this] { SetupStep(); });
    Pause();
    playerAutoShootSystem->SetEnabled(true);
    // Time gathered before this step must not count, or IsFinished could be true at once.
    playerTargetComponent->timeLocking = 0;
}

void TutorialTargeting::SetupStep() {
    tutorialController->TutorialLockMissileViewController().Hide();
    SwitchControls(ActionMap::Gameplay);
    Resume();
    TutorialEvents::OfflineOnboardingAimLockPopupDismissed(analyticsStepName);
}

void TutorialTargeting::CleanUp() {
    // The popup is still open if the step is run through without the player.
    tutorialController->TutorialLockMissileViewController().Hide();
    SwitchControls(ActionMap::Gameplay);
}

bool TutorialTargeting::IsFinished() const {
    // The required time comes from the configuration section on each call. With a timeToLock of 2,
    // a timeLocking of 1.9 keeps the step going and exactly 2 finishes it.
    return playerTargetComponent->timeLocking >= ConfigSection<JetWeaponData>(jetWeaponData).Missile().timeToLock;
}

bool TutorialTargeting::SanityCheck() const {
    // Compares world z alone, not the direction the jet faces. A player at z 100 with the drone at
    // 500 passes; at 500 or beyond the check fails.
    return playerTargetComponent->Owner().Position().z < droneTarget->Owner().Position().z;
}

// TutorialMachineGunTargets

void TutorialMachineGunTargets::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("maxDistanceToTarget", maxDistanceToTarget)("droneTargetableComponent", droneTargetableComponent);
    fields("target", target)("targetMoveSystem", targetMoveSystem)("droneInitialPos", droneInitialPos);
    fields("playerTargetComponent", playerTargetComponent)("playerAutoShootSystem", playerAutoShootSystem);
    fields("playerJet", playerJet)("playerJetInitialPosBasic", playerJetInitialPosBasic);
    fields("playerJetInitialPosAdvanced", playerJetInitialPosAdvanced);
}

void TutorialMachineGunTargets::OnEnterPopupState() {
    target->Owner().SetPlace(droneInitialPos->Position(), droneInitialPos->Rotation());
    // The starting place depends on the stored control scheme, so that choice has to be made
    // before this step. The drone is placed now but stays inactive until OnEnterStartState.
    const ControlScheme scheme = Settings::DefaultControlScheme;
    if (scheme == ControlScheme::Basic) tutorialController->TeleportPlayer(*playerJetInitialPosBasic);
    if (scheme == ControlScheme::Advanced) tutorialController->TeleportPlayer(*playerJetInitialPosAdvanced);
    target->Owner().SetActive(false);
}

void TutorialMachineGunTargets::OnEnterStartState() {
    targetMoveSystem->velocityFracionFromPlayer = 0.9f;
    targetMoveSystem->minimumDistanceFromPlayer = 80;
    droneTargetableComponent->showLeadingIndicator = true;
    playerJet->Get<MachineGunSystem>()->SetEnabled(true);
    // With the missiles off and their button hidden, the gun is what is left to bring the drone
    // down.
    playerJet->Get<JetMissileSystem>()->SetEnabled(false);
    playerHud->MissileButtonView().SetVisibility(false);
    target->Owner().SetActive(true);
    playerTargetComponent->machineGunAutoShoot = true;
    target->SetInvencible(false);
    destroyedTargets = false;
    finishedTimer = 0;
}

// destroyedTargets stays true once the drone was seen disabled, so the timer keeps running
// whatever happens to the drone later. The frame that notices it already counts: with frames of
// 0.5 seconds the timer reaches 2 on the fourth, and IsFinished, which needs more than 2, turns
// true on the fifth.
void TutorialMachineGunTargets::Update(float deltaTime) {
    destroyedTargets = destroyedTargets || target->IsDisabled();
    if (destroyedTargets) finishedTimer += deltaTime;
}

bool TutorialMachineGunTargets::SanityCheck() const {
    return Distance(playerJet->Owner().Position(), target->Owner().Position()) < maxDistanceToTarget;
}

void TutorialMachineGunTargets::CleanUp() {
    playerTargetComponent->machineGunAutoShoot = false;
    playerAutoShootSystem->SetEnabled(true);
    target->DisableDrone();
}

// TutorialMachineGunShoot

void TutorialMachineGunShoot::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("maxDistanceToTarget", maxDistanceToTarget)("playerJet", playerJet);
    fields("playerInputComponent", playerInputComponent)("target", target)("ghostJet", ghostJet);
}

void TutorialMachineGunShoot::OnEnterStartState() {
    target->SetInvencible(false);
    ghostJet->Hide();
    target->Owner().SetActive(true);
    // The game waits with the hint on the gun button until Update sees the first shot.
    Pause();
    MachineGunButton& button = playerHud->MachineGunButton();
    button.SetVisibility(true);
    ShowHint(button.Owner(), &Engine::RectTransform::Of(button.Owner()), AnimationType::TouchAndHold,
             HandType::PointingRight);
    shootStep = destroyedTargets = finished = false;
}

// The first shooting input removes the hint and resumes the game, and shootStep keeps later input
// from doing so again. destroyedTargets ends the work after the drone is down, so the delayed
// callback is requested once per run.
void TutorialMachineGunShoot::Update(float) {
    if (destroyedTargets) return;
    if (!shootStep && playerInputComponent->buffer.shooting) {
        shootStep = true;
        HideHint();
        Resume();
    }
    if (!target->IsDisabled()) return;
    destroyedTargets = true;
    tutorialController->DelayCallback([this] { finished = true; }, 2);
}

bool TutorialMachineGunShoot::SanityCheck() const {
    return Distance(target->Owner().Position(), playerJet->Owner().Position()) < maxDistanceToTarget;
}

void TutorialMachineGunShoot::CleanUp() {
    // Resume and HideHint are repeated here for a step that ends before the player has fired.
    Resume();
    HideHint();
    target->DisableDrone();
    ghostJet->Hide();
}

}  // namespace Stratolance::Match
