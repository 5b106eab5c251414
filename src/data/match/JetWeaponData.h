#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct JetMachineGunConfig {
    /// Seconds between two bullets.
    float bulletCooldown = 0.1f;
    /// Distance to a target up to which the gun fires automatically.
    float maxDistance = 0;

    // Size of the sphere around a target in which aim assist is active, and strength of the assistance.
    float targetSphereMinRadius = 0, targetSphereRadiusMultiplier = 1;
    float autoAimFactor = 0;
    /// Only kept because servers send it. Nothing uses it.
    float targetSpherePosLerp = 0;
    /// Half the opening angle of the cone in front of the jet, in degrees.
    float angle = 0;

    void Describe(Engine::Fields& fields);
};

struct JetMissileConfig {
    /// Seconds for which a target must be held to lock on to it.
    float timeToLock = 0;
    /// Seconds for which another target must be better before aim assist switches to it.
    float timeToChangeTarget = 0;
    float range = 0;
    /// Half the opening angle of the cone in front of the jet, in degrees.
    float angle = 0;

    void Describe(Engine::Fields& fields);
};

struct JetWeaponConfig {
    JetMachineGunConfig machineGun;
    JetMissileConfig missile;

    void Describe(Engine::Fields& fields) { fields("MachineGun", machineGun)("Missile", missile); }
};

/// Configuration of the weapons and the aiming of jets. There is one section for players and one for bots.
class JetWeaponData : public RemoteConfigurableData<JetWeaponConfig> {
public:
    const JetMachineGunConfig& MachineGun() const { return RemoteConfig().machineGun; }
    const JetMissileConfig& Missile() const { return RemoteConfig().missile; }
};

}  // namespace Stratolance
