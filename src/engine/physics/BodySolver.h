#pragma once

#include <memory>

namespace Engine {
class RigidBody;
}

namespace Engine::Detail {

struct PhysicsParts;

/// Moves the bodies that are not kinematic, with Bullet. Costs nothing while there are none.
class BodySolver {
public:
    explicit BodySolver(PhysicsParts& parts);
    ~BodySolver();

    void Step(float seconds);
    void Forget(RigidBody& body);

private:
    struct Dynamics;

    PhysicsParts& parts;
    std::unique_ptr<Dynamics> dynamics;
};

}  // namespace Engine::Detail
