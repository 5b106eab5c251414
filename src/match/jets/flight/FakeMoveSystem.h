#pragma once

#include "engine/base/Curve.h"
#include "match/jets/flight/MoveSystems.h"

namespace Stratolance {
class JetMovementData;
}

namespace Stratolance::Match {

/// A simpler flight model for the basic scheme: the stick turns the flight path itself, and the nose follows. A jet's
/// template has either this one or the BasicMoveSystem.
class FakeMoveSystem : public MoveSystem {
public:
    FakeMoveSystem() : MoveSystem(InputScheme::Basic) {}

    /// Metres per second², for how well the air carries (0 to 1) and the direction of the flight.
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
    /// How well the air carries: by the share of the greatest height, and of the top speed.
    Engine::Curve airSupportHeightCurve = Engine::Curve::Through({{0, 1}, {0.8f, 1}, {1, 0.5f}, {1.1f, 0}});
    Engine::Curve airSupportVelocityCurve = Engine::Curve::Through({{0, 0}, {0.25f, 0.6f}, {0.5f, 1}, {1, 1}});
};

}  // namespace Stratolance::Match
