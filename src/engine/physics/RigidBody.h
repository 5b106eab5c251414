#pragma once

#include "engine/physics/Collider.h"

namespace Engine {

struct RayHit;
namespace Detail {
class BodySolver;
}

/// Force and torque act over the next step; a change of velocity ignores the mass.
enum class ForceMode { Force, VelocityChange };

/// Axes of the world in which a body is not moved or turned; add them up.
enum FrozenAxes : int {
    FreezePositionX = 2,
    FreezePositionY = 4,
    FreezePositionZ = 8,
    FreezeRotationX = 16,
    FreezeRotationY = 32,
    FreezeRotationZ = 64,
};

/// Makes the colliders on its entity and below one moving thing. Kinematic ones go where code puts them; the others are
/// moved by velocity, forces and gravity, and bump into colliders that are no triggers.
class RigidBody : public Component {
public:
    bool Kinematic() const { return kinematic; }
    void SetKinematic(bool value) { kinematic = value; }
    float Mass() const { return mass; }
    void SetMass(float value) { mass = value > 0 ? value : mass; }
    bool UsesGravity() const { return useGravity; }
    void SetUsesGravity(bool value) { useGravity = value; }
    /// Speed lost per second, as a share of the speed.
    float Drag() const { return drag; }
    void SetAngularDrag(float value) { angularDrag = value; }
    /// A sum of FrozenAxes.
    int Frozen() const { return frozen; }
    void SetFrozen(int value) { frozen = value; }

    /// Units and radians per second. Kinematic bodies have none of their own: they keep what is set.
    Vector3 Velocity() const { return velocity; }
    void SetVelocity(Vector3 value) { velocity = value; }
    Vector3 AngularVelocity() const { return angularVelocity; }
    void SetAngularVelocity(Vector3 value) { angularVelocity = value; }
    void AddForce(Vector3 value, ForceMode mode = ForceMode::Force);
    void AddTorque(Vector3 value, ForceMode mode = ForceMode::Force);
    /// In the body's own axes.
    void AddRelativeTorque(Vector3 value, ForceMode mode = ForceMode::Force);

    /// Moves the entity now. Unlike setting the entity's place, which jumps there, the next step also finds the
    /// triggers on the way, nearest first, so nothing is too fast to hit.
    void MovePosition(Vector3 position);
    /// The first thing that one of its colliders would hit on its way, on the layers that the body's layer touches.
    /// What it touches already is ignored.
    bool SweepTest(Vector3 direction, float length, RayHit& hit) const;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct Detail::PhysicsParts;
    friend class Detail::BodySolver;

    bool kinematic = false, useGravity = true;
    float mass = 1, drag = 0, angularDrag = 0.05f;
    int frozen = 0;
    Vector3 velocity, angularVelocity, force, torque;
    /// Where the current move began.
    Vector3 movedFrom;
    bool moving = false;
    /// Among the world's bodies; -1 while it is not active.
    int32_t index = -1;
};

}  // namespace Engine
