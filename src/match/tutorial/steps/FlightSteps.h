#pragma once

#include "match/control/rings/RingSystem.h"
#include "match/jets/weapons/AutoShootSystem.h"
#include "match/tutorial/GhostJet.h"
#include "match/tutorial/TutorialStep.h"

namespace Stratolance::Match {

class DroneHealthSystem;

/// Teaches the stick. First asks whether the player wants inverted controls.
class TutorialFirstRingAnalogStickStep final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterPopupState() override;
    void OnEnterStartState() override;
    void Update(float deltaTime) override;
    void CleanUp() override;
    bool IsFinished() const override { return hasMoved; }

private:
    void SetupAnalogStickStep(bool isInverted);

    Engine::Ref<RingComponent> firstTutorialRing;
    Engine::Ref<InputComponent> inputComponent;
    Engine::Ref<Engine::Entity> playerJetInitialPosition;
    Engine::Ref<AutoShootSystem> playerAutoShootSystem;
    bool hasMoved = false, shownPopup = false, showsHint = false;
    /// Seconds for which the hint has been visible.
    float secondsShown = 0;
};

/// The player has to fly through a ring.
class TutorialAirplaneRingApproximation final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterStartState() override;
    void CleanUp() override;
    bool IsFinished() const override { return finished; }
    bool SanityCheck() const override;

private:
    /// The step fails if the player is farther from the ring than this, in metres.
    float maxDistanceToRing = 3000;
    Engine::Ref<PlayerJetComponent> playerJetComponent;
    Engine::Ref<RingComponent> ringComponent;
    bool finished = false, playerMissed = false;
    Engine::Subscriptions subscriptions;
};

/// Teaches the throttle lever.
class TutorialSecondRingLeverStep final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterPopupState() override;
    void OnEnterStartState() override;
    void Update(float deltaTime) override;
    void CleanUp() override;
    bool IsFinished() const override { return hasMoved; }

private:
    Engine::Routine ShowLever();

    Engine::Ref<RingComponent> secondTutorialRing;
    Engine::Ref<InputComponent> inputComponent;
    Engine::Ref<Engine::Entity> playerJetInitialPosition;
    Engine::Ref<AutoShootSystem> playerAutoShootSystem;
    bool showingOverlay = false, hasMoved = false;
    Engine::RoutineHandle hintRoutine;
};

/// Repeats the stick lesson for players who have chosen the advanced controls.
class TutorialAdvancedAnalogStickStep final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterStartState() override;
    void Update(float deltaTime) override;
    void CleanUp() override { HideHint(); }
    bool IsFinished() const override { return hasMoved; }

private:
    Engine::Ref<InputComponent> inputComponent;
    bool hasMoved = false;
};

/// The player flies freely for some seconds.
class TutorialAirplaneControl final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterStartState() override;
    void Update(float deltaTime) override;
    void CleanUp() override;
    bool IsFinished() const override { return idleTime >= idleTimeLimit; }

private:
    /// Seconds.
    float idleTimeLimit = 5;
    Engine::Ref<DroneHealthSystem> movementTutorialDrone;
    Engine::Ref<InputComponent> inputComponent;
    bool hasMoved = false;
    float idleTime = 0;
};

/// The player has to switch the control scheme during the flight.
class TutorialSwitchControls final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterPopupState() override;
    void OnEnterStartState() override;
    void CleanUp() override;
    bool IsFinished() const override { return finished; }

private:
    bool finished = false;
    Engine::Ref<Engine::Entity> playerJetInitialPosition;
    Engine::Ref<RingComponent> ringComponent;
    Engine::Subscription controlsChanged;
};

/// The player has to bank the jet by tilting their phone, as a ghost jet demonstrates.
class TutorialTurnPhone final : public TutorialStep {
public:
    /// Seconds for which the player has to hold the bank angle.
    static constexpr float FinishTimerLimit = 1;

    void Describe(Engine::Fields& fields) override;
    void OnEnterStartState() override;
    void Update(float deltaTime) override;
    void CleanUp() override;
    bool IsFinished() const override { return finished; }
    bool SanityCheck() const override { return !playerMissed; }

private:
    Engine::Ref<RingComponent> ringComponent;
    Engine::Ref<InputComponent> inputComponent;
    Engine::Ref<GhostJet> ghostJet;
    Engine::Ref<JetSystemsController> playerSystemsController;
    bool finished = false, rotatingJet = false, playerMissed = false;
    float finishTimer = 0;
    Engine::Subscription missed;
};

}  // namespace Stratolance::Match
