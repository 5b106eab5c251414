#pragma once

#include <string>

#include "data/match/EnemyBehaviourData.h"
#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/IShip.h"
#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/state/WeaponComponents.h"

namespace Stratolance {
class CountermeasureData;
}

namespace Stratolance::Match {

enum class JetAIStateType : int32_t {
    /// Flies straight ahead for a while.
    WarmUp = 0,
    /// Chases a jet.
    Tailing = 1,
    /// Attacks a ship, or a jet if there is no ship.
    PursuingObjective = 2,
    /// Turns away from a missile.
    Evading = 3,
    /// Breaks off the attack and returns later.
    Disengaging = 4,
};

struct JetAIStateTypeExtensions {
    static constexpr bool IsActiveMode(JetAIStateType state) {
        return state == JetAIStateType::Tailing || state == JetAIStateType::PursuingObjective;
    }
};

/// A bot's current state and timers.
class JetAIStateComponent : public Engine::Component {
public:
    /// Raised whenever a state begins, even if it is the same as before.
    Engine::Event<JetAIStateType> CurrentStateChanged;

    // Seconds since the state began, since the last obstacle warning, since the last missile was fired, and since the
    // bot decided to evade
    float stateTimer = 0, forcedManeuverTimer = 0, nextShotTimer = 0, evadingVarianceTimer = 0;
    /// True while the bot pulls up to avoid an obstacle.
    bool isForcingManeuver = false;
    /// True if the bot has noticed a missile and is about to evade it.
    bool isDelayingEvade = false;

    JetAIStateType CurrentState() const { return currentState; }
    void SetCurrentState(JetAIStateType value);
    void OnFrame() override;

private:
    JetAIStateType currentState = JetAIStateType::WarmUp;
};

/// A bot that flies a jet with the same controls as a player. Every frame it picks a target, steers, avoids obstacles
/// and missiles, and uses missiles and countermeasures. Aim assist fires its gun.
class JetAISystem : public JetSystem {
public:
    static constexpr float ForcedManeuverTime = 1, EvadeManeuverTime = 2.5f, DisengageTime = 3.5f;
    static constexpr float DisengageDistance = 100, DisengageSpeed = 30;
    /// Distance at which bots turn away from a ship. If they came closer, they couldn't climb over it.
    static constexpr float DisengageDistanceToShips = 260;
    static constexpr float MinReactionTimeToEvade = 0.1f, MaxReactionTimeToEvade = 1.5f;

    /// Set it before the system is enabled.
    std::string gamemodeKey;
    /// If false, the bot neither steers nor uses countermeasures.
    bool isActive = true;
    bool canShootMissile = true;
    /// Seconds for which the bot flies straight ahead at first.
    float botsWarmUpTime = 16;

    /// A jet or a part of a ship. Null if the bot has no target.
    TargetableComponent* CurrentTarget() const { return currentTarget.Get(); }

    void SystemSetup() override;
    void SystemUpdate() override;
    void ApplyDumbBotSetup(const protos::DumbBotSetup& setup) override;
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;

private:
    /// Position and movement of the bot's jet in this frame.
    struct Place {
        Engine::Vector3 position, forward, up, velocity;
        float speed = 0;
    };

    const BehaviourConfig& ChooseBehaviour() const;
    void CalculateDelayFirstShot();
    void CurrentStateChanged(JetAIStateType state);
    void ChangeToActiveState();

    void UpdateMovement();
    Engine::Vector3 AimPoint();
    Engine::Vector2 Steering(Engine::Vector3 direction) const;
    Engine::Vector2 ForcedUpManeuver() const;
    void ChangeThrottle(Engine::Vector3 toAim);
    void ThrottleLerp(float commanded);
    bool IsInCollisionRoute() const;
    /// Returns a direction away from the next jet that would come too close. Zero if none will.
    Engine::Vector3 WayPastOtherJets() const;
    /// Returns a direction away from nearby jets. Bots that chase the same enemy get closer so slowly that
    /// WayPastOtherJets notices too late. Zero if no jet is near.
    Engine::Vector3 PushOfNeighbours() const;
    void ScheduleEvade();
    void CheckState();

    void SelectClosestShip();
    void SelectClosestEnemy();

    void CheckBotCountermeasure();
    void CheckWeaponTarget();
    bool TryPickRandomNonEmptyMissileSlot(int32_t& slotIndex) const;

    Companion<JetAIStateComponent> state{this};
    Companion<CameraComponent> cameraComponent{this};
    Companion<InputComponent> inputComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<TargetComponent> targetComponent{this};
    Companion<TeamComponent> teamComponent{this};
    Companion<TargetableComponent> targetableComponent{this};
    Companion<MissileReloadComponent> missileReloadComponent{this};
    Companion<CountermeasureComponent> countermeasureComponent{this};

    BehaviourConfig behaviourConfig;
    const CountermeasureData* countermeasureData = nullptr;
    bool canAttackShips = false;

    Place jet;
    Engine::Ref<TargetableComponent> currentTarget;
    Engine::Ref<IShip> currentTargetShip;
    /// Offset from the target at which the bot aims. Zero until the bot attacks its first ship.
    Engine::Vector3 imprecisionFactor;
    Engine::Vector3 evadeTarget, disengageTarget;
    /// Seconds until the bot evades, seconds between two missiles, and seconds for which it keeps a jet locked before
    /// it fires.
    float currentDelayToEvade = 0, delayAfterShoot = 0, delayFirstShot = 0;
};

}  // namespace Stratolance::Match
