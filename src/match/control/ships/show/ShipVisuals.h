#pragma once

#include "engine/render/Renderer.h"
#include "match/control/ships/GameplayShipsController.h"

namespace Engine {
class ParticleSystem;
}

namespace Stratolance::Match {

class SmoothMotion;

/// Rotates its entity around one of the entity's own axes. If it has a renderer, it rotates only while the renderer is
/// visible.
class SimpleRotator : public Engine::Component {
public:
    /// Degrees per second.
    float RotationSpeed() const { return actualRotation; }
    void SetRotationSpeed(float value) { actualRotation = value; }
    void SetAxis(Engine::Vector3 value) { axis = value; }
    /// Slows the rotation down, until it stops a second later.
    void SlowDown() { slowing = -actualRotation; }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Vector3 axis{0, 1, 0};
    float rotationSpeed = 0, rotationRandomMax = 0;
    /// If true, the speed is a random value between rotationSpeed and rotationRandomMax.
    bool randomRotation = false;
    Engine::Ref<Engine::Renderer> renderer;
    bool hasRenderer = false;
    float actualRotation = 0;
    /// Change of the speed per second.
    float slowing = 0;
};

/// Removes the entity of an explosion when the explosion is over.
class ShipExplosion : public Engine::Component {
public:
    void OnEnable() override;
};

/// Creates the visible hull and parts of a ship, without any movement. See ShipShape for the names of models.
void ShowShip(const std::string& model, Engine::Entity& parent);

/// The visible parts of a ship: its model, fires and destruction. Created when the ship first enters the match.
class ShipVisuals : public Engine::Component {
public:
    void OnCreate() override;
    void OnStart() override;

private:
    /// Null if the scene has none.
    static SmoothMotion* Motion();
    void ShowPart(int index, Engine::Entity& model);
    void HandlePartDestroyed(int index);
    void HandleDestroyed();

    Companion<Ship> ship{this};
    Engine::Ref<Engine::Entity> model;
    // By part index. Null for parts that don't rotate, and for parts that were never on fire
    std::vector<Engine::Ref<SimpleRotator>> rotators;
    std::vector<Engine::Ref<Engine::ParticleSystem>> aftermaths;
    Engine::Subscriptions subscriptions;
};

/// Adds visuals and sounds to every ship if the match is drawn. Place it on the entity of the GameplayShipsController.
class ShipsShow : public Engine::Component {
public:
    void OnCreate() override;

private:
    Engine::Subscription finishLine;
};

}  // namespace Stratolance::Match
