/*
 * Moves a body by hand through one time step. Simulate changes the position and velocity first and
 * the rotation second. The target position goes through Sweep, whose result decides whether the
 * body moves freely, slides or stops. Freeze then restores the axes on which the body may not
 * move.
 */
#include "match/net/sync/PhysicsSimulation.h"

namespace SyncKit {

using Engine::RigidBody;
using Engine::Vector3;

namespace {
/// Returns value, but with the old value on frozen axes. firstAxis is the freeze flag of the x axis.
Vector3 Freeze(const RigidBody& body, int firstAxis, Vector3 value, Vector3 old) {
    // The flags of the y and z axes are the next two bits after firstAxis, so one function serves
    // both position and rotation.
    const int frozen = body.Frozen();
    return {frozen & firstAxis ? old.x : value.x, frozen & firstAxis << 1 ? old.y : value.y,
            frozen & firstAxis << 2 ? old.z : value.z};
}
}  // namespace

void PhysicsSimulation::Simulate(RigidBody& body) {
    Simulate(body, body.GetWorld().Time().FixedDelta());
}

void PhysicsSimulation::Simulate(RigidBody& body, float dt) {
    if (body.Kinematic()) return;
    SimulateVelocity(body, dt);
    SimulateAngularSpeed(body, dt);
}

void PhysicsSimulation::SimulateVelocity(RigidBody& body, float dt) {
    const Vector3 position = body.Owner().Position(), velocity = body.Velocity();
    const Vector3 gravity = body.UsesGravity() ? Engine::Physics::Of(body.GetWorld()).Gravity() : Vector3();
    // Position after dt under constant acceleration: with gravity -10 and dt 0.02, a body at rest
    // falls by 0.002.
    const SweepResult sweep = Sweep(body, position + velocity * dt + gravity * (dt * dt * 0.5f));

    Vector3 newVelocity = velocity + gravity * dt;
    if (sweep.isStuck) {
        newVelocity = {};
    } else if (sweep.didCollide) {
        // Takes away the part of the velocity along the normal: (3, -4, 0) on a floor with normal
        // (0, 1, 0) becomes (3, 0, 0), so the body slides on.
        newVelocity -= sweep.collisionNormal * Dot(sweep.collisionNormal, newVelocity);
    }
    body.Owner().SetPosition(Freeze(body, Engine::FreezePositionX, sweep.position, position));
    body.SetVelocity(Freeze(body, Engine::FreezePositionX, newVelocity, velocity));
}

void PhysicsSimulation::SimulateAngularSpeed(RigidBody& body, float dt) {
    const Vector3 spin = Freeze(body, Engine::FreezeRotationX, body.AngularVelocity(), {});
    // The length of spin is the angular speed in radians: 3.14 with dt 0.02 turns the body by
    // about 3.6 degrees. Frozen axes were set to 0 above, so they add nothing.
    body.Owner().SetRotation(Engine::Quaternion::AngleAxis(Length(spin) * dt * Engine::RadiansToDegrees, spin) *
                             body.Owner().Rotation());
}

SweepResult PhysicsSimulation::Sweep(RigidBody& body, Vector3 target) {
    Engine::Entity& entity = body.Owner();
    const Vector3 position = entity.Position(), way = target - position, direction = Normalized(way);
    const Vector3 backOff = direction * SweepDetectOverlapThreshold;
    // The sweep starts a little behind the body, so hit.distance includes this extra way. The true
    // position must be restored before returning, because callers and the lines below rely on it.
    entity.SetPosition(position - backOff);
    Engine::RayHit hit;
    const bool collides = body.SweepTest(direction, Length(way + backOff), hit);
    entity.SetPosition(position);

    if (!collides) return {.position = target};
    // A hit at 0.35 leaves 0.25 to move. From 0.08 up to 0.1 the body stays in place but isn't
    // stuck, so it keeps its velocity along the surface. Below 0.08 it loses its velocity too.
    const float free = std::max(0.0f, hit.distance - SweepDetectOverlapThreshold);
    return {true, hit.distance < SweepDetectStuckThreshold, position + direction * free, hit.normal};
}

bool PhysicsUtils::BroadRaycast(Vector3 origin, Vector3 delta, float radius, Engine::LayerMask mask,
                                Engine::RayHit& hit) {
    Engine::Physics& physics = Engine::Physics::Current();
    const float length = Length(delta);
    // The sphere's centre stops radius short of the end, so that its front gets as far as the
    // line: length 5 and radius 1 give a cast of 4. If the line already hits, hit describes that
    // and no sphere is cast.
    return physics.Raycast(origin, delta, length, mask, hit) ||
           (length > radius && physics.SphereCast(origin, radius, delta, length - radius, mask, hit));
}

}  // namespace SyncKit
