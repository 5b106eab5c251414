#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct JetMachineGunConfig {
    /// Seconds between two bullets.
    float bulletCooldown = 0.1f;
    /// How near a target has to be for the gun to fire by itself.
    float maxDistance = 0;

    // The sphere around a target in which aim assist takes over, and how strongly
    float targetSphereMinRadius = 0, targetSphereRadiusMultiplier = 1;
    float autoAimFactor = 0;
    /// Part of the section; nothing reads it.
    float targetSpherePosLerp = 0;
    /// Half of the cone in front of the jet, in degrees.
    float angle = 0;

    void Describe(Engine::Fields& fields);
};

struct JetMissileConfig {
    /// Seconds for which a target has to be held.
    float timeToLock = 0;
    /// Seconds for which another target has to be the better one before aim assist changes to it.
    float timeToChangeTarget = 0;
    float range = 0;
    /// Half of the cone in front of the jet, in degrees.
    float angle = 0;

    void Describe(Engine::Fields& fields);
};

struct JetWeaponConfig {
    JetMachineGunConfig machineGun;
    JetMissileConfig missile;

    void Describe(Engine::Fields& fields) { fields("MachineGun", machineGun)("Missile", missile); }
};

/// How jets aim and shoot. Players and bots have a section each.
class JetWeaponData : public RemoteConfigurableData<JetWeaponConfig> {
public:
    const JetMachineGunConfig& MachineGun() const { return RemoteConfig().machineGun; }
    const JetMissileConfig& Missile() const { return RemoteConfig().missile; }
};

}  // namespace Stratolance
