/*
 * Implements the missile lessons: firing at a drone, selecting another missile, and surviving an
 * incoming one. In the firing steps, events of the jet's missile system go to MissileShots, which
 * turns launches, hits and misses into the finished and failed flags that the controller polls. In
 * the defence steps, Launch prepares a missile from the pool and its own events decide the result.
 * Success, and failure in the firing steps, is reported after a delay that cannot be cancelled,
 * while a hit on the player counts at once.
 */
#include "match/tutorial/steps/MissileSteps.h"

#include "match/jets/weapons/TemplatePoolCollection.h"

namespace Stratolance::Match {

/// Seconds for which the player can watch the result of a missile.
static constexpr float LookAfterMissile = 2;

// MissileShots

void MissileShots::Begin() {
    missedShot = finished = missileHit = false;
    missilesShot = 0;
    // DelayCallback returns nothing to cancel, so callbacks of the previous attempt may still
    // arrive. They carry the old number: a callback from attempt 3 does nothing once attempt 4 has
    // begun.
    ++attempt;
}

// A missile without a target raises the count from 0 to 1 and lowers it again at once, so the step
// fails after the delay unless another missile is in flight or has hit.
void MissileShots::HandleLaunch(const MissileComponent& missile, ITutorialController& controller) {
    HandleShot();
    if (!missile.Target()) HandleMissed(controller);
}

void MissileShots::HandleHit(ITutorialController& controller) {
    // Set at once, while finished follows after the delay. In between, a miss by another missile
    // can no longer fail the step.
    missileHit = true;
    --missilesShot;
    controller.DelayCallback([this, now = attempt] { finished = finished || now == attempt; }, LookAfterMissile);
}

void MissileShots::HandleMissed(ITutorialController& controller) {
    --missilesShot;
    // The verdict uses the state after the delay, not the state at the miss. If two missiles are
    // in flight and one misses, the count is 1 and nothing happens; after the second miss it is 0
    // and the step fails. A missile launched during the delay also postpones the failure.
    auto judge = [this, now = attempt] {
        if (now == attempt && !missileHit && missilesShot == 0 && !finished) missedShot = true;
    };
    controller.DelayCallback(judge, LookAfterMissile);
}

// TutorialMissileLaunch

void TutorialMissileLaunch::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("invencibleDrone", invencibleDrone)("disableAtTheEnd", disableAtTheEnd);
    fields("jetMissileSystem", jetMissileSystem)("droneTarget", droneTarget);
}

void TutorialMissileLaunch::OnEnterStartState() {
    playerHud->MissileSwitchButton().SetVisibility(false);
    playerHud->MissileName().SetVisibility(true);
    MissileButtonView& button = playerHud->MissileButtonView();
    button.SetVisibility(true);
    playerHud->RefreshMissile();
    Pause();
    ShowHint(button.Owner(), &Engine::RectTransform::Of(button.Owner()), AnimationType::Touch, HandType::PointingRight);
    droneTarget->SetInvencible(false);
    jetMissileSystem->SetEnabled(true);
    shots.Begin();
    subscriptions.Clear();
    // The drone can be damaged at the start of each attempt, and the configured protection is
    // applied only after it has been damaged. Applying it earlier could keep the player's missile
    // from having an effect.
    subscriptions += droneTarget->OnDroneDamaged.Subscribe([this] { droneTarget->SetInvencible(invencibleDrone); });
    subscriptions += playerHud->OnMissileButtonPressed.Subscribe([this] {
        Resume();
        HideHint();
    });
    // Count launches instead of button presses, which may launch nothing.
    subscriptions += jetMissileSystem->OnShot.Subscribe(
        [this](const MissileComponent& missile, int32_t) { shots.HandleLaunch(missile, *tutorialController); });
    subscriptions += jetMissileSystem->OnHit.Subscribe([this](auto&&...) { shots.HandleHit(*tutorialController); });
    subscriptions +=
        jetMissileSystem->OnMissed.Subscribe([this](auto&&...) { shots.HandleMissed(*tutorialController); });
}

void TutorialMissileLaunch::CleanUp() {
    subscriptions.Clear();
    playerHud->MissileSwitchButton().SetVisibility(false);
    playerHud->MissileButtonView().SetVisibility(false);
    playerHud->MissileName().SetVisibility(false);
    Resume();
    HideHint();
    // Without disableAtTheEnd the drone stays in the scene, so that a later step can use it.
    if (disableAtTheEnd) droneTarget->DisableDrone();
}

// TutoriaBufflMissileLaunch

void TutoriaBufflMissileLaunch::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    // This key starts with an underscore, unlike the member and unlike the same field in
    // TutorialMissileLaunch. It is the string that counts for the scene's data, so do not adapt it
    // to the member's name.
    fields("_jetMissileSystem", jetMissileSystem)("droneTarget", droneTarget);
}

void TutoriaBufflMissileLaunch::OnEnterStartState() {
    subscriptions.Clear();
    subscriptions += jetMissileSystem->OnShot.Subscribe(
        [this](const MissileComponent& missile, int32_t) { shots.HandleLaunch(missile, *tutorialController); });
    subscriptions += jetMissileSystem->OnHit.Subscribe([this](auto&&...) {
        // One hit removes the drone, whatever damage the missile does.
        droneTarget->DisableDrone();
        shots.HandleHit(*tutorialController);
    });
    subscriptions +=
        jetMissileSystem->OnMissed.Subscribe([this](auto&&...) { shots.HandleMissed(*tutorialController); });
    // Resume on the press of the button, because no missile is launched during a pause.
    subscriptions += playerHud->OnMissileButtonPressed.Subscribe([this] {
        Resume();
        HideHint();
    });
    MissileButtonView& button = playerHud->MissileButtonView();
    button.SetVisibility(true);
    Pause();
    ShowHint(button.Owner(), &Engine::RectTransform::Of(button.Owner()), AnimationType::Touch, HandType::PointingRight);
    shots.Begin();
}

void TutoriaBufflMissileLaunch::CleanUp() {
    subscriptions.Clear();
    playerHud->MissileButtonView().SetVisibility(false);
    Resume();
    HideHint();
    // Also covers a step that ends without a hit. After a hit, the drone is disabled for the
    // second time here.
    droneTarget->DisableDrone();
}

// TutorialSwitchMissile

void TutorialSwitchMissile::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("missileReloadComponent", missileReloadComponent);
}

void TutorialSwitchMissile::OnEnterStartState() {
    playerHud->MissileButtonView().SetVisibility(true);
    PlayerHudSubView& button = playerHud->MissileSwitchButton();
    button.SetVisibility(true);
    playerHud->MissileName().SetVisibility(true);
    Pause();
    ShowHint(button.Owner(), &Engine::RectTransform::Of(button.Owner()), AnimationType::Touch, HandType::PointingRight);
    // Go back to the first slot, because GiveMissile places the strong missile in the last one and
    // the player should have to switch to it.
    playerHud->SetMissileSlot(0);
    GiveMissile();
    playerHud->RefreshMissile();
    finished = false;
    // Subscribe only after the slot has been set above, so that a switch made by the step itself
    // cannot count as the player's. The match stays paused until CleanUp.
    switched = playerHud->OnMissileSwitch.Subscribe([this] {
        finished = true;
        HideHint();
    });
}

// Works on a local copy of the slots, which takes effect only through SetSlots. Only the last slot
// is compared: a list without the strong missile gets a new slot with 1 missile, and a repeated
// step raises that slot to 2 instead of adding another.
void TutorialSwitchMissile::GiveMissile() {
    auto slots = missileReloadComponent->Slots();
    if (!slots.empty() && slots.back().missileId == MissileStrongId) {
        ++slots.back().ammo;
    } else {
        slots.push_back({.missileId = std::string(MissileStrongId), .ammo = 1});
    }
    missileReloadComponent->SetSlots(std::move(slots));
}

void TutorialSwitchMissile::CleanUp() {
    playerHud->MissileButtonView().SetVisibility(false);
    playerHud->MissileSwitchButton().SetVisibility(false);
    playerHud->MissileName().SetVisibility(false);
    Resume();
    HideHint();
    switched.Reset();
}

// TutorialIncomingMissile

void TutorialIncomingMissile::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("tutorialMissile", tutorialMissile)("playerInitialPosition", playerInitialPosition);
    fields("playerTargeteableComponent", playerTargeteableComponent);
}

void TutorialIncomingMissile::OnEnterPopupState() {
    tutorialController->TeleportPlayer(*playerInitialPosition);
}

// Takes a missile from the pool and sets its state anew, since a pooled object may have been used
// before. Movement is enabled last, when the target and the handlers are in place. Launch also
// clears the subscriptions, so a derived step has to add its own after this call.
void TutorialIncomingMissile::Launch(Engine::Vector3 from) {
    constexpr float Speed = 100;
    MissileComponent& missile = TemplatePoolCollection::Current().Missile().Get();
    missileComponent = &missile;
    const Engine::Vector3 way = Normalized(playerInitialPosition->Position() - from);
    // If the missile starts exactly at the player's initial position, there is no direction to
    // look in, and the default rotation is used.
    missile.Owner().SetPlace(from,
                             way == Engine::Vector3() ? Engine::Quaternion() : Engine::Quaternion::LookRotation(way));
    // The missile refers to a member of this step, so the step has to exist for as long as the
    // missile uses its configuration.
    missile.config = &tutorialMissile;
    missile.templates = nullptr;
    missile.speed = Speed;
    missile.angularForce = {};
    missile.damageMultiplier = 1;
    missile.shooter = nullptr;
    missile.Get<TeamComponent>()->team = Team::TeamId1;
    missile.Owner().SetActive(true);
    missile.SetTarget(playerTargeteableComponent.Get());
    if (auto pin = missile.Get<IRadarPin>()) pin->SetShown(true);
    missileHit = avoidedMissile = false;
    subscriptions.Clear();
    subscriptions += missile.OnHit.Subscribe([this](auto&&...) { missileHit = true; });
    subscriptions += missile.OnMissed.Subscribe([this](auto&&...) {
        // The success is delayed so that the player can see the missile go past. A miss that is
        // reported after a hit does not count.
        if (!missileHit) tutorialController->DelayCallback([this] { avoidedMissile = true; }, LookAfterMissile);
    });
    missile.Get<MissileMovementSystem>()->SetEnabled(true);
}

void TutorialEvadeMissile::OnEnterStartState() {
    constexpr float Behind = 600;
    playerHud->HpView().SetVisibility(true);
    const Engine::Entity& player = playerTargeteableComponent->Owner();
    // Starts behind the jet's current position, so the missile has to catch up and the player has
    // time to turn.
    Launch(player.Position() - player.Forward() * Behind);
}

// TutorialUsingFlare

void TutorialUsingFlare::Describe(Engine::Fields& fields) {
    TutorialIncomingMissile::Describe(fields);
    fields("missileInitialPosition", missileInitialPosition);
    fields("playerCountermeasureComponent", playerCountermeasureComponent);
}

void TutorialUsingFlare::OnEnterStartState() {
    playerHud->HpView().SetVisibility(false);
    Launch(missileInitialPosition->Position());
    playerHud->FlareButton().SetVisibility(true);
    // The component and the HUD hold separate numbers, so both are set to the single flare of this
    // lesson.
    playerCountermeasureComponent->amount = 1;
    playerHud->SetFlareAmount(1);
    subscriptions += playerHud->OnFlareUsed.Subscribe([this] {
        HideHint();
        Resume();
    });
    hintRoutine = tutorialController->StartControllerCoroutine(ShowFlareButton());
}

Engine::Routine TutorialUsingFlare::ShowFlareButton() {
    // Waits two frames like the lever hint, because the button has only just been made visible.
    co_await Engine::NextFrame{};
    co_await Engine::NextFrame{};
    Engine::Entity& button = playerHud->FlareButton().Owner();
    ShowHint(button, &Engine::RectTransform::Of(button), AnimationType::Touch, HandType::PointingRight);
}

void TutorialUsingFlare::Update(float) {
    // Pausing again in a later frame would undo the Resume of the flare handler, so only the first
    // call does it.
    if (!std::exchange(paused, true)) Pause();
}

void TutorialUsingFlare::CleanUp() {
    TutorialIncomingMissile::CleanUp();
    // Stop the routine before hiding the hint, or it could show the hint again after the step has
    // ended.
    tutorialController->StopControllerCoroutine(hintRoutine);
    HideHint();
}

}  // namespace Stratolance::Match
