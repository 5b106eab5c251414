#pragma once

#include "engine/render/Particles.h"
#include "match/control/ships/GameplayShipsController.h"

namespace Stratolance::Match {

/// A ring of light where escorted ships are safe, in the colour of what that means to the player.
class FinishLineVFX : public Engine::Component {
public:
    /// Once the ships have their ways.
    void Show(const GameplayShipsController& ships);

    void Describe(Engine::Fields& fields) override;
    void OnFrame() override;

private:
    Engine::Color attackerColor = Engine::Color::Rgb(0xFF5A45), defenderColor = Engine::Color::Rgb(0x5CC8FF);
    std::vector<Engine::Ref<Engine::ParticleSystem>> particleSystems;
    /// In metres, and lights a second.
    float radius = 130, rate = 70;
    /// That are due.
    float lights = 0;
    bool shown = false;
};

}  // namespace Stratolance::Match
