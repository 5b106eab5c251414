#pragma once

#include <string>

#include "match/net/scheme/Scheme.h"

namespace Stratolance::Match {

/// What caused some damage. Match results contain these names.
enum class DamageType : int32_t {
    /// Contact with terrain or any other obstacle.
    None = 0,
    Missile = 1,
    MachineGun = 2,
    Overtime = 3,
    JetCollision = 4,
    LeftBattleZone = 5,
    AreaExplosion = 6,
};

/// Who caused some damage, and how.
struct DamageSource {
    /// Index of the attacking jet; -1 if it is unknown. A jet that damages itself has its own index here.
    int32_t jetIndex = 0;
    std::string missileConsumableId;
    DamageType damageType = DamageType::None;

    void OnSerialize(SchemeSerialization::Scheme& scheme) {
        scheme.SetAll(jetIndex, missileConsumableId);
        scheme.SetAs<int16_t>(damageType);
    }
    friend bool operator==(const DamageSource&, const DamageSource&) = default;
};

/// The result of a hit. amount is the damage after all multipliers; 0 if none was applied.
struct DamageReport {
    float amount = 0;
    bool killingBlow = false;

    void OnSerialize(SchemeSerialization::Scheme& scheme) { scheme.SetAll(amount, killingBlow); }
    friend bool operator==(const DamageReport&, const DamageReport&) = default;
};

}  // namespace Stratolance::Match
