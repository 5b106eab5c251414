#pragma once

#include "engine/render/Particles.h"

/// What a pilot sees of the air.
class CombatEffects {
public:
    CombatEffects();

    /// Specks in the air that show the player's speed, 0 to 1.
    void ShowWind(const Engine::Entity& camera, float speed);

private:
    Engine::ParticleSystem* wind;
};
