#pragma once

#include <vector>

#include "engine/render/Particles.h"

/// Small fires of a fight that no pool has: where guns shoot and bullets strike, and flares.
class CombatEffects {
public:
    CombatEffects();

    /// Of a bullet that struck something.
    void Spark(Engine::Vector3 place) { sparks->EmitAt(place, 9); }
    void Flash(Engine::Vector3 muzzle) { flashes->EmitAt(muzzle, 1); }
    void DropFlare(Engine::Vector3 place, Engine::Vector3 velocity);
    /// Specks in the air that show the player's speed, 0 to 1.
    void ShowWind(const Engine::Entity& camera, float speed);
    /// Once a frame.
    void Update(float seconds);

private:
    struct Flare {
        Engine::ParticleSystem* fire;
        Engine::Vector3 velocity;
        float seconds = 0;
    };

    Engine::ParticleSystem *sparks, *flashes, *wind;
    std::vector<Flare> flares;
    size_t nextFlare = 0;
};
