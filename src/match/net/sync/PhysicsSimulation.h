#pragma once

#include "engine/physics/Physics.h"
#include "match/net/sync/Uid.h"

namespace SyncKit {

struct SweepResult {
    bool didCollide = false;
    bool isStuck = false;
    Engine::Vector3 position;
    Engine::Vector3 collisionNormal;
};

/// Moves one rigid body outside the physics step, with gravity. The body slides along obstacles.
class PhysicsSimulation {
public:
    /// Distance behind the body at which a sweep begins, so that it finds what the body already touches.
    static constexpr float SweepDetectOverlapThreshold = 0.1f;
    /// The body can't move if the sweep meets an obstacle within this distance.
    static constexpr float SweepDetectStuckThreshold = 0.08f;

    /// Moves the body by one fixed step. Does nothing if the body is kinematic.
    static void Simulate(Engine::RigidBody& body);
    static void Simulate(Engine::RigidBody& body, float dt);
    static void SimulateVelocity(Engine::RigidBody& body, float dt);
    static void SimulateAngularSpeed(Engine::RigidBody& body, float dt);
    /// Returns how far the body would get on its way to target.
    static SweepResult Sweep(Engine::RigidBody& body, Engine::Vector3 target);
};

class PhysicsUtils {
public:
    /// True if there is an obstacle along delta: on the line itself, or within radius of it.
    static bool BroadRaycast(Engine::Vector3 origin, Engine::Vector3 delta, float radius, Engine::LayerMask mask,
                             Engine::RayHit& hit);
};

/// An object that can be simulated again from the state in which it was spawned.
class SimulatedBehaviour : public Engine::Component {
public:
    virtual void OnSerializeSpawn(Scheme& scheme) = 0;
};

}  // namespace SyncKit
