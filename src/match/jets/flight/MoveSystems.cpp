/*
 * Turns input snapshots into flight commands for PhysicsSystem. MoveSystem subscribes to the
 * snapshots and passes on those of its own scheme. The advanced and hybrid schemes map stick and
 * tilt directly to controls and let the camera follow the jet. The basic scheme works as a
 * controller: it compares the jet's bank and last turn with the stick, and keeps its corrections
 * in BasicMoveComponent, which also steers the camera's up direction.
 */
#include "match/jets/flight/MoveSystems.h"

#include "match/jets/flight/PhysicsSystem.h"

namespace Stratolance::Match {

using Engine::Clamp;
using Engine::Clamp01;
using Engine::Vector2;
using Engine::Vector3;

const Engine::RegisterComponents<AdvancedMoveSystem, HybridMoveSystem, BasicMoveSystem, BasicMoveComponent> registered;

namespace {

// Zero counts as positive, so SignedAngle returns 180 and not 0 for exactly opposite directions.
float Sign(float value) {
    return value >= 0 ? 1.0f : -1.0f;
}

// Angles on the screen, in degrees
float Angle(Vector2 a, Vector2 b) {
    return Engine::Angle(Vector3{a.x, a.y, 0}, Vector3{b.x, b.y, 0});
}
// Positive is counterclockwise with x to the right and y up: from (1, 0) to (0, 1) is 90.
float SignedAngle(Vector2 a, Vector2 b) {
    return Angle(a, b) * Sign(a.x * b.y - a.y * b.x);
}

/// Turns a vector by at most maxRadians. Its length stays the same.
Vector3 TurnTowards(Vector3 from, Vector3 to, float maxRadians) {
    const float maxDegrees = maxRadians * Engine::RadiansToDegrees;
    if (Engine::Angle(from, to) <= maxDegrees) return Normalized(to) * Length(from);
    Vector3 axis = Cross(from, to);
    // opposite directions: any axis will do
    if (Normalized(axis) == Vector3{}) axis = Cross(from, {from.y, from.z, from.x});
    return Engine::Quaternion::AngleAxis(maxDegrees, axis) * from;
}

/// Tilts the camera with the jet.
void FollowJet(CameraComponent& camera, const Engine::Entity& jet) {
    constexpr float RadiansPerTick = 0.1f;
    // Makes ReferenceUp return camera.up alone, without any share of the world's up.
    camera.freedom = 1;
    camera.up = TurnTowards(camera.up, jet.Up(), RadiansPerTick);
}

}  // namespace

void MoveSystem::OnEnable() {
    subscriptions += inputComponent->OnSnapshot.Subscribe([this](const InputComponent::Snapshot& snapshot) {
        // BasicMoveSystem and FakeMoveSystem share the scheme Basic, so a jet with both would be
        // moved twice per snapshot.
        if (snapshot.inputScheme == scheme) HandleInput(snapshot);
    });
}

void AdvancedMoveSystem::HandleInput(const InputComponent::Snapshot& snapshot) {
    // PhysicsSystem takes positive pitch as nose down, so the sign is flipped to make an upward
    // stick raise the nose.
    physicsSystem->ProcessInput({.pitch = -snapshot.steerDirection.y,
                                 .roll = -snapshot.rotation.z,
                                 .yaw = snapshot.steerDirection.x,
                                 .braking = snapshot.braking,
                                 .thrust = snapshot.thrust});
    // Comes after ProcessInput, which places the jet, so that the camera follows this tick's
    // attitude.
    FollowJet(*cameraComponent, Owner());
}

void AdvancedMoveSystem::ResetCameraRotation() {
    cameraComponent->up = Owner().Up();
}

void HybridMoveSystem::HandleInput(const InputComponent::Snapshot& snapshot) {
    physicsSystem->ProcessInput({.pitch = -snapshot.steerDirection.y,
                                 .roll = -snapshot.steerDirection.x,
                                 .braking = snapshot.braking,
                                 .thrust = snapshot.thrust});
    FollowJet(*cameraComponent, Owner());
}

float BasicMoveSystem::NormalizeInput(float value, float magnitude) {
    // magnitude is the value that gives full deflection and must not be 0. With 5, an error of 2
    // gives 0.4 and one of 12 gives 1.
    return Clamp(value / magnitude, -1.0f, 1.0f);
}
float BasicMoveSystem::BiasInput(float value, float bias) {
    // The bias counts fully at value 0 and not at all at -1 or 1, so the result stays in that
    // range if both inputs do. A value of -0.5 with bias 0.2 gives -0.4.
    return (1 - std::fabs(value)) * bias + value;
}

void BasicMoveSystem::HandleInput(const InputComponent::Snapshot& snapshot) {
    constexpr float FullRollError = 5;  // degrees from which the jet rolls as fast as it can
    BasicMoveComponent& state = *basicMoveComponent;
    const PhysicsComponent& physics = *physicsComponent;
    const Vector2 stick = snapshot.steerDirection;

    const Vector3 up = BasicMoveComponent::ReferenceUp(*cameraComponent);
    const float bank = PhysicsSystem::GetAngle(up, Owner().Up(), Owner().Forward()) * Engine::DegreesToRadians;
    const float sine = std::sin(bank), cosine = std::cos(bank);
    state.UpdateOrientation(*cameraComponent, snapshot, up);

    // Bank until the jet's own up points at the stick. Only when the stick points almost down, push the nose down
    // instead of rolling over.
    const Vector2 jetUp{-sine, cosine};
    const float side = Angle(jetUp, stick) <= 120 ? 1.0f : -1.0f;
    // Without steering, the target is the reference up, so the jet rolls level. For a level jet
    // and a stick straight down, side is -1 and the target is straight up: no roll, and the pull
    // below becomes a push.
    const Vector2 target = snapshot.steerActive ? stick * side : Vector2{0, 1};
    const float rollError = state.roll + SignedAngle(jetUp, target);

    // Pull only if the bank is about right; after a large error, only if it is very close.
    if (rollError < 5) {
        state.flow = 30;
    } else if (rollError > 30) {
        state.flow = 5;
    }
    // An error of 12 degrees gives 0.6 while flow is 30, but 0 while it is 5. Errors from 5 to 30
    // keep the flow of earlier ticks. After Reset flow is 0, and such an error then divides to
    // infinity, which also gives 0.
    const float permission = std::max(1 - std::fabs(rollError / state.flow), 0.0f);
    // Rises by a tenth of the gap per tick but drops at once: from 0 towards 1 it goes 0.1, 0.19;
    // from 0.8 with permission 0.3 it becomes 0.3.
    state.flowFactor = std::min(state.flowFactor + (permission - state.flowFactor) * 0.1f, permission);

    // A little rudder bends the nose's path on the screen towards the stick.
    const Vector2 noseMotion{cosine * physics.yaw + sine * physics.pitch, sine * physics.yaw - cosine * physics.pitch};
    const float slip = SignedAngle(noseMotion, target) * Engine::DegreesToRadians;
    // Changes by at most 0.05 per tick. If the nose moves up and the target is to the right, slip
    // is -90 degrees and the rudder moves 0.05 to the right.
    state.yaw = Clamp(state.yaw + 0.05f * std::sin(-slip), -1.0f, 1.0f);

    // Hold the flight path against what the last tick did to it.
    const float demand = state.pitch, answered = state.pitchInfluence * physics.pitch;
    // Takes at most 1 degree off the correction per tick: 20 becomes 19, while 2 becomes 1.6.
    const float levelling = NormalizeInput(state.roll, FullRollError);
    if (sine * (stick.y * physics.yaw) > 0) {
        state.pitch = demand - Sign(sine) * (cosine * physics.yaw + sine * answered);
        state.roll -= levelling;
    } else {
        state.pitch = demand - Sign(cosine) * (cosine * answered - sine * physics.yaw);
        if (snapshot.steerActive) {
            const float correction = 0.2f * NormalizeInput(SignedAngle(noseMotion, stick), FullRollError);
            state.roll = Clamp(state.roll + correction, -30.0f, 30.0f);
        } else {
            state.roll -= levelling;
        }
    }
    state.pitch = Clamp(permission * state.pitch, -1.0f, 1.0f);

    const float pull = Length(stick) * side * state.flowFactor;
    // Pulling is negative pitch. The harder the pull, the less the holding part counts; a full
    // pull replaces it.
    const float pitch = BiasInput(-pull, demand);
    // Falls back to 1 when the command is almost 0, to avoid dividing by it.
    state.pitchInfluence = std::fabs(pitch) < 1e-6f ? 1 : state.pitch / pitch;
    physicsSystem->ProcessInput({.pitch = pitch,
                                 .roll = NormalizeInput(rollError, FullRollError),
                                 .yaw = state.yaw,
                                 .braking = snapshot.braking,
                                 .thrust = snapshot.thrust});
}

void BasicMoveComponent::Reset() {
    pitch = pitchInfluence = roll = yaw = flow = flowFactor = adjustSpeed = 0;
    reorienting = false;
}

Vector3 BasicMoveComponent::ReferenceUp(const CameraComponent& camera) {
    // The mix isn't normalized, so between the two ends it can be shorter than 1.
    return Lerp(Vector3::Up, camera.up, camera.freedom);
}

void BasicMoveComponent::UpdateOrientation(CameraComponent& camera, const InputComponent::Snapshot& snapshot,
                                           Vector3 referenceUp) {
    const Vector3 forward = Owner().Forward();
    const Vector3 level = ProjectOnPlane(Vector3::Up, forward);
    camera.up = Normalized(ProjectOnPlane(referenceUp, forward));
    constexpr float Almost = 0.000001f;  // degrees

    if (reorienting) {
        // The limit is 1 radian per second from 60 degrees on and 0.2 at 4 degrees. The added 10
        // keeps it above 0, so the camera does arrive. The speed itself builds up by 1 per second.
        const float fastest = Clamp01((Engine::Angle(level, camera.up) + 10) / 70);
        adjustSpeed = std::min(fastest, adjustSpeed + Clock::DeltaTime);
        camera.up = Normalized(TurnTowards(camera.up, level, adjustSpeed * Clock::DeltaTime));
        if (Engine::Angle(level, camera.up) < Almost) {
            camera.freedom = 0;
            adjustSpeed = 0;
            reorienting = false;
        }
        // Once begun, levelling runs to its end even if the player steers again; freedom stays at
        // 1 meanwhile.
        return;
    }
    // The steeper the jet flies, the less the world's up direction matters.
    const float least = Clamp01((std::fabs(forward.y) - 0.8f) / (1 - 0.8f));
    const float most = Clamp01((1 - camera.up.y) / (1 - 0.8f));
    // At a forward.y of 0.9 least is 0.5; at a camera.up.y of 0.9 most is 0.5. The limits don't
    // conflict: camera.up is perpendicular to forward, so whenever least is above 0, camera.up.y
    // is below 0.6 and most is 1.
    camera.freedom = camera.freedom < least ? least : std::min(camera.freedom, most);
    if (Engine::Angle(level, camera.up) > Almost && !snapshot.steerActive) {
        camera.freedom = 1;
        adjustSpeed = 0;
        reorienting = true;
    }
}

}  // namespace Stratolance::Match
