/*
 * Finds the health that a hit on a collider reduces: the owner's own, or else that of the ship's
 * nearest active part.
 */
#include "match/jets/state/CollisionReference.h"

#include <limits>

#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/IShip.h"

namespace Stratolance::Match {

static HealthComponent* NearestPart(const IShip& ship, Engine::Vector3 place) {
    HealthComponent* nearest = nullptr;
    float least = std::numeric_limits<float>::infinity();
    for (auto& part : ship.Parts()) {
        if (!part || !part->IsActiveAndEnabled()) continue;
        // Squared distances are enough for comparing. For a hit at z = 10, parts at z = 4 and z =
        // 13 give 36 and 9, so the second is chosen. On a tie the earlier part stays.
        const float distance = LengthSquared(part->Owner().LocalPosition() - place);
        if (distance >= least) continue;
        least = distance;
        nearest = part->healthComponent.Get();
    }
    return nearest;
}

HealthComponent* CollisionReference::HealthAt(Engine::Vector3 point) const {
    if (!owner) return nullptr;
    if (auto health = owner->Get<HealthComponent>()) return health;
    const IShip* ship = owner->Get<IShip>();
    // Compare positions in the hull's space: the shot may have hit the ship's echo, which is elsewhere.
    return ship ? NearestPart(*ship, Owner().InverseTransformPoint(point)) : nullptr;
}

}  // namespace Stratolance::Match
