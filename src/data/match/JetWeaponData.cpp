/*
 * Names the settings of the machine gun and of the missiles for Engine::Fields. JetWeaponConfig
 * nests the two structs under separate names.
 */
#include "data/match/JetWeaponData.h"

namespace Stratolance {

void JetMachineGunConfig::Describe(Engine::Fields& fields) {
    fields("BulletCooldown", bulletCooldown)("MaxDistance", maxDistance);
    fields("TargetSphereMinRadius", targetSphereMinRadius)("TargetSpherePosLerp", targetSpherePosLerp);
    fields("TargetSphereRadiusMultiplier", targetSphereRadiusMultiplier)("AutoAimFactor", autoAimFactor);
    fields("Angle", angle);
}

// "Range" and "Angle" need no prefix: the nesting keeps this angle apart from the gun's.
void JetMissileConfig::Describe(Engine::Fields& fields) {
    fields("TimeToLock", timeToLock)("TimeToChangeTarget", timeToChangeTarget)("Range", range)("Angle", angle);
}

}  // namespace Stratolance
