#pragma once

#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// A jet's movement. The flight model updates it every tick.
class PhysicsComponent : public Engine::Component {
public:
    /// Metres per second.
    Engine::Vector3 velocity;
    /// Top speed of the aircraft.
    float speedMax = 0;
    /// Throttle that took effect in the last tick, from 0 to 1.
    float thrust = 0;
    /// Rotation during the last tick, in degrees. pitch is the value before the angle of attack was limited.
    float pitch = 0, yaw = 0;
    /// True if the angle of attack is limited.
    bool locked = false;
    bool stalling = false;
    /// True if the jet is so high that it stalls at any speed.
    bool tooHigh = false;
    /// True while the jet is destroyed.
    bool paused = false;

    // Updated only by the simplified flight model
    float velocityMagnitude = 0, accelerationMagnitude = 0, maxThrust = 0;
    Engine::Vector3 acceleration;
};

/// Orientation of the chase camera. The control schemes level it after a manoeuvre.
class CameraComponent : public Engine::Component {
public:
    Engine::Vector3 up{0, 1, 0}, right{1, 0, 0};
    /// How far the camera swings into turns and falls back with the throttle.
    Engine::Vector3 displacement;
    /// Which direction the basic controls treat as up: 0 for the world's up, 1 for the camera's, values between for a
    /// blend.
    float freedom = 0;
    float zoomTimer = 0;
    /// If true, the camera moves every frame instead of every tick.
    bool unsynced = false;

    /// Resets the camera. Call it after the jet was placed somewhere else.
    void Reset();
};

/// Positions of an aircraft's moving parts. The flight models write them.
class AnimationComponent : public Engine::Component {
public:
    float afterBurnIntensity = 0;
    float elevatorRotation = 0, flapLeftRotation = 0, flapRightRotation = 0, rudderRotation = 0;
    float thrustChangeSpeed = 0;
    bool isBraking = false;
};

}  // namespace Stratolance::Match
