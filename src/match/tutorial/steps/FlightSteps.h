#pragma once

#include "match/control/rings/RingSystem.h"
#include "match/jets/weapons/AutoShootSystem.h"
#include "match/tutorial/GhostJet.h"
#include "match/tutorial/TutorialStep.h"

namespace Stratolance::Match {

class DroneHealthSystem;

/// The stick steers. Asks first which way up is.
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
    bool hasMoved = false, shownPopup = false, showsHint = false, hasAnswered = false;
    /// Of the hint.
    float secondsShown = 0;
};

/// Through a ring.
class TutorialAirplaneRingApproximation final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterStartState() override;
    void CleanUp() override;
    bool IsFinished() const override { return finished; }
    bool SanityCheck() const override;

private:
    /// Metres at which he is lost.
    float maxDistanceToRing = 3000;
    Engine::Ref<PlayerJetComponent> playerJetComponent;
    Engine::Ref<RingComponent> ringComponent;
    bool finished = false, playerMissed = false;
    Engine::Subscriptions subscriptions;
};

/// The lever makes it faster.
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

/// The stick again, for who has chosen the advanced controls.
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

/// Flies about for a while.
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

/// Changes the control scheme in flight.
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

/// Banks the jet by tilting the phone, as a ghost shows it.
class TutorialTurnPhone final : public TutorialStep {
public:
    /// Seconds for which the bank is held.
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
