/*
 * Deals a missile's blast damage while a sphere grows from its centre to the full radius.
 * Initialize copies what is needed from the missile, and OnEnable resets the growth for the next
 * use. Each frame then enlarges the sphere and passes newly reached colliders to Strike, until the
 * full radius is reached and the end is announced.
 */
#include "match/jets/weapons/AreaExplosion.h"

#include <algorithm>

#include "data/game/GameUtils.h"
#include "data/match/MissileData.h"
#include "engine/physics/Physics.h"
#include "match/jets/state/CollisionReference.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/IShip.h"
#include "match/jets/state/Identity.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<AreaExplosion> registered;

void AreaExplosion::Initialize(const MissileComponent& missile) {
    source.missileConsumableId = missile.config->id;
    source.damageType = DamageType::AreaExplosion;
    // The object is reused, so values of an earlier shooter must be overwritten even if this
    // missile has none.
    source.jetIndex = 0;
    shooterTeam = Team::None;
    if (missile.shooter) {
        if (auto id = missile.shooter->Get<IdComponent>()) source.jetIndex = id->jetIndex;
        if (auto team = missile.shooter->Get<TeamComponent>()) shooterTeam = team->team;
    }
    totalDamage = missile.config->damage;
    damageMultiplier = missile.damageMultiplier;
    cargoDamageMultiplier = missile.config->cargoDamageMultiplier;
    Owner().SetPosition(missile.Owner().Position());
}

void AreaExplosion::OnEnable() {
    radius = 0;
    exploded = false;
    struck.clear();
}

void AreaExplosion::OnFrame() {
    if (exploded) return;
    // The cap makes the last check use exactly the full radius. At 300 metres per second, 60
    // metres take 0.2 seconds.
    radius = std::min(radius + GetWorld().Time().Delta() * AreaGrowthOverTime, explosionRadius);
    Engine::Collider* reached[32];
    const int count = Engine::Physics::Of(GetWorld())
                          .OverlapSphere(Owner().Position(), radius, MaskOfLayers({Layer::Plane}), reached);
    for (int i = 0; i < count; ++i) {
        // The growing sphere keeps finding the colliders that it reached in earlier frames.
        if (std::find(struck.begin(), struck.end(), reached[i]) != struck.end()) continue;
        struck.push_back(reached[i]);
        Strike(*reached[i]);
    }
    if (radius < explosionRadius) return;
    // Set before the event, because a listener may cause the explosion to be enabled again, and a
    // later write would undo that reset.
    exploded = true;
    OnExplosionFinished();
}

void AreaExplosion::Strike(const Engine::Collider& other) {
    auto reference = other.Get<CollisionReference>();
    auto team = other.Owner().GetInParents<TeamComponent>();
    if (!reference || !reference->owner || !team || team->team == shooterTeam) return;
    const float distance = Distance(Owner().Position(), other.Owner().Position());
    // Falls linearly to 0 at the edge: with a radius of 60, a target 15 away takes 0.75 of the
    // damage. A collider can be reached while its entity's position is still outside, hence the
    // clamp.
    const float share = explosionRadius > 0 ? Engine::Clamp01(1 - distance / explosionRadius) : 0;
    float amount = share * totalDamage * damageMultiplier;
    if (reference->owner->Get<IShipPart>()) amount *= cargoDamageMultiplier;
    if (auto health = reference->owner->Get<HealthComponent>()) health->Damage(&source, amount);
}

}  // namespace Stratolance::Match
