/*
 * Runs the opening of the flight lesson: a cutscene, a step that empties the HUD, and the question
 * about the control scheme. The entry methods put the game into the state a step needs, and a step
 * reports its end through its finished flag. The cutscene sets that flag from a coroutine, the
 * idle step on entry, and the scheme question from an event handler. The cutscene leaves the HUD
 * switched off and the idle step activates it again, so a change to one must consider the other.
 */
#include "match/tutorial/steps/OpeningSteps.h"

#include "core/audio/AudioManager.h"
#include "match/render/aircraft/AircraftCustomization.h"
#include "match/tutorial/TutorialEvents.h"
#include "match/tutorial/views/ControlSelectionViews.h"

namespace Stratolance::Match {

// TutorialIntroCutscene

void TutorialIntroCutscene::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("playerJet", playerJet)("playerCameraComponent", playerCameraComponent);
    fields("playerAnimationComponent", playerAnimationComponent)("playerAnimationSystem", playerAnimationSystem);
    fields("playerAudioSystem", playerAudioSystem)("introTimeline", introTimeline);
    fields("playerJetPaintJob", playerJetPaintJob)("secondJet", secondJet)("secondJetPaintJob", secondJetPaintJob);
    fields("jetInitialTransform", jetInitialTransform)("audioEvent", audioEvent);
}

void TutorialIntroCutscene::OnEnterPopupState() {
    // finished is not reset in this class, so entering the step again neither moves the jet nor
    // restarts the music.
    if (finished) return;
    tutorialController->TeleportPlayer(*jetInitialTransform);
    AudioManager::SetSwitchForEvent("gp_music", "pre_combat");
    AudioManager::SendAudioEvent(audioEvent);
    playerJet->Get<JetSystemsController>()->GameplayAircraftVisuals()->ChangeCustomization({}, &playerJetPaintJob);
}

void TutorialIntroCutscene::OnEnterStartState() {
    if (finished) return;
    playerHud->SetHudAndSubviewsActive(false);
    Pause();
    ShowObjective(false);
    tutorialController->TutorialOverlayViewController().View()->Owner().SetActive(false);
    // These controls can skip the cutscene.
    SwitchControls(ActionMap::GameplayUI);
    playerCameraComponent->unsynced = true;
    playerAnimationComponent->afterBurnIntensity = playerAnimationComponent->thrustChangeSpeed = 0.5f;
    if (playerAnimationSystem) playerAnimationSystem->SystemUpdate();
    tutorialController->StartControllerCoroutine(Play());
}

// Works without a timeline too: it then skips the film, finishes the step and sends the closing
// audio event straight away.
Engine::Routine TutorialIntroCutscene::Play() {
    constexpr uint32_t FilmOver = AudioEvents::MusicGameplayA;
    if (introTimeline) {
        const auto pilot = playerJet->Get<JetSystemsController>();
        introTimeline->Owner().SetPlace(jetInitialTransform->Position(), jetInitialTransform->Rotation());
        introTimeline->Owner().SetActive(true);
        // The second jet is a wingman with the same aircraft.
        introTimeline->SetupCinematic(
            {.gamemodeKey = "payload", .titleKey = "tutorialTitle", .team = Team::TeamId2, .jets = {pilot, pilot}});
        if (auto* paint = secondJet ? secondJet->Get<AircraftCustomization>() : nullptr) {
            // Sharing has to end before the new paint job is applied, so that the wingman's look
            // stays separate from the player's.
            paint->StopSharing();
            paint->ChangeCustomization({}, &secondJetPaintJob);
        }
        pilot->AircraftModel()->SetActive(false);
        showing = true;
        Engine::Task<> film = introTimeline->Perform();
        // The check holds a reference to film, which stays valid across the wait because both live
        // in the coroutine's frame.
        auto over = [&film] { return film.Done(); };
        co_await Engine::Until{over};
    }
    if (playerAudioSystem) playerAudioSystem->SetEnabled(true);
    finished = true;
    AudioManager::SendAudioEvent(FilmOver);
}

void TutorialIntroCutscene::CleanUp() {
    Resume();
    SwitchControls(ActionMap::Gameplay);
    playerCameraComponent->unsynced = false;
    // Clearing showing while reading it makes a second CleanUp stop here, so the timeline is not
    // touched again after Destroy. Without a film there is also no hidden aircraft model to bring
    // back.
    if (!std::exchange(showing, false)) return;
    introTimeline->SkipCinematic();
    introTimeline->FinishCinematic();
    introTimeline->Owner().Destroy();
    playerJet->Get<JetSystemsController>()->AircraftModel()->SetActive(true);
}

// TutorialStepIdle

void TutorialStepIdle::Describe(Engine::Fields& fields) {
    TutorialStep::Describe(fields);
    fields("playerTargetComponent", playerTargetComponent)("machineGunSystem", machineGunSystem);
}

void TutorialStepIdle::OnEnterStartState() {
    GameplayView& hud = *playerHud;
    hud.SetControlScheme(ControlScheme::Basic);
    hud.SetHudAndSubviewsActive(true);
    // The parts are hidden after the HUD and its subviews have been activated, because activating
    // them later could bring them back. The list spells out its element type so that the view
    // pointers convert to their common base.
    for (PlayerHudSubView* part : std::initializer_list<PlayerHudSubView*>{
             &hud.ObjectiveView(), &hud.DamageOverlay(), &hud.AnalogStickSystem(), &hud.FlareButton(),
             &hud.LeverSystem(), &hud.RadarSystem(), &hud.MissileButtonView(), &hud.HpView(), &hud.OptionsButton(),
             &hud.QuitButton(), &hud.EnhancementsMenuButton(), &hud.MissileSwitchButton(), &hud.MachineGunButton(),
             &hud.SwitchControlsButton()}) {
        part->SetVisibility(false);
    }
    hud.GyroSystem().Owner().SetActive(false);
    hud.TargetScreen().SetVisibility(true);
    playerTargetComponent->SetEnabled(false);
    playerTargetComponent->machineGunAutoShoot = false;
    machineGunSystem->SetEnabled(false);
    Settings::MachineGunFiresAutomatically = true;
    Settings::Save();
    ShowObjective(false);
    hud.FadeHudTo(0);  // otherwise it would flash up before the next step
    finished = true;
}

// TutorialSetControlScheme

void TutorialSetControlScheme::OnEnterStartState() {
    Pause();
    ShowObjective(false);
    auto& question = tutorialController->ControlTypeSelectionViewController();
    question.Show();
    selected = question.OnSelectedControlScheme.Subscribe([this](ControlScheme scheme) { HandleSelected(scheme); });
    finished = false;
}

// The game stays paused here, and CleanUp resumes it once the step is left.
void TutorialSetControlScheme::HandleSelected(ControlScheme scheme) {
    TutorialEvents::OfflineOnboardingControlTypeSelected(analyticsStepName, scheme == ControlScheme::Advanced);
    playerHud->SetControlScheme(scheme);
    tutorialController->ControlTypeSelectionViewController().Hide();
    ShowObjective(true);
    finished = true;
}

void TutorialSetControlScheme::CleanUp() {
    tutorialController->ControlTypeSelectionViewController().Hide();
    ShowObjective(true);
    selected.Reset();
    Resume();
    // The view controller stores a choice before it raises the event, so after choosing Advanced
    // this sets Advanced again. If the step ends without a choice, the HUD gets the scheme that
    // was stored earlier.
    playerHud->SetControlScheme(Settings::DefaultControlScheme);
}

}  // namespace Stratolance::Match
