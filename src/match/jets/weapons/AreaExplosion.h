#pragma once

#include <string>
#include <vector>

#include "data/match/Team.h"
#include "engine/physics/Collider.h"
#include "match/jets/state/MissileComponent.h"

namespace Stratolance::Match {

/// The blast of a missile: a growing sphere that damages enemies when it reaches them. The damage decreases with their
/// distance. Pooled.
class AreaExplosion : public Engine::Component {
public:
    /// Speed at which the sphere's radius grows, in metres per second.
    static constexpr float AreaGrowthOverTime = 300;

    Engine::Event<> OnExplosionFinished;

    /// Takes position, damage and shooter from the missile.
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
    /// Colliders that were already damaged; each is damaged only once.
    std::vector<const Engine::Collider*> struck;
};

}  // namespace Stratolance::Match
