#pragma once

#include "engine/render/Renderer.h"
#include "match/control/ships/GameplayShipsController.h"

namespace Engine {
class ParticleSystem;
}

namespace Stratolance::Match {

/// Turns its object about one of its own axes, while its renderer, if it has one, is seen.
class SimpleRotator : public Engine::Component {
public:
    /// Degrees per second.
    float RotationSpeed() const { return actualRotation; }
    void SetRotationSpeed(float value) { actualRotation = value; }
    void SetAxis(Engine::Vector3 value) { axis = value; }
    /// It stands still a second later.
    void SlowDown() { slowing = -actualRotation; }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Vector3 axis{0, 1, 0};
    float rotationSpeed = 0, rotationRandomMax = 0;
    /// Any speed between the two.
    bool randomRotation = false;
    Engine::Ref<Engine::Renderer> renderer;
    bool hasRenderer = false;
    float actualRotation = 0;
    /// Change per second.
    float slowing = 0;
};

/// On the picture of an explosion: removes it when it is over.
class ShipExplosion : public Engine::Component {
public:
    void OnEnable() override;
};

/// Its hull and all its parts, at rest. A name of ShipShape.
void ShowShip(const std::string& model, Engine::Entity& parent);

/// What players see of a ship: its model, burning parts and its end. It makes them when the ship first takes part.
class ShipVisuals : public Engine::Component {
public:
    void OnCreate() override;

private:
    void ShowPart(int index, Engine::Entity& model);
    void HandlePartDestroyed(int index);
    void HandleDestroyed();

    Companion<Ship> ship{this};
    Engine::Ref<Engine::Entity> model;
    // By part; not all parts turn
    std::vector<Engine::Ref<SimpleRotator>> rotators;
    std::vector<Engine::Ref<Engine::ParticleSystem>> aftermaths;
    Engine::Subscriptions subscriptions;
};

/// Beside the ships controller of a match that somebody sees: gives every ship its looks and sounds.
class ShipsShow : public Engine::Component {
public:
    void OnCreate() override;

private:
    Engine::Subscription finishLine;
};

}  // namespace Stratolance::Match
