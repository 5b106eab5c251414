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

/// The screen of the lesson, as the lesson sees it.
class ITutorialViewController {
public:
    using Action = std::function<void()>;

    virtual ~ITutorialViewController() = default;
    virtual GameplayView* TutorialHud() const = 0;
    /// Says something, line by line; then calls back.
    virtual void CreateDialogPopup(const std::vector<std::string>& messages, Action onDialogClosed) = 0;
    virtual void SetSkipEnabled(bool enabled) = 0;
    /// Uncovers the screen.
    virtual void FadeIn() = 0;
    /// Covers the screen, calls back, and uncovers it again.
    virtual void FadeAnimation(Action callback) = 0;
};

struct TutorialPlayerJetConfig {
    /// Id of the aircraft.
    std::string jetPrefab = "dart";
    AircraftAttributes aircraftAttributes;
    void Describe(Engine::Fields& fields) { fields("JetPrefab", jetPrefab)("AircraftAttributes", aircraftAttributes); }
};

/// The flying lesson: one jet, one drone, and one step after another. Who fails begins the section again, and may skip
/// it from then on. Beside the match clock of its scene; it does nothing until the screen calls Setup.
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
    /// Begins. All of it has to outlive the lesson.
    Engine::Task<> Setup(const IAircraftVisualCollection& aircraftVisualCollection, const Views& views,
                         ITutorialViewController& tutorialVc);
    /// The player has had enough of this section.
    void SkipToNextCheckpoint();

    Match::PlayerJetComponent& PlayerJetComponent() const { return *playerJetComponent; }
    bool IsRunning() const { return running; }
    /// While it runs.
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

    // Set-up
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
    /// When he skips the last section: his jet may have fallen, or be about to.
    void FlyAgain();
    void ResetToTutorialStep(int targetCheckpointIndex);
    /// What is planned now replaces what was planned before: that does nothing any more.
    Action Planned(Action action);

    int CountNumberOfStepsUntilNextCheckpoint(int startingIndex) const;
    TutorialStep& Step() const { return *tutorialSteps[size_t(currentStepIndex)]; }
    void SetState(TutorialStates state) { tutorialStateMachine.SetState(state); }

    // Of the scene
    TutorialPlayerJetConfig playerJetConfig;
    std::string droneAircraft = "wasp";
    Engine::Ref<Match::PlayerJetComponent> playerJetComponent;
    Engine::Ref<CameraSystem> cameraSystem;
    /// Said first when a section begins again.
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
    // For a longer lesson
    TutorialAirplaneTargetApproximation tutorialConsumableAirplaneTargetApproximation;
    TutorialTargeting tutorialConsumableTargeting;
    TutorialSwitchMissile tutorialConsumableSwitchMissile;
    TutorialMissileLaunch tutorialConsumableMissileLaunch;
    TutorialUsingFlare tutorialUsingFlare;

    // Of the screen
    std::optional<Views> views;
    ITutorialViewController* tutorialVc = nullptr;

    Engine::Ref<SystemsController> playerJet;
    TutorialStateMachine tutorialStateMachine;
    std::vector<TutorialStep*> tutorialSteps;
    int timesPlayerDied = 0, timesSanityCheckFailed = 0;
    /// Since a failure, until the next section.
    bool skipable = false;
    int currentStepIndex = 0, currentCheckpointIndex = 0;
    bool running = false;
    int plan = 0;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
