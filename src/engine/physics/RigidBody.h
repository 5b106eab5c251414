#pragma once

#include "engine/physics/Collider.h"

namespace Engine {

struct RayHit;
namespace Detail {
class BodySolver;
}

/// Force (or torque) acts during the next step and depends on the body's mass. VelocityChange is added to the velocity
/// at once and ignores the mass.
enum class ForceMode { Force, VelocityChange };

/// World axes along which a body can't move or around which it can't turn. Add the values to combine them.
enum FrozenAxes : int {
    FreezePositionX = 2,
    FreezePositionY = 4,
    FreezePositionZ = 8,
    FreezeRotationX = 16,
    FreezeRotationY = 32,
    FreezeRotationZ = 64,
};

/// Joins the colliders on its entity and its descendants into one moving body. A kinematic body is moved only by code.
/// Any other body is moved by its velocity, forces and gravity, and collides with colliders that aren't triggers.
class RigidBody : public Component {
public:
    bool Kinematic() const { return kinematic; }
    void SetKinematic(bool value) { kinematic = value; }
    float Mass() const { return mass; }
    /// Does nothing if the value isn't greater than 0.
    void SetMass(float value) { mass = value > 0 ? value : mass; }
    bool UsesGravity() const { return useGravity; }
    void SetUsesGravity(bool value) { useGravity = value; }
    /// Fraction of the velocity that is lost per second.
    float Drag() const { return drag; }
    void SetAngularDrag(float value) { angularDrag = value; }
    /// A sum of FrozenAxes values.
    int Frozen() const { return frozen; }
    void SetFrozen(int value) { frozen = value; }

    /// Velocity in units per second, and angular velocity in radians per second. Kinematic bodies only store the values
    /// and aren't moved by them.
    Vector3 Velocity() const { return velocity; }
    void SetVelocity(Vector3 value) { velocity = value; }
    Vector3 AngularVelocity() const { return angularVelocity; }
    void SetAngularVelocity(Vector3 value) { angularVelocity = value; }
    void AddForce(Vector3 value, ForceMode mode = ForceMode::Force);
    void AddTorque(Vector3 value, ForceMode mode = ForceMode::Force);
    /// Like AddTorque, with the torque in the body's local axes.
    void AddRelativeTorque(Vector3 value, ForceMode mode = ForceMode::Force);

    /// Moves the entity at once, and lets the next physics step report all triggers along the path, nearest first. Use
    /// it for fast objects such as bullets: Entity::SetPosition would skip the triggers in between.
    void MovePosition(Vector3 position);
    /// Finds the first collider that this body would hit if it moved along the direction. Returns false if there is
    /// none. Checks only layers that the body collides with, and ignores colliders that it already touches.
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
    /// Position before the first MovePosition since the last step.
    Vector3 movedFrom;
    /// True if MovePosition was called since the last step.
    bool moving = false;
    /// Index in PhysicsParts::bodies, or -1 if the body isn't active.
    int32_t index = -1;
};

}  // namespace Engine
