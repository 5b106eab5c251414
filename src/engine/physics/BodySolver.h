#pragma once

#include <memory>

namespace Engine {
class RigidBody;
}

namespace Engine::Detail {

struct PhysicsParts;

/// Simulates the non-kinematic rigid bodies of a world with Bullet. Creates no simulation, and costs nothing, as long
/// as every body is kinematic.
class BodySolver {
public:
    explicit BodySolver(PhysicsParts& parts);
    ~BodySolver();

    void Step(float seconds);
    /// Removes the body from the simulation. Call it before the body is disabled or destroyed.
    void Forget(RigidBody& body);

private:
    struct Dynamics;

    PhysicsParts& parts;
    std::unique_ptr<Dynamics> dynamics;
};

}  // namespace Engine::Detail
