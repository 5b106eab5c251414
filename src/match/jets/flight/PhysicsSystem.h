#pragma once

#include "data/game/GameUtils.h"
#include "match/jets/JetSystem.h"
#include "match/jets/state/PhysicsComponent.h"

namespace Stratolance {
class JetMovementData;
}

namespace Stratolance::Match {

/// The arcade flight model, which moves the jet tick by tick. Thrust pulls along the nose, air adds drag and lift, and
/// the stick turns the jet directly.
class PhysicsSystem : public JetSystem {
public:
    static constexpr float BrakingAgility = 1.25f;
    static constexpr float GravityAcceleration = 9.8f;
    static constexpr float HeightMax = 5000;
    static constexpr float AirResistance = GameUtils::AirResistance;
    /// Angle between the wings and the nose, in degrees.
    static constexpr float WingAngle = -6;

    struct Input {
        /// From -1 to 1. Positive values lower the nose, lower the left wing and turn right.
        float pitch = 0, roll = 0, yaw = 0;
        bool braking = false;
        /// From 0 to 1.
        float thrust = 0;
    };

    /// Moves the jet by one tick.
    void ProcessInput(const Input& input);
    /// Sets the velocity to about 70 % of the top speed, straight ahead. Call it after moving the jet to a new place.
    void ResetVelocity();

    /// Returns the thrust that keeps the jet at this speed.
    static float GetThrust(float speed);
    static float BaseDrag();
    /// Returns the lift for an angle of attack in degrees. Negative angles lift the jet.
    static float GetLift(float attackAngle);
    /// direction is the direction of flight in the jet's local space, normalized.
    static float GetDrag(Engine::Vector3 direction, bool braking);
    /// Returns the signed angle between two directions around an axis, in degrees.
    static float GetAngle(Engine::Vector3 from, Engine::Vector3 to, Engine::Vector3 axis);
    /// Returns the fraction of the engine's power at this height in metres: 1 up to HeightMax, 0 from 500 m above it.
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
