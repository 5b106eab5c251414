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
    /// Flies straight on for a while.
    WarmUp = 0,
    /// Chases a jet.
    Tailing = 1,
    /// Attacks a ship, or a jet when there is no ship.
    PursuingObjective = 2,
    /// Turns away from a missile.
    Evading = 3,
    /// Breaks off, to come back later.
    Disengaging = 4,
};

struct JetAIStateTypeExtensions {
    static constexpr bool IsActiveMode(JetAIStateType state) {
        return state == JetAIStateType::Tailing || state == JetAIStateType::PursuingObjective;
    }
};

/// What a bot is doing, and since when.
class JetAIStateComponent : public Engine::Component {
public:
    /// Also when the same state begins again.
    Engine::Event<JetAIStateType> CurrentStateChanged;

    // Seconds since the state began, since the last warning of an obstacle, the last missile and the last plan to evade
    float stateTimer = 0, forcedManeuverTimer = 0, nextShotTimer = 0, evadingVarianceTimer = 0;
    /// He pulls up.
    bool isForcingManeuver = false;
    /// He has seen a missile, and will react soon.
    bool isDelayingEvade = false;

    JetAIStateType CurrentState() const { return currentState; }
    void SetCurrentState(JetAIStateType value);
    void OnFrame() override;

private:
    JetAIStateType currentState = JetAIStateType::WarmUp;
};

/// A bot: flies a jet with the controls that a player has. Once per frame he picks somebody to chase, steers, keeps
/// clear of obstacles and missiles, and fires missiles and countermeasures. His gun fires by aim assist.
class JetAISystem : public JetSystem {
public:
    static constexpr float ForcedManeuverTime = 1, EvadeManeuverTime = 2.5f, DisengageTime = 3.5f;
    static constexpr float DisengageDistance = 100, DisengageSpeed = 30;
    /// Nobody climbs over a ship that he has come nearer to.
    static constexpr float DisengageDistanceToShips = 260;
    /// Seconds for which two attackers of a convoy hunt its defenders, who all hunt. Later only one does.
    static constexpr float HoldOffTime = 150;
    static constexpr float MinReactionTimeToEvade = 0.1f, MaxReactionTimeToEvade = 1.5f;

    /// Set before it is enabled.
    std::string gamemodeKey;
    /// Whether he steers and uses countermeasures.
    bool isActive = true;
    bool canShootMissile = true;
    /// Seconds for which he flies straight on at first.
    float botsWarmUpTime = 16;

    /// A jet or a part of a ship; null when he has none.
    TargetableComponent* CurrentTarget() const { return currentTarget.Get(); }

    void SystemSetup() override;
    void SystemUpdate() override;
    void ApplyDumbBotSetup(const protos::DumbBotSetup& setup) override;
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;

private:
    /// The jet in this frame.
    struct Place {
        Engine::Vector3 position, forward, up, velocity;
        float speed = 0;
    };

    const BehaviourConfig& ChooseBehaviour() const;
    void CalculateDelayFirstShot();
    void CurrentStateChanged(JetAIStateType state);
    /// Whom he chased or fled from is far away once he comes back.
    void BeginAnew();
    void ChangeToActiveState();
    /// The last jets of each team leave the ships to the others. If all went for them, nobody would fight.
    bool HuntsJets() const;
    bool HoldsDefendersOff() const;

    void UpdateMovement();
    Engine::Vector3 AimPoint();
    Engine::Vector2 Steering(Engine::Vector3 direction) const;
    Engine::Vector2 ForcedUpManeuver() const;
    void ChangeThrottle(Engine::Vector3 toAim);
    void ThrottleLerp(float commanded);
    bool IsInCollisionRoute() const;
    /// Out of the way of the next jet that would come too near; zero when none does.
    Engine::Vector3 WayPastOtherJets() const;
    /// Who chases the same enemy comes nearer and nearer, too slowly to notice in time. Zero when nobody is near.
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
    /// In seconds of the world's time.
    double enabledAt = 0;

    Place jet;
    Engine::Ref<TargetableComponent> currentTarget;
    Engine::Ref<IShip> currentTargetShip;
    /// He aims that much beside his targets, from the first ship on.
    Engine::Vector3 imprecisionFactor;
    Engine::Vector3 evadeTarget, disengageTarget;
    /// Seconds until he evades, until he fires again, and for which he holds the lock on a jet before he fires.
    float currentDelayToEvade = 0, delayAfterShoot = 0, delayFirstShot = 0;
};

}  // namespace Stratolance::Match
