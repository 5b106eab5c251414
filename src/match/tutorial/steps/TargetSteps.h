#pragma once

#include "match/jets/flight/DroneMoveSystem.h"
#include "match/jets/health/DroneHealthSystem.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/weapons/AutoShootSystem.h"
#include "match/tutorial/GhostJet.h"
#include "match/tutorial/TutorialStep.h"

namespace Stratolance::Match {

/// The player has to get close to the drone.
class TutorialAirplaneTargetApproximation final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterPopupState() override;
    void OnEnterStartState() override;
    bool IsFinished() const override { return DistanceToDrone() <= reachDistance; }
    bool SanityCheck() const override { return DistanceToDrone() < maxDistanceFromTarget; }

private:
    float DistanceToDrone() const;

    // Metres
    float maxDistanceFromTarget = 3000, reachDistance = 500;
    Engine::Ref<Engine::Entity> droneInitialPosition, playerJetInitialPosition;
    Engine::Ref<DroneHealthSystem> droneTarget;
    Engine::Ref<DroneMoveSystem> droneMoveSystem;
    Engine::Ref<TargetableComponent> droneTargetableComponent;
    Engine::Ref<PlayerJetComponent> playerJet;
    Engine::Ref<AutoShootSystem> playerAutoShootSystem;
};

/// The player has to keep the drone in sight until the missiles have locked on.
class TutorialTargeting final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterStartState() override;
    void CleanUp() override;
    bool IsFinished() const override;
    bool SanityCheck() const override;

private:
    void SetupStep();

    Engine::Ref<DroneHealthSystem> droneTarget;
    /// Section of the configuration with the data of the jet's weapons.
    std::string jetWeaponData = "WeaponsPlayer";
    Engine::Ref<TargetComponent> playerTargetComponent;
    Engine::Ref<AutoShootSystem> playerAutoShootSystem;
};

/// The player has to shoot down the drone with the gun, which fires automatically.
class TutorialMachineGunTargets final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterPopupState() override;
    void OnEnterStartState() override;
    void Update(float deltaTime) override;
    void CleanUp() override;
    bool IsFinished() const override { return finishedTimer > 2; }
    bool SanityCheck() const override;

private:
    float maxDistanceToTarget = 3000;
    Engine::Ref<TargetableComponent> droneTargetableComponent;
    Engine::Ref<DroneHealthSystem> target;
    Engine::Ref<DroneMoveSystem> targetMoveSystem;
    Engine::Ref<Engine::Entity> droneInitialPos, playerJetInitialPosBasic, playerJetInitialPosAdvanced;
    Engine::Ref<TargetComponent> playerTargetComponent;
    Engine::Ref<AutoShootSystem> playerAutoShootSystem;
    Engine::Ref<JetSystemsController> playerJet;
    bool destroyedTargets = false;
    float finishedTimer = 0;
};

/// The player has to shoot down the drone with the gun button.
class TutorialMachineGunShoot final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterStartState() override;
    void Update(float deltaTime) override;
    void CleanUp() override;
    bool IsFinished() const override { return finished; }
    bool SanityCheck() const override;

private:
    float maxDistanceToTarget = 3000;
    Engine::Ref<JetSystemsController> playerJet;
    Engine::Ref<InputComponent> playerInputComponent;
    Engine::Ref<DroneHealthSystem> target;
    Engine::Ref<GhostJet> ghostJet;
    bool shootStep = false, destroyedTargets = false, finished = false;
};

}  // namespace Stratolance::Match
