#pragma once

#include "data/match/MissileData.h"
#include "match/jets/health/DroneHealthSystem.h"
#include "match/jets/weapons/JetMissileSystem.h"
#include "match/tutorial/TutorialStep.h"

namespace Stratolance::Match {

/// Tracks the missiles that the player fires in a step. One hit is enough, and the step fails only when all missiles
/// have missed.
class MissileShots {
public:
    void Begin();
    void HandleShot() { ++missilesShot; }
    /// Counts a launched missile. A missile without a target is treated as a miss at once, because no event reports its
    /// end.
    void HandleLaunch(const MissileComponent& missile, ITutorialController& controller);
    void HandleHit(ITutorialController& controller);
    void HandleMissed(ITutorialController& controller);
    bool Finished() const { return finished; }
    bool Missed() const { return missedShot; }

private:
    bool missedShot = false, finished = false, missileHit = false;
    /// Number of missiles in flight.
    int missilesShot = 0;
    /// Number of the current attempt. Delayed callbacks of earlier attempts are ignored.
    int attempt = 0;
};

/// The player has to fire a missile at the drone.
class TutorialMissileLaunch final : public TutorialStep {
public:
    void Describe(Engine::Fields& fields) override;
    void OnEnterStartState() override;
    void CleanUp() override;
    bool IsFinished() const override { return shots.Finished(); }
    bool SanityCheck() const override { return !shots.Missed(); }

private:
    /// True if the drone must survive for a later step.
    bool invencibleDrone = false;
    bool disableAtTheEnd = false;
    Engine::Ref<JetMissileSystem> jetMissileSystem;
    Engine::Ref<DroneHealthSystem> droneTarget;
    MissileShots shots;
    Engine::Subscriptions subscriptions;
};

/// Like TutorialMissileLaunch, with a stronger missile.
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

/// The player has to select the stronger missile. The step gives them one.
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

/// Base class of steps in which a missile attacks the player.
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

/// The player has to evade the missile by turning.
class TutorialEvadeMissile final : public TutorialIncomingMissile {
public:
    void OnEnterStartState() override;
};

/// The player has to deflect the missile with a flare.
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
