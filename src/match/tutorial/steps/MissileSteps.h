#pragma once

#include "data/match/MissileData.h"
#include "match/jets/health/DroneHealthSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/tutorial/TutorialStep.h"

namespace Stratolance::Match {

/// What has become of the missiles that the player was to fire: one that hits is enough, and he may miss as long as
/// another one still flies.
class MissileShots {
public:
    void Begin();
    void HandleShot() { ++missilesShot; }
    /// Nobody hears how a missile ends that was launched without a target: it has missed from the beginning.
    void HandleLaunch(const MissileComponent& missile, ITutorialController& controller);
    void HandleHit(ITutorialController& controller);
    void HandleMissed(ITutorialController& controller);
    bool Finished() const { return finished; }
    bool Missed() const { return missedShot; }

private:
    bool missedShot = false, finished = false, missileHit = false;
    /// In flight.
    int missilesShot = 0;
    /// What is told of an earlier one no longer counts.
    int attempt = 0;
};

/// Fires a missile at the drone.
class TutorialMissileLaunch final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterStartState() override;
    void CleanUp() override;
    bool IsFinished() const override { return shots.Finished(); }
    bool SanityCheck() const override { return !shots.Missed(); }

private:
    /// A later step needs the drone.
    bool invencibleDrone = false;
    bool disableAtTheEnd = false;
    Engine::Ref<JetMissileSystem> jetMissileSystem;
    Engine::Ref<DroneHealthSystem> droneTarget;
    MissileShots shots;
    Engine::Subscriptions subscriptions;
};

/// The same with a better one.
class TutoriaBufflMissileLaunch final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterStartState() override;
    void CleanUp() override;
    bool IsFinished() const override { return shots.Finished(); }
    bool SanityCheck() const override { return !shots.Missed(); }

private:
    Engine::Ref<JetMissileSystem> jetMissileSystem;
    Engine::Ref<DroneHealthSystem> droneTarget;
    MissileShots shots;
    Engine::Subscriptions subscriptions;
};

/// Chooses the stronger missile, of which the player gets one.
class TutorialSwitchMissile final : public TutorialStep {
public:
    static constexpr std::string_view MissileStrongId = "missile_strong";

    void Describe(Engine::Fields& fields) override;
    void OnEnterStartState() override;
    void CleanUp() override;
    bool IsFinished() const override { return finished; }

private:
    void GiveMissile();

    Engine::Ref<MissileReloadComponent> missileReloadComponent;
    bool finished = false;
    Engine::Subscription switched;
};

/// Base of the steps in which a missile comes for the player.
class TutorialIncomingMissile : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterPopupState() override;
    void CleanUp() override { subscriptions.Clear(); }
    bool IsFinished() const override { return avoidedMissile; }
    bool SanityCheck() const override { return !missileHit; }

protected:
    void Launch(Engine::Vector3 from);

    Engine::Ref<TargetableComponent> playerTargeteableComponent;
    Engine::Subscriptions subscriptions;

private:
    Missile tutorialMissile;
    Engine::Ref<Engine::Entity> playerInitialPosition;
    Engine::Ref<MissileComponent> missileComponent;
    bool missileHit = false, avoidedMissile = false;
};

/// Turns away from it.
class TutorialEvadeMissile final : public TutorialIncomingMissile {
public:
    void OnEnterStartState() override;
};

/// Drops a flare.
class TutorialUsingFlare final : public TutorialIncomingMissile {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterStartState() override;
    void Update(float deltaTime) override;
    void CleanUp() override;

private:
    Engine::Routine ShowFlareButton();

    Engine::Ref<Engine::Entity> missileInitialPosition;
    Engine::Ref<CountermeasureComponent> playerCountermeasureComponent;
    bool paused = false;
    Engine::RoutineHandle hintRoutine;
};

}  // namespace Stratolance::Match
