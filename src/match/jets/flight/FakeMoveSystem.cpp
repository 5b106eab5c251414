/*
 * Flies the jet without PhysicsSystem's force model, though it borrows that class's constants and
 * engine strength. Each snapshot first updates the camera, then applies forces to the velocity,
 * turns the velocity by the stick, and finally moves the jet and lets its nose catch up.
 * SystemSetup must have run before the first snapshot, because movementData is null until then.
 */
#include "match/jets/flight/FakeMoveSystem.h"

#include "data/RemoteConfigCollection.h"
#include "data/match/JetMovementData.h"
#include "match/jets/flight/PhysicsSystem.h"

namespace Stratolance::Match {

using Engine::Quaternion;
using Engine::Vector3;

const Engine::RegisterComponents<FakeMoveSystem> registered;

void FakeMoveSystem::Describe(Engine::Fields& fields) {
    fields("AirSupportHeightCurve", airSupportHeightCurve)("AirSupportVelocityCurve", airSupportVelocityCurve);
}

void FakeMoveSystem::SystemSetup() {
    movementData = &MatchConfigs().PlayerMovementData();
    maneuverability = gameplayJetData->totalAttributes.maneuverability;
    maxThrust = gameplayJetData->totalAttributes.Thrust();
}

Vector3 FakeMoveSystem::GetGravity(float support, Vector3 direction) {
    const Vector3 down{0, -1, 0};
    // The first part is gravity along the flight path, which slows climbs and speeds up dives; the
    // second is the weight that the air doesn't carry. Level flight with full support feels no
    // gravity, and with support 0 it feels all of it. A dive with support 0 would add up to twice
    // the gravity, hence the clamp to 1.
    const Vector3 pull = direction * Dot(direction, down) + down * (1 - support);
    return Engine::ClampLength(pull, 1) * PhysicsSystem::GravityAcceleration;
}

float FakeMoveSystem::GetDrag(Engine::Vector2 stick, bool braking) {
    // A full stick of length 1 raises the drag from 0.19 to 0.35, or from 0.59 to 0.75 while
    // braking.
    return (braking ? 0.59f : 0.19f) + 0.16f * Length(stick);
}

void FakeMoveSystem::HandleInput(const InputComponent::Snapshot& snapshot) {
    constexpr float Step = Clock::DeltaTime;
    PhysicsComponent& state = *physicsComponent;
    CameraComponent& camera = *cameraComponent;
    const Engine::Vector2 stick = snapshot.steerDirection;
    // cameraUp keeps the value from before UpdateOrientation. The pitch axis below uses it, while
    // the banked rotation uses the updated camera.up.
    const Vector3 position = Owner().Position(), forward = Owner().Forward(), cameraUp = camera.up;
    const float speed = Length(state.velocity);
    const Vector3 direction = Normalized(state.velocity);

    const Vector3 up = BasicMoveComponent::ReferenceUp(camera);
    basicMoveComponent->UpdateOrientation(camera, snapshot, up);

    // Forces, as accelerations
    const float supportAtTopSpeed = airSupportHeightCurve.At(position.y / PhysicsSystem::HeightMax);
    const float support =
        supportAtTopSpeed * airSupportVelocityCurve.At(state.speedMax > 0 ? speed / state.speedMax : 0);
    const float throttle = PhysicsSystem::GetEngineStrength(position.y) * snapshot.thrust;
    const float drag = PhysicsSystem::AirResistance * speed * speed * GetDrag(stick, snapshot.braking);
    const Vector3 acceleration = GetGravity(support, direction) + forward * (throttle * maxThrust) - direction * drag;
    state.velocity += acceleration * Step;
    constexpr double LeastSupport = 0.6;
    state.stalling = double(support) < LeastSupport;
    // Looks at height alone, while stalling also counts low speed.
    state.tooHigh = double(supportAtTopSpeed) < LeastSupport;

    // The stick turns the flight path.
    const float upward = movementData->GetPitchUpwardValue(maneuverability, speed);
    const float downward = movementData->GetPitchDownwardValue(maneuverability, speed);
    const float agility = snapshot.braking ? PhysicsSystem::BrakingAgility : 1;
    // Positive pitch turns the path down, so the minus sign makes an upward stick raise it. The
    // two directions have separate turn rates.
    const float pitch = stick.y * (stick.y > 0 ? upward : downward) * -Step * agility;
    const float yaw = upward * stick.x * Step * agility;
    const Quaternion turn = Quaternion::AngleAxis(pitch, Cross(cameraUp, forward)) * Quaternion::AngleAxis(yaw, up);
    state.velocity = turn * state.velocity;
    state.velocityMagnitude = Length(state.velocity);
    state.acceleration = acceleration;
    state.accelerationMagnitude = Length(acceleration);
    state.maxThrust = maxThrust;

    // The nose follows the flight path and banks into the turn.
    constexpr float Bank = 45;
    const Quaternion turned = Quaternion::LookRotation(turn * forward, Owner().Up());
    const Quaternion banked =
        Quaternion::LookRotation(state.velocity, camera.up) * Quaternion::AngleAxis(-Bank * stick.x, Vector3::Forward);
    // The nose closes a twelfth of the gap to the banked rotation per tick, so it lags behind the
    // path, which turns at once.
    Owner().SetPlace(position + state.velocity * Step, Lerp(turned, banked, 1.0f / 12));

    AnimationComponent& animation = *animationComponent;
    const float brake = snapshot.braking ? 1.0f : 0.0f;
    const float rolling = Engine::SignedAngle(Owner().Up(), banked * Vector3::Up, Owner().Forward()) / Bank;
    animation.elevatorRotation = (std::fabs(stick.x) - stick.y) * 0.8f + 0.2f * brake;
    animation.flapLeftRotation = -0.5f * rolling - 0.5f * brake;
    animation.flapRightRotation = 0.5f * rolling - 0.5f * brake;
    animation.rudderRotation = -stick.x;
    animation.afterBurnIntensity = state.thrust;
    animation.isBraking = snapshot.braking;
    // Needs the throttle of the last tick, so state.thrust may only be overwritten after this
    // line.
    animation.thrustChangeSpeed = maxThrust * (throttle - state.thrust) / Step;
    state.thrust = throttle;
}

}  // namespace Stratolance::Match
