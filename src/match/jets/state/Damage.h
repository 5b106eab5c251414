#pragma once

#include <string>

#include "match/net/scheme/Scheme.h"

namespace Stratolance::Match {

/// What destroyed or hurt something. The names are written into match results.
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

/// Who or what did some damage.
struct DamageSource {
    /// The damaged jet's own index when it hurt itself.
    int32_t jetIndex = 0;
    std::string missileConsumableId;
    DamageType damageType = DamageType::None;

    void OnSerialize(SchemeSerialization::Scheme& scheme) {
        scheme.Set(jetIndex);
        scheme.Set(missileConsumableId);
        scheme.SetAs<int16_t>(damageType);
    }
    friend bool operator==(const DamageSource&, const DamageSource&) = default;
};

/// What a hit did: the damage after all multipliers, 0 when nothing was applied.
struct DamageReport {
    float amount = 0;
    bool killingBlow = false;

    void OnSerialize(SchemeSerialization::Scheme& scheme) {
        scheme.Set(amount);
        scheme.Set(killingBlow);
    }
    friend bool operator==(const DamageReport&, const DamageReport&) = default;
};

}  // namespace Stratolance::Match
