/*
 * Registers bodies with their world's physics while they are enabled, collects the forces and
 * velocities given to them, and tests where a body would hit something. Forces and torques add up
 * until they are used in a step, while velocity changes take effect on the stored velocity
 * directly.
 */
#include "engine/physics/RigidBody.h"

#include "engine/physics/PhysicsParts.h"

namespace Engine {
namespace {
const RegisterComponents<RigidBody> registered;
}

void RigidBody::OnEnable() {
    Physics::Of(GetWorld()).parts->Add(*this);
}

void RigidBody::OnDisable() {
    Physics::Of(GetWorld()).parts->Remove(*this);
    // Forces not yet used are dropped, so they don't act when the body is enabled again. The
    // velocities stay.
    force = torque = {};
}

void RigidBody::AddForce(Vector3 value, ForceMode mode) {
    (mode == ForceMode::Force ? force : velocity) += value;
}
void RigidBody::AddTorque(Vector3 value, ForceMode mode) {
    (mode == ForceMode::Force ? torque : angularVelocity) += value;
}
void RigidBody::AddRelativeTorque(Vector3 value, ForceMode mode) {
    AddTorque(Owner().Rotation() * value, mode);
}

void RigidBody::MovePosition(Vector3 position) {
    // This must come before SetPosition, because it records the current position as the start of
    // the path.
    Physics::Of(GetWorld()).parts->BeginMove(*this);
    Owner().SetPosition(position);
}

bool RigidBody::SweepTest(Vector3 direction, float length, RayHit& hit) const {
    Detail::PhysicsParts& parts = *Physics::Of(GetWorld()).parts;
    parts.Sync();
    direction = Normalized(direction);
    if (direction == Vector3() || !IsFinite(direction)) return false;
    bool found = false;
    for (size_t i = 0; i < parts.known.size(); ++i) {
        const Detail::Known& own = parts.known[i];
        if (!own.collider || own.body != this) continue;
        Detail::Box way = own.bounds;
        // The box covers the collider at both ends of the sweep, and so everything it could meet
        // in between.
        way.Include({way.low + direction * length, way.high + direction * length});
        for (LayerMask left = parts.touches[own.layer] & parts.usedLayers; left; left &= left - 1) {
            parts.layers[std::countr_zero(left)].Within(way, [&](int id) {
                const Detail::Known& other = parts.known[size_t(id)];
                Detail::PathHit at;
                if (other.body == this || !Sweep(own.shape, direction, length, other.shape, at)) return;
                found = true;
                // Later sweeps reach only as far as this hit, also those of the body's other
                // colliders. After a hit at 6 on a length of 10, only something nearer than 6 can
                // replace it.
                length = at.distance;
                hit = {other.collider, at.point, at.normal, at.distance};
            });
        }
    }
    return found;
}

void RigidBody::Describe(Fields& fields) {
    fields("kinematic", kinematic)("mass", mass)("useGravity", useGravity)("drag", drag)("angularDrag", angularDrag);
    fields("frozen", frozen)("velocity", velocity)("angularVelocity", angularVelocity);
}

}  // namespace Engine
