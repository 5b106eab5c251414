/*
 * Drives the flying lesson as a list of steps run through a state machine. Setup fills the list,
 * prepares the jet and the drone, adds the states and enters Popup; from then on OnFrame updates
 * the current state. A step goes through Popup, Start and Step to Finish, which leads to the next
 * step's Popup, by way of Transition if that step is a checkpoint. A crash or a failed sanity
 * check goes to Idle and then back to the last checkpoint. Delayed actions that change the state
 * go through Planned, so that only the latest can take effect.
 */
#include "match/tutorial/TutorialController.h"

#include "core/audio/AudioManager.h"
#include "engine/audio/Audio.h"
#include "engine/base/EnumNames.h"
#include "libs/localization/LocalizationManager.h"
#include "match/hud/inset/PictureInPictureView.h"
#include "match/jets/bots/JetAISystem.h"
#include "match/jets/flight/MoveSystems.h"
#include "match/jets/flight/PhysicsSystem.h"
#include "match/jets/health/JetHealthSystem.h"
#include "match/jets/input/InputSystems.h"
#include "match/jets/weapons/MatchRules.h"
#include "match/jets/weapons/TemplatePoolCollection.h"
#include "match/tutorial/TutorialEvents.h"
#include "match/tutorial/views/ControlSelectionViews.h"
#include "match/tutorial/views/TutorialObjectiveView.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<TutorialController> registered;

/// Position of the lever when the jet is placed at a new position.
static constexpr float HalfThrottle = 0.5f;
static constexpr const char* MusicBank = "bank_music_a";

void TutorialController::Describe(Engine::Fields& fields) {
    fields("playerJetConfig", playerJetConfig)("droneAircraft", droneAircraft);
    fields("playerJetComponent", playerJetComponent)("cameraSystem", cameraSystem)("resetPopup", resetPopup);
    fields("target", target)("tutorialIntroCutscene", tutorialIntroCutscene)("tutorialStepIdle", tutorialStepIdle);
    fields("tutorialFirstRingAnalogStickStep", tutorialFirstRingAnalogStickStep);
    fields("tutorialFirstAirplaneRingApproximation", tutorialFirstAirplaneRingApproximation);
    fields("tutorialSecondRingLeverStep", tutorialSecondRingLeverStep);
    fields("tutorialSecondAirplaneRingApproximation", tutorialSecondAirplaneRingApproximation);
    fields("tutorialAirplaneTargetApproximation", tutorialAirplaneTargetApproximation);
    fields("tutorialTargeting", tutorialTargeting)("tutorialMissileLaunch", tutorialMissileLaunch);
    fields("tutorialMachineGunTargets", tutorialMachineGunTargets)("machineGunDialogStep", machineGunDialogStep);
    fields("tutorialStepEndDialogue", tutorialStepEndDialogue);
    fields("tutorialConsumableAirplaneTargetApproximation", tutorialConsumableAirplaneTargetApproximation);
    fields("tutorialConsumableTargeting", tutorialConsumableTargeting);
    fields("tutorialConsumableSwitchMissile", tutorialConsumableSwitchMissile);
    fields("tutorialConsumableMissileLaunch", tutorialConsumableMissileLaunch);
    fields("tutorialUsingFlare", tutorialUsingFlare);
}

void TutorialController::OnCreate() {
    GameComponent::OnCreate();
    Engine::Audio::Current().LoadBank(MusicBank);
}

void TutorialController::OnDestroy() {
    GameComponent::OnDestroy();
    Engine::Audio::Current().UnloadBank(MusicBank);
}

// Setup

std::vector<TutorialStep*> TutorialController::GetTutorialSteps() {
    // This is the order of the lesson, and the step indexes refer to it. The pointers lead to
    // members, so they hold only while this object stays where it is.
    return {&tutorialIntroCutscene,
            &tutorialStepIdle,
            &tutorialFirstRingAnalogStickStep,
            &tutorialFirstAirplaneRingApproximation,
            &tutorialSecondRingLeverStep,
            &tutorialSecondAirplaneRingApproximation,
            &tutorialAirplaneTargetApproximation,
            &tutorialTargeting,
            &tutorialMissileLaunch,
            &tutorialMachineGunTargets,
            &machineGunDialogStep,
            &tutorialStepEndDialogue};
}

Engine::Task<> TutorialController::Setup(const IAircraftVisualCollection& visuals, const Views& given,
                                         ITutorialViewController& screen) {
    views.emplace(given);
    tutorialVc = &screen;
    Get<Clock>()->SetWaitsForMachine(true);
    GameplayView& hud = views->playerHud;
    for (PlayerHudSubView* part : std::initializer_list<PlayerHudSubView*>{&hud.EnhancementsMenuButton(),
                                                                           &hud.ToastManager(), &hud.MissileName()}) {
        part->SetVisibility(false);
    }
    playerJet = playerJetComponent->Get<SystemsController>();
    tutorialSteps = GetTutorialSteps();
    for (TutorialStep* step : tutorialSteps) step->Setup(hud, *this);
    subscriptions += target->OnDroneDestroyed.Subscribe(
        [this] { TutorialEvents::OfflineOnboardingDestroyedTarget(CurrentStep().analyticsStepName); });
    subscriptions += target->OnWreck.Subscribe([this](Engine::Vector3 place) { ShowWreck(place); });
    auto& name = *target->Get<NameComponent>();
    name.playerName = name.aircraftName = Dravo::LocalizationManager::GetLocalizedString("enemy");
    target->Owner().SetName(name.playerName);

    if (cameraSystem) {
        cameraSystem->jet = playerJetComponent->Get<JetSystemsController>();
        cameraSystem->Initialize(&hud);
        cameraSystem->Owner().SetActive(true);
    }
    co_await InstantiatePlayer(visuals);
    OnMatchStarted();
    hud.SetHudAndSubviewsActive(true);
    tutorialVc->TutorialHud()->Owner().SetActive(true);
    tutorialVc->FadeIn();
    AddStates();
    // Subscribed before the first SetState, so that the first Popup is reported too. OnSetState is
    // raised after the onEnter action, so events sent by that action come before this one.
    subscriptions += tutorialStateMachine.OnSetState.Subscribe([this](TutorialStates state) {
        TutorialEvents::OfflineOnboardingSetState(CurrentStep().analyticsStepName, state);
    });
    TutorialEvents::OfflineOnboardingSetup();
    // The first step begins without a Transition. AddStates must have run by now, or SetState
    // would throw.
    SetState(TutorialStates::Popup);
    running = true;
}

Engine::Task<> TutorialController::InstantiatePlayer(const IAircraftVisualCollection& visuals) {
    const AircraftAttributes& attributes = playerJetConfig.aircraftAttributes;
    GameplayJetData data{.aircraftVisual = &visuals.GetAircraftVisual(playerJetConfig.jetPrefab),
                         .totalAttributes = attributes};
    Engine::Entity& jet = playerJet->Owner();
    jet.Get<JetDataComponent>()->gameplayJetData = data;
    co_await playerJet->Setup(std::move(data));
    co_await InstantiateDrone(visuals);

    jet.Get<TeamComponent>()->team = Team::TeamId2;
    jet.Get<JetHealthSystem>()->ignoreJetCollisions = false;
    jet.Get<JetHealthSystem>()->SetEnabled(true);
    jet.Get<JetBattleZoneSystem>()->Setup(nullptr);
    jet.Get<JetOvertimeSystem>()->Setup(nullptr);
    constexpr int32_t Lives = 999;
    auto& health = *jet.Get<HealthComponent>();
    health.Initialize(attributes.durability, Lives, 0);
    subscriptions += health.OnDestroyed.Subscribe([this](const DamageSource*) { OnPlayerDestroyed(); });
    jet.Get<InputFlushSystem>()->SetEnabled(true);
    jet.Get<MachineGunSystem>()->SetEnabled(false);
}

Engine::Task<> TutorialController::InstantiateDrone(const IAircraftVisualCollection& visuals) {
    const Engine::Ref<Engine::Entity> model =
        co_await visuals.GetAircraftVisual(droneAircraft).NewGameplayModel(target->Owner());
    if (!model) co_return;
    auto look = model->Get<IGameplayAircraftVisuals>();
    look->Setup(target->Owner());
    target->Get<DroneMoveSystem>()->aircraftVisuals = look;
    target->Setup();
    target->DisableDrone();
}

void TutorialController::AddStates() {
    using enum TutorialStates;
    tutorialStateMachine.AddState(Transition, [this] { OnEnterTransition(); }, {});
    tutorialStateMachine.AddState(
        Popup, [this] { OnEnterPopup(); },
        [this] {
            // A step without a dialog moves on at the next update. OnEnterPopup can't do this
            // itself, because the outer SetState would then overwrite Start with Popup. With a
            // dialog, closing it leads on instead.
            if (!CurrentStep().showPopup) SetState(Start);
        });
    tutorialStateMachine.AddState(Start, [this] { OnEnterStart(); }, [this] { SetState(TutorialStates::Step); });
    tutorialStateMachine.AddState(TutorialStates::Step, {}, [this] { OnUpdateStep(); });
    tutorialStateMachine.AddState(Finish, {}, [this] { OnUpdateFinish(); });
    tutorialStateMachine.AddState(TutorialStates::EndTutorial, [this] { OnEnterEndTutorial(); }, {});
    tutorialStateMachine.AddState(Idle, {}, {});
}

void TutorialController::OnFrame() {
    // Until running is set, the steps and states may not be there yet. At a time scale of 0 the
    // current step gets no Update either.
    if (running && GetWorld().Time().Scale() > 0) tutorialStateMachine.UpdateState();
}

// States

void TutorialController::OnEnterTransition() {
    constexpr float ShortWait = 0.3f;
    auto next = Planned([this] { SetState(TutorialStates::Popup); });
    // A step with this flag begins after 0.3 seconds without a fade. OnEnterPopup clears the flag,
    // because it still has to read it.
    if (CurrentStep().avoidFirstTransition) return DelayCallback(std::move(next), ShortWait);
    tutorialVc->FadeAnimation(std::move(next));
}

void TutorialController::OnEnterPopup() {
    TutorialStep& step = Step();
    views->objective.SetObjectiveText(step.objective);
    tutorialVc->SetSkipEnabled(skipable);
    views->pictureInPicture.View()->Owner().SetActive(false);
    if (step.checkpoint) {
        currentCheckpointIndex = currentStepIndex;
        views->objective.SetNumberOfSteps(CountNumberOfStepsUntilNextCheckpoint(currentStepIndex));
    }
    // Counted from the checkpoint, which must be up to date by now: with the checkpoint at index
    // 2, the step at index 4 is passed on as 2.
    views->objective.SetCurrentStep(currentStepIndex - currentCheckpointIndex);
    // The exchange clears the flag, so OnEnterPopupState is left out only once. When the section
    // starts again, the step is entered in full.
    if (!std::exchange(step.avoidFirstTransition, false)) step.OnEnterPopupState();
    if (step.showPopup) Say(step);
}

void TutorialController::Say(const TutorialStep& step) {
    SetSystemsPause(true);
    std::vector<std::string> messages;
    // On the first pass through a section skipable is false, so these messages introduce only a
    // section that starts again.
    if (skipable && step.checkpoint) messages = resetPopup.popupStrings;
    messages.insert(messages.end(), step.uiState.popupStrings.begin(), step.uiState.popupStrings.end());
    // The callback must not run before SetState(Popup) has returned: the state would fall back to
    // Popup, and with showPopup set its update wouldn't lead on. If the player crashes or skips
    // while the dialog is open, a newer plan makes this one do nothing.
    tutorialVc->CreateDialogPopup(messages, Planned([this] {
                                      views->playerHud.FadeHudTo(1);
                                      SetState(TutorialStates::Start);
                                  }));
    views->playerHud.FadeHudTo(0);
    views->playerHud.ResetAnalogStick();
}

void TutorialController::OnEnterStart() {
    // The pause is lifted first, so that a pause set by the step's own OnEnterStartState stays in
    // force.
    SetSystemsPause(false);
    tutorialVc->SetSkipEnabled(skipable);
    views->pictureInPicture.View()->Owner().SetActive(true);
    Step().OnEnterStartState();
    TutorialEvents::OfflineOnboardingStepBegin(CurrentStep().analyticsStepName);
}

void TutorialController::OnUpdateStep() {
    TutorialStep& step = Step();
    step.Update(GetWorld().Time().Delta());
    // Checked before the sanity check, so a step that is finished and fails in the same frame
    // counts as completed.
    if (step.IsFinished()) {
        TutorialEvents::OfflineOnboardingStepCompleted(step.analyticsStepName);
        step.CleanUp();
        // With 12 steps, finishing index 11 ends the lesson. The index stays at 11, which keeps
        // CurrentStep valid.
        if (currentStepIndex + 1 == int(tutorialSteps.size())) return SetState(TutorialStates::EndTutorial);
        // From here on CurrentStep is the next step, so OnUpdateFinish tests that one, and the
        // event for Finish carries its name.
        ++currentStepIndex;
        SetState(TutorialStates::Finish);
    } else if (!step.SanityCheck()) {
        step.CleanUp();
        ++timesSanityCheckFailed;
        ResetTutorialToLastCheckpoint();
        TutorialEvents::OfflineOnboardingSanityCheckFailed(step.analyticsStepName, timesSanityCheckFailed);
        SetState(TutorialStates::Idle);
    }
}

void TutorialController::OnUpdateFinish() {
    if (!CurrentStep().checkpoint) return SetState(TutorialStates::Popup);
    skipable = false;
    SetState(TutorialStates::Transition);
}

void TutorialController::OnEnterEndTutorial() {
    SetSystemsPause(false);  // the player may have skipped the last part during a dialogue
    skipable = false;
    tutorialVc->SetSkipEnabled(false);
    views->playerHud.FadeHudTo(0);
    EndTutorial();
}

void TutorialController::EndTutorial() {
    constexpr uint32_t LessonOver = AudioEvents::StopMusicGameplayA, Fanfare = AudioEvents::CinDefendersVictoryStart;
    auto& pilot = *playerJet->Get<JetAISystem>();
    pilot.gamemodeKey = "payload";
    pilot.SetEnabled(true);
    OnMatchEnded();
    AudioManager::SendAudioEvent(LessonOver);
    AudioManager::SendAudioEvent(Fanfare);
}

int TutorialController::CountNumberOfStepsUntilNextCheckpoint(int startingIndex) const {
    // The starting step counts too. With checkpoints at 2 and 6, counting from 2 gives 4, for the
    // steps 2 to 5. In the last section, the end of the list stops the count.
    int count = 1;
    while (size_t(startingIndex + count) < tutorialSteps.size() &&
           !tutorialSteps[size_t(startingIndex + count)]->checkpoint) {
        ++count;
    }
    return count;
}

// Failures

TutorialController::Action TutorialController::Planned(Action action) {
    // Each call takes a new number, and the action runs only while that number is the latest. If a
    // dialog holds 5 and a crash then takes 6, closing the dialog does nothing. The action may
    // call Planned itself, since the check is over by then.
    return [this, mine = ++plan, action = std::move(action)] {
        if (mine == plan) action();
    };
}

void TutorialController::OnPlayerDestroyed() {
    constexpr float LookAtWreck = 2;
    playerJet->Get<JetHealthSystem>()->Kill();
    playerJet->Get<TargetComponent>()->SetCurrentTarget(nullptr);  // otherwise the HUD would lock on to it again
    // After the lesson, a bot flies the jet.
    if (State() == TutorialStates::Idle || State() == TutorialStates::EndTutorial) return;
    ++timesPlayerDied;
    TutorialEvents::OfflineOnboardingPlayerDied(CurrentStep().analyticsStepName, timesPlayerDied);
    SetState(TutorialStates::Idle);
    // The HUD returns after the pilot's next words.
    views->playerHud.FadeHudTo(0);
    auto again = [this] {
        Step().CleanUp();
        ResetTutorialToLastCheckpoint();
    };
    DelayCallback(Planned(again), LookAtWreck);
}

void TutorialController::ShowWreck(Engine::Vector3 place) {
    IBrokenJet* wreck = TemplatePoolCollection::Current().BrokenJet().Get();
    if (!wreck) return;
    Engine::Entity& entity = dynamic_cast<Engine::Component&>(*wreck).Owner();
    // Place and velocity are set before the wreck is switched on, because one from the pool may
    // still have those of its last use.
    entity.SetPosition(place);
    wreck->SetVelocity({});
    entity.SetActive(true);
}

void TutorialController::ResetTutorialToLastCheckpoint() {
    // The search includes the current step, so a checkpoint restarts itself. With checkpoints at 2
    // and 6, a failure at 5 goes back to 2. Without any checkpoint it ends at 0.
    int checkpoint = currentStepIndex;
    while (checkpoint > 0 && !tutorialSteps[size_t(checkpoint)]->checkpoint) --checkpoint;
    // Takes effect at the next OnEnterPopup, which enables the skip button and adds the messages
    // of resetPopup.
    skipable = true;
    SetState(TutorialStates::Idle);
    tutorialVc->FadeAnimation(Planned([this, checkpoint] { ResetToTutorialStep(checkpoint); }));
}

void TutorialController::SkipToNextCheckpoint() {
    if (State() == TutorialStates::EndTutorial) return;
    TutorialEvents::OfflineOnboardingSkipStep(CurrentStep().analyticsStepName);
    // The search begins after the current step, so skipping at a checkpoint leaves its whole
    // section out. With checkpoints at 2 and 6, skipping at 2 or at 5 leads to 6. If none is left,
    // next ends up as the number of steps.
    int next = currentStepIndex + 1;
    while (size_t(next) < tutorialSteps.size() && !tutorialSteps[size_t(next)]->checkpoint) ++next;
    skipable = false;
    tutorialVc->SetSkipEnabled(false);
    SetState(TutorialStates::Idle);
    // Replaces a restart or a dialog's callback that is still pending. The index hasn't changed
    // yet, so Step() is the step that was skipped.
    tutorialVc->FadeAnimation(Planned([this, next] {
        Step().CleanUp();
        if (size_t(next) < tutorialSteps.size()) return ResetToTutorialStep(next);
        FlyAgain();
        SetState(TutorialStates::EndTutorial);
    }));
}

void TutorialController::FlyAgain() {
    playerJet->Get<JetHealthSystem>()->Revive(0);
    // There is no later step to jump to, so the first step of the skipped section is entered once
    // more for what its OnEnterPopupState does. CleanUp follows at once, because the step won't be
    // run.
    TutorialStep& section = *tutorialSteps[size_t(currentCheckpointIndex)];
    section.OnEnterPopupState();
    section.CleanUp();
}

void TutorialController::ResetToTutorialStep(int targetCheckpointIndex) {
    playerJet->Get<JetHealthSystem>()->Revive(0);
    views->playerHud.SetLeverValue(HalfThrottle);
    // Done before the loop, so that a replayed step that enables the drone has the last word.
    target->DisableDrone();
    // Earlier steps are entered and cleaned up again, without Update or dialogs, so that their
    // lasting effects are in place. For a target of 6 these are the steps 0 to 5. These methods
    // must therefore bear being called more than once.
    for (int i = 0; i < targetCheckpointIndex; ++i) {
        TutorialStep& step = *tutorialSteps[size_t(i)];
        step.OnEnterPopupState();
        step.OnEnterStartState();
        step.CleanUp();
    }
    currentStepIndex = targetCheckpointIndex;
    SetState(TutorialStates::Popup);
}

// ITutorialController

void TutorialController::SetSystemsPause(bool isPaused) {
    // During the pause, the player needed the mouse for buttons, so it mustn't steer now.
    if (!isPaused && Get<Clock>()->IsPaused()) views->playerHud.LetGoOfMouse();
    // The clock is switched after the check above, which needs its old state.
    for (SystemsController* jet : ComponentsContainer<SystemsController>::ListIterator()) jet->SetPause(isPaused);
    Get<Clock>()->SetPause(isPaused);
}

void TutorialController::DelayCallback(Action callback, float delay) {
    if (callback) Engine::CallLater(*this, delay, std::move(callback));
}

void TutorialController::TeleportPlayer(const Engine::Entity& newTransform) {
    Engine::Entity& jet = playerJet->Owner();
    jet.SetPlace(newTransform.Position(), Engine::Quaternion::LookRotation(newTransform.Forward()));
    views->playerHud.SetLeverValue(HalfThrottle);
    // Buffered input, velocity, camera and movement still belong to the old place and would
    // otherwise carry over to the new one.
    jet.Get<InputComponent>()->ResetBuffer();
    jet.Get<PhysicsSystem>()->ResetVelocity();
    jet.Get<CameraComponent>()->Reset();
    jet.Get<BasicMoveComponent>()->Reset();
    if (auto moving = jet.Get<AnimationSystem>()) moving->SystemUpdate();
    if (cameraSystem) cameraSystem->UpdatePosition(Clock::DeltaTime);
}

}  // namespace Stratolance::Match
