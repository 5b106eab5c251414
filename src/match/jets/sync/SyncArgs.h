#pragma once

#include <string>

#include "match/jets/state/Damage.h"

namespace Stratolance::Match {

using SchemeSerialization::Scheme;

// What the match server tells the phones of jets and missiles. The order of the fields is that on the wire.

/// A jet in one tick.
struct JetSyncArgs {
    Engine::Quaternion rotation;
    Engine::Vector3 position, velocity;
    /// Of its gun.
    Engine::Vector3 targetPosition;
    bool shooting = false;

    void OnSerialize(Scheme& scheme) {
        scheme.Set(rotation);
        scheme.Set(position);
        scheme.Set(velocity);
        scheme.Set(targetPosition);
        scheme.Set(shooting);
    }
    bool IsFinite() const {
        return Engine::IsFinite(rotation) && Engine::IsFinite(position) && Engine::IsFinite(velocity) &&
               Engine::IsFinite(targetPosition);
    }
};

/// A missile that a jet has just fired.
struct JetShootMissileArgs {
    Engine::Quaternion rotation;
    Engine::Vector3 position;
    /// By which the missile's own routes are named.
    int32_t id = 0;
    /// The player's own phone knows its missile by it.
    int32_t shotIndex = 0;
    /// -1: it follows nobody.
    int32_t targetId = -1;
    std::string missileId;

    void OnSerialize(Scheme& scheme) {
        scheme.Set(rotation);
        scheme.Set(position);
        scheme.Set(id);
        scheme.Set(shotIndex);
        scheme.Set(targetId);
        scheme.Set(missileId);
    }
};

struct JetDamageArgs {
    float amount = 0;
    DamageSource source;

    void OnSerialize(Scheme& scheme) {
        scheme.Set(amount);
        scheme.Set(source);
    }
};

struct JetRadarJamArgs {
    bool active = false;

    void OnSerialize(Scheme& scheme) { scheme.Set(active); }
};

/// A missile in one tick.
struct MissileSyncArgs {
    Engine::Quaternion rotation;
    Engine::Vector3 position;
    float speed = 0;
    Engine::Vector3 angularForce;

    void OnSerialize(Scheme& scheme) {
        scheme.Set(rotation);
        scheme.Set(position);
        scheme.Set(speed);
        scheme.Set(angularForce);
    }
    bool IsFinite() const {
        return Engine::IsFinite(rotation) && Engine::IsFinite(position) && std::isfinite(speed) &&
               Engine::IsFinite(angularForce);
    }
};

/// The names of the calls about one jet.
struct JetRoutes {
    explicit JetRoutes(int32_t jetIndex) : jet("jet#" + std::to_string(jetIndex) + "/") {}

    std::string jet;
    std::string sync = jet + "sync", shootMissile = jet + "shootMissile", damage = jet + "damage", heal = jet + "heal";
    std::string useFlare = jet + "useFlare", activateEnhancement = jet + "activateEnhancement";
    std::string changeRadarJamState = jet + "changeRadarJamState", changeMissileSlot = jet + "changeMissileSlot";
};

/// The names of the calls about one missile.
struct MissileRoutes {
    explicit MissileRoutes(int32_t id) : missile("missile#" + std::to_string(id) + "/") {}

    std::string missile;
    std::string sync = missile + "sync", explode = missile + "explode", hit = missile + "hit", miss = missile + "miss";
    std::string targetDestroyed = missile + "targetDestroyed";
};

}  // namespace Stratolance::Match
