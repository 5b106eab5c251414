#pragma once

#include <vector>

#include "engine/render/Particles.h"
#include "match/jets/weapons/Bullets.h"
#include "match/jets/weapons/Missiles.h"

/// Fire, smoke and sparks of a fight, made in advance and used in turn.
class CombatEffects {
public:
    CombatEffects();

    void Explode(Engine::Vector3 place, bool large);
    /// Of a bullet that struck something.
    void Spark(Engine::Vector3 place);
    void Flash(Engine::Vector3 muzzle);
    void DropFlare(Engine::Vector3 place, Engine::Vector3 velocity);

    void Follow(Stratolance::Match::BulletComponent& bullet);
    /// Trails smoke behind it until it explodes.
    void Follow(Stratolance::Match::MissileComponent& missile);
    /// share: of the way from the last tick to the next.
    void Update(float share);

    /// Missiles that exploded since the last call.
    std::vector<Engine::Vector3> TakeExplosions() { return std::exchange(explosions, {}); }

private:
    struct Smoke {
        Engine::Entity* root;
        Engine::TrailRenderer* ribbon;
        Engine::ParticleSystem* flame;
        Engine::Ref<Stratolance::Match::MissileComponent> missile;
        uint32_t use = 0;
        Engine::Subscription exploded;
    };
    struct Flare {
        Engine::Entity* root;
        Engine::ParticleSystem* fire;
        Engine::Vector3 velocity;
        float seconds = 0;
    };
    struct Tracer {
        Engine::Ref<Stratolance::Match::BulletComponent> bullet;
        Engine::Entity* streak;
    };

    std::vector<Engine::ParticleSystem*> large, small;
    Engine::ParticleSystem* sparks;
    Engine::ParticleSystem* flashes;
    size_t nextLarge = 0, nextSmall = 0, nextSmoke = 0, nextFlare = 0;
    std::vector<Smoke> smokes;
    std::vector<Flare> flares;
    std::vector<Tracer> tracers;
    std::shared_ptr<Engine::Material> tracerGlow;
    std::shared_ptr<Engine::Mesh> tracerMesh;
    std::vector<Engine::Vector3> explosions;
};
