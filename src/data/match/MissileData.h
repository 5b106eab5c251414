#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/RemoteConfigurableData.h"
#include "data/items/UpgradeInfo.h"

namespace Stratolance {

/// Types of missiles. The tables of missiles and consumables use them as ids, sometimes followed by a tier
/// ("missile_fast_2").
struct MissileType {
    static constexpr const char* None = "";
    static constexpr const char* Default = "missile_default";
    static constexpr const char* Fast = "missile_fast";
    static constexpr const char* Strong = "missile_strong";
    static constexpr const char* Tracking = "missile_tracking";
    static constexpr const char* Cluster = "missile_cluster";
    static constexpr const char* AutoAim = "missile_auto_aim";
    static constexpr const char* RadarJammer = "missile_radar_jammer";
    static constexpr const char* LongRange = "missile_long_range";
    static constexpr const char* RapidFire = "missile_rapid_fire";
};

struct Missile {
    std::string id;
    /// Damage of a direct hit, or at the centre of an area explosion.
    float damage = 1;
    /// Top speed in metres per second (jets fly at 120 to 230), and seconds that the missile needs to reach it.
    float targetSpeed = 400, accelerationDelay = 1;
    /// Highest turn rate in radians per second, and seconds until the missile can turn at that rate.
    float targetAngularForce = 1, rotationDelay = 1;
    /// Half the opening angle in degrees of the cone in which the missile sees its target, and distance from the
    /// missile to the tip of the cone.
    float missAngle = 90, visionConePivotOffset = 0;
    /// Seconds until the jet can fire again.
    float reloadDelay = 8;
    /// Whether the missile ignores countermeasures.
    bool bypassFlare = false;
    /// Whether more missiles follow the first one, and how many.
    bool isRapidFire = false;
    int extraMissile = 0;
    // Factors for the range of the lock and the time to lock on.
    float maxDistanceMultiplier = 1, timeToLockMultiplier = 1;
    /// Whether the missile chooses the nearest enemy if it is fired without a lock.
    bool hasAutoAim = false;
    bool hasAreaExplosion = false;
    /// Factor for the damage of the area explosion to parts of ships.
    float cargoDamageMultiplier = 1;
    /// Whether a hit jams the radar of the target.
    bool isRadarJam = false;
    int tier = 1;
    Stratolance::UpgradeInfo upgradeInfo;

    void Describe(Engine::Fields& fields);
};

struct MissileConfig {
    /// Maximum number that a player can take into a match.
    int maxPerMatch = 0;
    /// Missiles by consumable id.
    Engine::OrderedMap<std::string, Missile> missiles;

    void Describe(Engine::Fields& fields);
    /// Replaces the missiles with the two types of the tutorial.
    void ResetMissiles();
};

class MissileData : public RemoteConfigurableData<MissileConfig> {
public:
    int MaxPerMatch() const { return RemoteConfig().maxPerMatch; }
    /// Throws MissingEntry if the id is unknown.
    const Missile& Get(std::string_view missileId) const;
    std::vector<const Missile*> GetAllTiersOfMissile(std::string_view prefix) const;
    void ResetMissiles() {
        ChangeConfig([](MissileConfig& config) { config.ResetMissiles(); });
    }
};

}  // namespace Stratolance
