#pragma once

#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// How a jet moves. The flight model writes it every tick.
class PhysicsComponent : public Engine::Component {
public:
    /// Metres per second.
    Engine::Vector3 velocity;
    /// The aircraft's top speed.
    float speedMax = 0;
    /// Throttle that had effect in the last tick, 0 to 1.
    float thrust = 0;
    /// Last tick's turns in degrees; pitch before the limiter.
    float pitch = 0, yaw = 0;
    /// The limiter of the angle of attack is engaged.
    bool locked = false;
    bool stalling = false;
    /// The jet is destroyed.
    bool paused = false;

    // Only the simplified flight model keeps these up to date
    float velocityMagnitude = 0, accelerationMagnitude = 0, maxThrust = 0;
    Engine::Vector3 acceleration;
};

/// How the chase camera is held. The control schemes turn it upright again after a manoeuvre.
class CameraComponent : public Engine::Component {
public:
    Engine::Vector3 up{0, 1, 0}, right{1, 0, 0};
    /// How far it swings ahead into turns and falls back with the throttle.
    Engine::Vector3 displacement;
    /// How far the pilot's idea of up follows the camera's instead of the world's, 0 to 1.
    float freedom = 0;
    float zoomTimer = 0;
    /// Moves every frame instead of every tick.
    bool unsynced = false;

    /// Forgets how the jet was flown before. Call it after putting the jet somewhere else.
    void Reset();
};

/// What an aircraft's moving parts show, written by the flight models.
class AnimationComponent : public Engine::Component {
public:
    float afterBurnIntensity = 0;
    float elevatorRotation = 0, flapLeftRotation = 0, flapRightRotation = 0, rudderRotation = 0;
    float thrustChangeSpeed = 0;
    bool isBraking = false;
};

}  // namespace Stratolance::Match
