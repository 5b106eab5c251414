#pragma once

#include <string>
#include <vector>

#include "data/match/Team.h"
#include "engine/physics/Collider.h"
#include "match/jets/state/MissileComponent.h"

namespace Stratolance::Match {

/// The blast of a missile: a growing sphere that hurts the enemies it reaches, the less the farther away they are.
/// Pooled.
class AreaExplosion : public Engine::Component {
public:
    /// Units per second by which the sphere grows.
    static constexpr float AreaGrowthOverTime = 300;

    Engine::Event<> OnExplosionFinished;

    /// Where the missile is, and as strong as it.
    void Initialize(const MissileComponent& missile);

    void Describe(Engine::Fields& fields) override { fields("explosionRadius", explosionRadius); }
    void OnEnable() override;
    void OnFrame() override;

private:
    void Strike(const Engine::Collider& other);

    float explosionRadius = 60;
    float radius = 0;
    bool exploded = false;

    DamageSource source;
    Team shooterTeam = Team::None;
    float totalDamage = 0, damageMultiplier = 1, cargoDamageMultiplier = 1;
    /// Everything is hurt once.
    std::vector<const Engine::Collider*> struck;
};

}  // namespace Stratolance::Match
