/*
 * Maps the bullet settings to their names in the configuration: speed, damage, the decay of damage
 * with age, and collider radius.
 */
#include "data/match/BulletData.h"

namespace Stratolance {

void BulletConfig::Describe(Engine::Fields& fields) {
    fields("BulletVelocity", bulletVelocity)("BulletDamage", bulletDamage);
    fields("BulletDamageDecayLerp", bulletDamageDecayLerp)("BulletDamageDecayMinTick", bulletDamageDecayMinTick);
    fields("BulletDamageDecayMaxTick", bulletDamageDecayMaxTick)("BulletColliderRadius", bulletColliderRadius);
}

}  // namespace Stratolance
