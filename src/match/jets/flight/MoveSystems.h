#pragma once

#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/PhysicsComponent.h"

namespace Stratolance::Match {

class PhysicsSystem;

/// Base class of the control schemes, which fly the jet according to its input. A jet has several; only the one that
/// Snapshot::inputScheme selects handles the input.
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

/// The stick controls pitch and yaw; tilting the phone controls roll.
class AdvancedMoveSystem : public MoveSystem {
public:
    AdvancedMoveSystem() : MoveSystem(InputScheme::Advanced) {}
    /// Aligns the camera with the jet. Call it after the jet was placed somewhere.
    void ResetCameraRotation();

private:
    void HandleInput(const InputComponent::Snapshot& snapshot) override;
    Companion<PhysicsSystem> physicsSystem{this};
};

/// The stick controls pitch and roll.
class HybridMoveSystem : public MoveSystem {
public:
    HybridMoveSystem() : MoveSystem(InputScheme::Hybrid) {}

private:
    void HandleInput(const InputComponent::Snapshot& snapshot) override;
    Companion<PhysicsSystem> physicsSystem{this};
};

/// State of the basic control scheme that is kept from tick to tick.
class BasicMoveComponent : public Engine::Component {
public:
    /// `pitch` is the part of the pitch command that holds the flight path, from -1 to 1. `pitchInfluence` is its ratio
    /// to the whole pitch command of the last tick, which also contains the player's input.
    float pitch = 0, pitchInfluence = 0;
    /// Correction of the bank in degrees, -30 to 30.
    float roll = 0;
    float yaw = 0;
    /// Bank error in degrees at which the jet stops pulling.
    float flow = 0;
    /// How hard the jet may pull at the moment, from 0 to 1.
    float flowFactor = 0;
    /// How fast the camera levels out, in radians per second.
    float adjustSpeed = 0;
    /// True while the camera turns back to the world's up direction.
    bool reorienting = false;

    /// Resets everything for the jet's next life.
    void Reset();
    /// Returns the pilot's up direction, which lies between the world's and the camera's.
    static Engine::Vector3 ReferenceUp(const CameraComponent& camera);
    /// Levels the camera once the stick is released after a manoeuvre.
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
