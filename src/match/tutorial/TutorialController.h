#pragma once

#include "data/aircraft/AircraftAttributes.h"
#include "match/jets/player/CameraSystem.h"
#include "match/tutorial/TutorialStateMachine.h"
#include "match/tutorial/steps/FlightSteps.h"
#include "match/tutorial/steps/MissileSteps.h"
#include "match/tutorial/steps/OpeningSteps.h"
#include "match/tutorial/steps/TargetSteps.h"

namespace Stratolance::Match {

class PictureInPictureViewController;

/// The functions of the tutorial's screen that the TutorialController uses.
class ITutorialViewController {
public:
    using Action = std::function<void()>;

    virtual ~ITutorialViewController() = default;
    virtual GameplayView* TutorialHud() const = 0;
    /// Shows the messages one after the other, then calls onDialogClosed. Replaces a dialog that is still open.
    virtual void CreateDialogPopup(const std::vector<std::string>& messages, Action onDialogClosed) = 0;
    virtual void SetSkipEnabled(bool enabled) = 0;
    /// Fades the screen in from black.
    virtual void FadeIn() = 0;
    /// Fades the screen to black, calls callback, and fades in again.
    virtual void FadeAnimation(Action callback) = 0;
};

struct TutorialPlayerJetConfig {
    /// Id of the player's aircraft.
    std::string jetPrefab = "dart";
    AircraftAttributes aircraftAttributes;
    void Describe(Engine::Fields& fields) { fields("JetPrefab", jetPrefab)("AircraftAttributes", aircraftAttributes); }
};

/// Runs the flying lesson: a sequence of steps with the player's jet and one drone. After a failure, the current
/// section starts again and can be skipped. Must be on the entity of the scene's match clock. Does nothing until the
/// screen calls Setup.
class TutorialController final : public GameComponent<TutorialController>, public ITutorialController {
public:
    Engine::Event<> OnMatchStarted, OnMatchEnded;

    struct Views {
        Match::TutorialOverlayViewController& overlay;
        Match::TutorialObjectiveViewController& objective;
        Match::TutorialGyroViewController& gyro;
        Match::ControlTypeSelectionViewController& controlType;
        Match::ControlOrientationSelectionViewController& controlOrientation;
        Match::TutorialLockMissileViewController& lockMissile;
        PictureInPictureViewController& pictureInPicture;
        GameplayView& playerHud;
    };
    /// Starts the lesson. All arguments must outlive it.
    Engine::Task<> Setup(const IAircraftVisualCollection& aircraftVisualCollection, const Views& views,
                         ITutorialViewController& tutorialVc);
    /// Skips the rest of the current section. The screen calls it when the player presses the skip button.
    void SkipToNextCheckpoint();

    Match::PlayerJetComponent& PlayerJetComponent() const { return *playerJetComponent; }
    bool IsRunning() const { return running; }
    /// The current step. Valid only while the lesson is running.
    const TutorialStep& CurrentStep() const { return *tutorialSteps[size_t(currentStepIndex)]; }
    int CurrentStepIndex() const { return currentStepIndex; }
    TutorialStates State() const { return tutorialStateMachine.CurrentState(); }

    // ITutorialController
    Match::TutorialOverlayViewController& TutorialOverlayViewController() const override { return views->overlay; }
    Match::TutorialObjectiveViewController& TutorialObjectiveViewController() const override {
        return views->objective;
    }
    Match::TutorialGyroViewController& TutorialGyroViewController() const override { return views->gyro; }
    Match::ControlTypeSelectionViewController& ControlTypeSelectionViewController() const override {
        return views->controlType;
    }
    Match::ControlOrientationSelectionViewController& ControlOrientationSelectionViewController() const override {
        return views->controlOrientation;
    }
    Match::TutorialLockMissileViewController& TutorialLockMissileViewController() const override {
        return views->lockMissile;
    }
    void SetSystemsPause(bool isPaused) override;
    void DelayCallback(std::function<void()> callback, float delay) override;
    void TeleportPlayer(const Engine::Entity& newTransform) override;
    Engine::RoutineHandle StartControllerCoroutine(Engine::Routine routine) override {
        return StartRoutine(std::move(routine));
    }
    void StopControllerCoroutine(Engine::RoutineHandle& routine) override { StopRoutine(routine); }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    using Action = std::function<void()>;

    // Setup
    std::vector<TutorialStep*> GetTutorialSteps();
    Engine::Task<> InstantiatePlayer(const IAircraftVisualCollection& visuals);
    Engine::Task<> InstantiateDrone(const IAircraftVisualCollection& visuals);
    void AddStates();

    // States
    void OnEnterTransition();
    void OnEnterPopup();
    void Say(const TutorialStep& step);
    void OnEnterStart();
    void OnUpdateStep();
    void OnUpdateFinish();
    void OnEnterEndTutorial();
    void EndTutorial();

    // Failures
    void OnPlayerDestroyed();
    void ShowWreck(Engine::Vector3 place);
    void ResetTutorialToLastCheckpoint();
    /// Revives the jet after the last section was skipped, because it may have crashed or be about to.
    void FlyAgain();
    void ResetToTutorialStep(int targetCheckpointIndex);
    /// Wraps an action so that it does nothing if Planned was called again in the meantime. Keeps delayed callbacks of
    /// an earlier state from running.
    Action Planned(Action action);

    int CountNumberOfStepsUntilNextCheckpoint(int startingIndex) const;
    TutorialStep& Step() const { return *tutorialSteps[size_t(currentStepIndex)]; }
    void SetState(TutorialStates state) { tutorialStateMachine.SetState(state); }

    // Set in the scene's file
    TutorialPlayerJetConfig playerJetConfig;
    std::string droneAircraft = "wasp";
    Engine::Ref<Match::PlayerJetComponent> playerJetComponent;
    Engine::Ref<CameraSystem> cameraSystem;
    /// Messages that are shown first when a section starts again.
    TutorialUiInfo resetPopup;
    Engine::Ref<DroneHealthSystem> target;

    TutorialIntroCutscene tutorialIntroCutscene;
    TutorialStepIdle tutorialStepIdle;
    TutorialFirstRingAnalogStickStep tutorialFirstRingAnalogStickStep;
    TutorialAirplaneRingApproximation tutorialFirstAirplaneRingApproximation, tutorialSecondAirplaneRingApproximation;
    TutorialSecondRingLeverStep tutorialSecondRingLeverStep;
    TutorialAirplaneTargetApproximation tutorialAirplaneTargetApproximation;
    TutorialTargeting tutorialTargeting;
    TutorialMissileLaunch tutorialMissileLaunch;
    TutorialMachineGunTargets tutorialMachineGunTargets;
    TutorialDialogStep machineGunDialogStep;
    TutorialStepEndDialogue tutorialStepEndDialogue;
    // Steps that the current lesson doesn't use
    TutorialAirplaneTargetApproximation tutorialConsumableAirplaneTargetApproximation;
    TutorialTargeting tutorialConsumableTargeting;
    TutorialSwitchMissile tutorialConsumableSwitchMissile;
    TutorialMissileLaunch tutorialConsumableMissileLaunch;
    TutorialUsingFlare tutorialUsingFlare;

    // Provided by the screen
    std::optional<Views> views;
    ITutorialViewController* tutorialVc = nullptr;

    Engine::Ref<SystemsController> playerJet;
    TutorialStateMachine tutorialStateMachine;
    std::vector<TutorialStep*> tutorialSteps;
    int timesPlayerDied = 0, timesSanityCheckFailed = 0;
    /// True from a failure until the next section starts.
    bool skipable = false;
    int currentStepIndex = 0, currentCheckpointIndex = 0;
    bool running = false;
    int plan = 0;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
