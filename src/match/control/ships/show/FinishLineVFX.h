#pragma once

#include "engine/render/Particles.h"
#include "match/control/ships/GameplayShipsController.h"

namespace Stratolance::Match {

/// A ring of light at the end of an escorted ship's path, until the ship is destroyed. Its colour depends on the
/// player's team.
class FinishLineVFX : public Engine::Component {
public:
    /// Call it after the ship has been set up.
    void Show(const Ship& ship);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    Engine::Color attackerColor = Engine::Color::Rgb(0xFF5A45), defenderColor = Engine::Color::Rgb(0x5CC8FF);
    std::vector<Engine::Ref<Engine::ParticleSystem>> particleSystems;
    /// Radius in metres, and number of lights per second.
    float radius = 130, rate = 70;
    /// Number of lights to emit; the fraction is kept for the next frame.
    float lights = 0;
    /// Null before Show.
    Engine::Ref<const Ship> ship;
};

}  // namespace Stratolance::Match
