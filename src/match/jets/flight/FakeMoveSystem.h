#pragma once

#include "engine/base/Curve.h"
#include "match/jets/flight/MoveSystems.h"

namespace Stratolance {
class JetMovementData;
}

namespace Stratolance::Match {

/// A simpler flight model for the basic control scheme: the stick turns the flight path, and the nose follows it. A
/// jet's template contains either this system or BasicMoveSystem.
class FakeMoveSystem : public MoveSystem {
public:
    FakeMoveSystem() : MoveSystem(InputScheme::Basic) {}

    /// Returns the gravity in metres per second². support says how well the air carries the jet, from 0 to 1; direction
    /// is the direction of flight.
    static Engine::Vector3 GetGravity(float support, Engine::Vector3 direction);
    static float GetDrag(Engine::Vector2 stick, bool braking);

    void SystemSetup() override;
    bool StopsWhenDestroyed() const override { return true; }
    void Describe(Engine::Fields& fields) override;

private:
    void HandleInput(const InputComponent::Snapshot& snapshot) override;

    Companion<BasicMoveComponent> basicMoveComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<AnimationComponent> animationComponent{this};
    const JetMovementData* movementData = nullptr;
    float maneuverability = 0, maxThrust = 0;
    /// How well the air carries the jet, from 0 to 1: by its height as a fraction of the maximum height, and by its
    /// speed as a fraction of the top speed.
    Engine::Curve airSupportHeightCurve = Engine::Curve::Through({{0, 1}, {0.8f, 1}, {1, 0.5f}, {1.1f, 0}});
    Engine::Curve airSupportVelocityCurve = Engine::Curve::Through({{0, 0}, {0.25f, 0.6f}, {0.5f, 1}, {1, 1}});
};

}  // namespace Stratolance::Match
