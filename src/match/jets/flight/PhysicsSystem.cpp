/*
 * Simulates a jet's flight, one tick per call of ProcessInput: thrust, drag, lift and gravity
 * change the velocity, the controls turn the nose, and the result goes to the entity, the physics
 * state and the animation. SystemSetup supplies the thrust and turning data, so it must come
 * before ResetVelocity and ProcessInput. The static functions hold the force curves.
 */
#include "match/jets/flight/PhysicsSystem.h"

#include <cmath>

#include "data/RemoteConfigCollection.h"
#include "data/match/JetMovementData.h"

namespace Stratolance::Match {

using Engine::Quaternion;
using Engine::Vector3;

const Engine::RegisterComponents<PhysicsSystem> registered;

void PhysicsSystem::SystemSetup() {
    movementData = &MatchConfigs().PlayerMovementData();
    maneuverability = gameplayJetData->totalAttributes.maneuverability;
    maxThrust = gameplayJetData->totalAttributes.Thrust();
}

float PhysicsSystem::BaseDrag() {
    // Computed on the first call and then kept, since it depends only on constants.
    static const float drag = GetDrag(
        {0, std::sin(-WingAngle * Engine::DegreesToRadians), std::cos(-WingAngle * Engine::DegreesToRadians)}, false);
    return drag;
}

float PhysicsSystem::GetThrust(float speed) {
    // Thrust that balances the unbraked drag at this speed; ResetVelocity solves the same equation
    // for the speed.
    return speed * speed * AirResistance * BaseDrag();
}

float PhysicsSystem::GetAngle(Vector3 from, Vector3 to, Vector3 axis) {
    // Projecting both vectors first leaves only the rotation around axis.
    return Engine::SignedAngle(Engine::ProjectOnPlane(from, axis), Engine::ProjectOnPlane(to, axis), axis);
}

float PhysicsSystem::GetEngineStrength(float height) {
    constexpr float FadingHeight = 500;
    // Full strength up to HeightMax, half at 250 metres above it, none from 500 metres above it.
    return Engine::Clamp01((HeightMax + FadingHeight - height) / FadingHeight);
}

float PhysicsSystem::GetLift(float attackAngle) {
    constexpr float Pi = Engine::Pi;
    // Mirrors the curve for negative angles. Positive angles mean the nose is below the flight
    // path, so their lift is negative, pointing down.
    if (attackAngle < 0) return -GetLift(-attackAngle);
    // The pieces join almost without a step: about -2 at 25 degrees and about -1.27 at 30. Beyond
    // the peak at 25, lift falls off, and at 90 it is practically 0.
    if (attackAngle < 25) return -2 * std::sin(attackAngle * Pi / 50);
    if (attackAngle < 30) {
        const float bend = attackAngle * Pi / 60;
        return -0.02f - 2 * std::sin(bend * bend);
    }
    return attackAngle < 90 ? -2 * std::exp(-0.125f * attackAngle + 3.295f) : 0;
}

float PhysicsSystem::GetDrag(Vector3 direction, bool braking) {
    const float base = braking ? 0.5f : 0.1f;
    const float angle = Engine::Angle(direction, Vector3::Forward);
    if (angle == 0) return base;
    // The shape of the aircraft: long and slender.
    const float across = direction.x * direction.x + direction.y * direction.y;
    // Without brakes, 10 degrees off the nose gives about 0.25, and flying fully sideways gives
    // 4.6.
    return base + 0.1f * angle / std::sqrt(4 * across + direction.z * direction.z / 0.0225f);
}

void PhysicsSystem::ResetVelocity() {
    const float speedMax = std::sqrt(maxThrust / (AirResistance * BaseDrag()));
    physicsComponent->speedMax = speedMax;
    // At the square root of one half of the top speed, drag is half the maximum thrust, which
    // matches the thrust of 0.5 set below.
    physicsComponent->velocity = Owner().Forward() * (speedMax * std::sqrt(0.5f));
    // The controls take effect some ticks later. Until then, the engines must not show those of the last life.
    physicsComponent->thrust = animationComponent->afterBurnIntensity = 0.5f;
    animationComponent->thrustChangeSpeed = 0;
    animationComponent->isBraking = false;
}

void PhysicsSystem::ProcessInput(const Input& input) {
    // The move systems call this directly, so a disabled system has to refuse here.
    if (!Enabled()) return;
    constexpr float Step = Clock::DeltaTime;
    PhysicsComponent& state = *physicsComponent;
    const Vector3 position = Owner().Position();
    const Quaternion rotation = Owner().Rotation();
    const Vector3 forward = rotation * Vector3::Forward, right = rotation * Vector3::Right;
    const float speed = Length(state.velocity);
    const Vector3 direction = Normalized(state.velocity);

    // Forces, as accelerations
    const float attackAngle = GetAngle(state.velocity, forward, right) + WingAngle;
    // GetDrag uses only the squared sum of x and y, so the whole sideways part can go into y.
    const Vector3 seenByJet{0, Length(Cross(forward, direction)), Dot(forward, direction)};
    const float throttle = GetEngineStrength(position.y) * input.thrust;
    const float pressure = AirResistance * speed * speed;
    const Vector3 acceleration = forward * (throttle * maxThrust)                                                //
                                 - direction * (pressure * GetDrag(seenByJet, input.braking))                    //
                                 + Normalized(Cross(state.velocity, right)) * (pressure * GetLift(attackAngle))  //
                                 - Vector3::Up * GravityAcceleration;
    state.velocity += acceleration * Step;
    state.tooHigh = double(position.y) / HeightMax > 0.8;
    // Uses locked as the last tick left it; it is updated further down.
    state.stalling = state.tooHigh || !state.locked;

    // Turns, in degrees
    const float pitchRate = input.pitch > 0 ? movementData->GetPitchDownwardValue(maneuverability, speed)
                                            : movementData->GetPitchUpwardValue(maneuverability, speed);
    float pitch = pitchRate * input.pitch * Step;
    if (input.braking) pitch *= BrakingAgility;
    constexpr float Weathervane = 30;  // the nose follows the flight path
    // The second part turns the nose towards the flight path: a sideslip of 30 degrees gives 15
    // degrees per second.
    const float yaw = movementData->GetYawValue(maneuverability, speed) * input.yaw * Step +
                      Dot(direction, right) * Weathervane * Step;
    const float roll = movementData->GetRollValue(maneuverability, speed) * input.roll * Step;
    // Stored before the correction below, so the basic scheme sees the turn that the controls
    // caused.
    state.pitch = pitch;
    state.yaw = yaw;

    // The nose stays near the flight path unless the pilot brakes out of it.
    constexpr float LargestAttackAngle = 25, LargestCorrection = 5;
    const float attackAfter = attackAngle + pitch;
    const float excess = std::fabs(attackAfter) - LargestAttackAngle;
    if (excess > 0) {
        state.locked = state.locked && !input.braking;
        // An angle of 28 is brought back to 25, but one of 40 only to 35 in this tick. Braking
        // beyond 25 degrees unlocks the nose, and the correction stays off until the angle is
        // within 25 again.
        if (state.locked) pitch -= std::copysign(std::min(excess, LargestCorrection), attackAfter);
    } else {
        state.locked = true;
    }

    // Moves with the velocity already updated in this tick. The turns are applied around the jet's
    // own axes.
    Owner().SetPlace(position + state.velocity * Step, Normalized(rotation * Quaternion::Euler(pitch, yaw, roll)));

    AnimationComponent& animation = *animationComponent;
    const float brake = input.braking ? 1.0f : 0.0f;
    animation.afterBurnIntensity = throttle;
    animation.elevatorRotation = 0.2f * brake + 0.6f * input.pitch;
    animation.flapLeftRotation = -0.3f * input.roll - 0.7f * brake;
    animation.flapRightRotation = 0.3f * input.roll - 0.7f * brake;
    animation.rudderRotation = -input.yaw;
    animation.isBraking = input.braking;
    // The change is measured against the last tick's throttle, so state.thrust has to be updated
    // after it.
    animation.thrustChangeSpeed = maxThrust * (throttle - state.thrust) / Step;
    state.thrust = throttle;
}

}  // namespace Stratolance::Match
