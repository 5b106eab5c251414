#pragma once

#include <string>

#include <fmt/format.h>

#include "match/jets/state/Damage.h"

namespace Stratolance::Match {

using SchemeSerialization::Scheme;

// Messages from the match server about jets and missiles. The order of the fields is that of the network format.

/// State of a jet in one tick.
struct JetSyncArgs {
    Engine::Quaternion rotation;
    Engine::Vector3 position, velocity;
    /// The point at which the jet's gun aims.
    Engine::Vector3 targetPosition;
    bool shooting = false;

    void OnSerialize(Scheme& scheme) { scheme.SetAll(rotation, position, velocity, targetPosition, shooting); }
    bool IsFinite() const {
        return Engine::IsFinite(rotation) && Engine::IsFinite(position) && Engine::IsFinite(velocity) &&
               Engine::IsFinite(targetPosition);
    }
};

/// A missile that a jet has just fired.
struct JetShootMissileArgs {
    Engine::Quaternion rotation;
    Engine::Vector3 position;
    /// Network id of the missile, which is part of its route names.
    int32_t id = 0;
    /// Index of the shot, by which the shooter's own game recognises its missile.
    int32_t shotIndex = 0;
    /// -1 if the missile has no target.
    int32_t targetId = -1;
    std::string missileId;

    void OnSerialize(Scheme& scheme) { scheme.SetAll(rotation, position, id, shotIndex, targetId, missileId); }
};

struct JetDamageArgs {
    float amount = 0;
    DamageSource source;

    void OnSerialize(Scheme& scheme) { scheme.SetAll(amount, source); }
};

struct JetRadarJamArgs {
    bool active = false;

    void OnSerialize(Scheme& scheme) { scheme.Set(active); }
};

/// State of a missile in one tick.
struct MissileSyncArgs {
    Engine::Quaternion rotation;
    Engine::Vector3 position;
    float speed = 0;
    Engine::Vector3 angularForce;

    void OnSerialize(Scheme& scheme) { scheme.SetAll(rotation, position, speed, angularForce); }
    bool IsFinite() const {
        return Engine::IsFinite(rotation) && Engine::IsFinite(position) && std::isfinite(speed) &&
               Engine::IsFinite(angularForce);
    }
};

/// Names of the routes for one jet.
struct JetRoutes {
    explicit JetRoutes(int32_t index)
        : sync(fmt::format("jet#{0}/sync", index)),
          shootMissile(fmt::format("jet#{0}/shootMissile", index)),
          damage(fmt::format("jet#{0}/damage", index)),
          heal(fmt::format("jet#{0}/heal", index)),
          useFlare(fmt::format("jet#{0}/useFlare", index)),
          activateEnhancement(fmt::format("jet#{0}/activateEnhancement", index)),
          changeRadarJamState(fmt::format("jet#{0}/changeRadarJamState", index)),
          changeMissileSlot(fmt::format("jet#{0}/changeMissileSlot", index)) {}

    std::string sync, shootMissile, damage, heal;
    std::string useFlare, activateEnhancement, changeRadarJamState, changeMissileSlot;
};

/// Names of the routes for one missile.
struct MissileRoutes {
    explicit MissileRoutes(int32_t id)
        : sync(fmt::format("missile#{0}/sync", id)),
          explode(fmt::format("missile#{0}/explode", id)),
          hit(fmt::format("missile#{0}/hit", id)),
          miss(fmt::format("missile#{0}/miss", id)),
          targetDestroyed(fmt::format("missile#{0}/targetDestroyed", id)) {}

    std::string sync, explode, hit, miss, targetDestroyed;
};

}  // namespace Stratolance::Match
