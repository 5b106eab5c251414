#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/RemoteConfigurableData.h"
#include "data/items/UpgradeInfo.h"

namespace Stratolance {

/// The types of missiles: entries of the missile table and consumables, there perhaps with a tier ("missile_fast_2").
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
    /// Of a direct hit, and at the centre of an area explosion.
    float damage = 1;
    /// Units per second, and the seconds from a standstill to that.
    float targetSpeed = 400, accelerationDelay = 1;
    /// The largest change of the nose's direction per second, and the seconds until it steers so hard.
    float targetAngularForce = 1, rotationDelay = 1;
    /// Half of the cone in which it sees its target, in degrees, and how far ahead of it the cone begins.
    float missAngle = 90, visionConePivotOffset = 0;
    /// Seconds until the launcher can fire again.
    float reloadDelay = 8;
    /// Flares don't deflect it.
    bool bypassFlare = false;
    /// Fires so many more after the first.
    bool isRapidFire = false;
    int extraMissile = 0;
    // Factors on the range and the time of the lock
    float maxDistanceMultiplier = 1, timeToLockMultiplier = 1;
    /// Without a lock it takes the nearest enemy.
    bool hasAutoAim = false;
    bool hasAreaExplosion = false;
    /// Of the area explosion, on parts of ships.
    float cargoDamageMultiplier = 1;
    /// A hit jams the victim's radar.
    bool isRadarJam = false;
    int tier = 1;
    Stratolance::UpgradeInfo upgradeInfo;

    void Describe(Engine::Fields& fields);
};

struct MissileConfig {
    /// That a player may take along.
    int maxPerMatch = 0;
    /// By consumable id.
    Engine::OrderedMap<std::string, Missile> missiles;

    void Describe(Engine::Fields& fields);
    /// The two types of the tutorial.
    void ResetMissiles();
};

class MissileData : public RemoteConfigurableData<MissileConfig> {
public:
    int MaxPerMatch() const { return RemoteConfig().maxPerMatch; }
    /// Throws MissingEntry for an unknown id.
    const Missile& Get(std::string_view missileId) const;
    std::vector<const Missile*> GetAllTiersOfMissile(std::string_view prefix) const;
    void ResetMissiles() {
        ChangeConfig([](MissileConfig& config) { config.ResetMissiles(); });
    }
};

}  // namespace Stratolance
