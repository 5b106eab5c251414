#pragma once

#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/PhysicsComponent.h"

namespace Stratolance::Match {

class PhysicsSystem;

/// A control scheme: turns the controls of each tick into flight. All of a jet's schemes listen, and the one that the
/// controls name flies.
class MoveSystem : public JetSystem {
public:
    void OnEnable() override;

protected:
    explicit MoveSystem(InputScheme scheme) : scheme(scheme) {}
    virtual void HandleInput(const InputComponent::Snapshot& snapshot) = 0;

    Companion<InputComponent> inputComponent{this};
    Companion<CameraComponent> cameraComponent{this};

private:
    InputScheme scheme;
};

/// The stick pitches and turns, tilting the phone rolls.
class AdvancedMoveSystem : public MoveSystem {
public:
    AdvancedMoveSystem() : MoveSystem(InputScheme::Advanced) {}
    /// For jets that were just put somewhere.
    void ResetCameraRotation();

private:
    void HandleInput(const InputComponent::Snapshot& snapshot) override;
    Companion<PhysicsSystem> physicsSystem{this};
};

/// The stick pitches and rolls.
class HybridMoveSystem : public MoveSystem {
public:
    HybridMoveSystem() : MoveSystem(InputScheme::Hybrid) {}

private:
    void HandleInput(const InputComponent::Snapshot& snapshot) override;
    Companion<PhysicsSystem> physicsSystem{this};
};

/// What the basic scheme remembers from tick to tick.
class BasicMoveComponent : public Engine::Component {
public:
    /// How much the pilot wants to pull, -1 to 1, and how much of it the last command was.
    float pitch = 0, pitchInfluence = 0;
    /// Correction of the bank in degrees, -30 to 30.
    float roll = 0;
    float yaw = 0;
    /// Degrees of bank error at which the jet stops pulling.
    float flow = 0;
    /// How far it may pull now, 0 to 1.
    float flowFactor = 0;
    /// How fast the camera levels, in radians per second.
    float adjustSpeed = 0;
    /// The camera is turning back to the world's up.
    bool reorienting = false;

    /// Forgets the commands of the last life.
    void Reset();
    /// Where up is for the pilot: between the world's up and the camera's.
    static Engine::Vector3 ReferenceUp(const CameraComponent& camera);
    /// Turns the camera upright when the stick is released after a manoeuvre.
    void UpdateOrientation(CameraComponent& camera, const InputComponent::Snapshot& snapshot,
                           Engine::Vector3 referenceUp);
};

/// The player points the stick where the nose should go on the screen; the jet banks, pulls and levels by itself.
class BasicMoveSystem : public MoveSystem {
public:
    BasicMoveSystem() : MoveSystem(InputScheme::Basic) {}

    static float NormalizeInput(float value, float magnitude);
    static float BiasInput(float value, float bias);

private:
    void HandleInput(const InputComponent::Snapshot& snapshot) override;

    Companion<BasicMoveComponent> basicMoveComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<PhysicsSystem> physicsSystem{this};
};

}  // namespace Stratolance::Match
