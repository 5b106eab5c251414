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

/// Moves one rigid body by hand, outside the physics step: with gravity, and sliding along what is in its way.
class PhysicsSimulation {
public:
    /// Units that a sweep begins behind the body, so that it finds what the body touches already.
    static constexpr float SweepDetectOverlapThreshold = 0.1f;
    /// Closer than that to the sweep's beginning, the body can't move.
    static constexpr float SweepDetectStuckThreshold = 0.08f;

    /// By one fixed step. Kinematic bodies stay where they are.
    static void Simulate(Engine::RigidBody& body);
    static void Simulate(Engine::RigidBody& body, float dt);
    static void SimulateVelocity(Engine::RigidBody& body, float dt);
    static void SimulateAngularSpeed(Engine::RigidBody& body, float dt);
    /// How far the body would get on its way to target.
    static SweepResult Sweep(Engine::RigidBody& body, Engine::Vector3 target);
};

class PhysicsUtils {
public:
    /// Whether something is on the way along delta: on the line itself, or else within radius of it.
    static bool BroadRaycast(Engine::Vector3 origin, Engine::Vector3 delta, float radius, Engine::LayerMask mask,
                             Engine::RayHit& hit);
};

/// An object that can be simulated again from its spawn state.
class SimulatedBehaviour : public Engine::Component {
public:
    virtual void OnSerializeSpawn(Scheme& scheme) = 0;
};

}  // namespace SyncKit
