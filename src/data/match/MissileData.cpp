/*
 * Looks up missiles by id or by prefix in the remote configuration, and can replace the table with
 * a fixed one for the tutorial. Lookups return references and pointers to the entries of the
 * configuration, not copies.
 */
#include "data/match/MissileData.h"

#include "data/MissingEntry.h"

namespace Stratolance {

void Missile::Describe(Engine::Fields& fields) {
    fields("Id", id)("AccelerationDelay", accelerationDelay)("Damage", damage)("MissAngle", missAngle);
    fields("ReloadDelay", reloadDelay)("RotationDelay", rotationDelay)("TargetAngularForce", targetAngularForce);
    fields("TargetSpeed", targetSpeed)("BypassFlare", bypassFlare)("ExtraMissile", extraMissile);
    fields("MaxDistanceMultiplier", maxDistanceMultiplier)("TimeToLockMultiplier", timeToLockMultiplier);
    fields("IsRapidFire", isRapidFire)("HasAutoAim", hasAutoAim)("HasAreaExplosion", hasAreaExplosion);
    fields("IsRadarJam", isRadarJam)("Tier", tier)("CargoDamageMultiplier", cargoDamageMultiplier);
    fields("VisionConePivotOffset", visionConePivotOffset)("UpgradeInfo", upgradeInfo);
}

// Clears the table first, so that no missile from the server remains. maxPerMatch keeps its value.
void MissileConfig::ResetMissiles() {
    missiles.clear();
    for (auto [id, damage] : {std::pair{MissileType::Default, 1.0f}, std::pair{MissileType::Strong, 3.0f}}) {
        // The two missiles differ only in id and damage. Members that aren't named here keep the
        // defaults of Missile, such as 8 s of reloading and tier 1. The names must follow the
        // order of declaration in the struct.
        missiles[id] = {.id = id,
                        .damage = damage,
                        .targetSpeed = 429,
                        .accelerationDelay = 2,
                        .targetAngularForce = 1.7f,
                        .rotationDelay = 1.25f};
    }
}

const Missile& MissileData::Get(std::string_view missileId) const {
    return EntryOf(*this, RemoteConfig().missiles, missileId);
}

// Compares only the start of the id: "missile_fast" finds both "missile_fast" and
// "missile_fast_2". An empty prefix matches all missiles, and an unknown one gives an empty list.
// Don't keep the pointers across a change of the configuration such as ResetMissiles.
std::vector<const Missile*> MissileData::GetAllTiersOfMissile(std::string_view prefix) const {
    std::vector<const Missile*> tiers;
    for (auto& [id, missile] : RemoteConfig().missiles) {
        if (id.starts_with(prefix)) tiers.push_back(&missile);
    }
    return tiers;
}

void MissileConfig::Describe(Engine::Fields& fields) {
    fields("MaxPerMatch", maxPerMatch)("Missiles", missiles);
}

}  // namespace Stratolance
