#pragma once

#include "data/game/GameUtils.h"
#include "match/jets/JetSystem.h"
#include "match/jets/state/PhysicsComponent.h"

namespace Stratolance {
class JetMovementData;
}

namespace Stratolance::Match {

/// The arcade flight model: moves the jet by one tick at a time. Thrust pulls along the nose, air drags and lifts, and
/// the stick turns the jet directly.
class PhysicsSystem : public JetSystem {
public:
    static constexpr float BrakingAgility = 1.25f;
    static constexpr float GravityAcceleration = 9.8f;
    static constexpr float HeightMax = 5000;
    static constexpr float AirResistance = GameUtils::AirResistance;
    /// Degrees between the wings and the nose.
    static constexpr float WingAngle = -6;

    struct Input {
        /// -1 to 1. Positive lowers the nose, lowers the left wing, turns right.
        float pitch = 0, roll = 0, yaw = 0;
        bool braking = false;
        /// 0 to 1.
        float thrust = 0;
    };

    /// Flies one tick.
    void ProcessInput(const Input& input);
    /// Launches it along its nose, for jets that were just put somewhere.
    void ResetVelocity();

    /// The thrust that holds a speed.
    static float GetThrust(float speed);
    static float BaseDrag();
    /// For an angle of attack in degrees; negative ones lift.
    static float GetLift(float attackAngle);
    /// direction: of the flight, 1 long, as the jet sees it.
    static float GetDrag(Engine::Vector3 direction, bool braking);
    /// From one direction to another as seen along axis, in degrees.
    static float GetAngle(Engine::Vector3 from, Engine::Vector3 to, Engine::Vector3 axis);
    /// 1 up to HeightMax, then fading.
    static float GetEngineStrength(float height);

    void SystemSetup() override;
    bool StopsWhenDestroyed() const override { return true; }

private:
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<AnimationComponent> animationComponent{this};
    const JetMovementData* movementData = nullptr;
    float maneuverability = 0, maxThrust = 0;
};

}  // namespace Stratolance::Match
