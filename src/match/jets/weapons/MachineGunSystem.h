#pragma once

#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/WeaponComponents.h"
#include "match/jets/weapons/Bullets.h"

namespace Stratolance {
class JetWeaponData;
}

namespace Stratolance::Match {

/// A jet's gun. Fires at the point given by the input as long as it lies ahead.
class MachineGunSystem : public JetSystem {
public:
    /// False for weak bots that aren't allowed to shoot.
    bool canShoot = true;

    /// Raised with true at the first bullet of a burst, and with false after the last one.
    Engine::Event<bool> OnShootingChanged;
    Engine::Event<> OnBulletHit;
    Engine::Event<BulletComponent&> OnShot;

    void ApplyDamageMultiplier(float factor) { damageMultiplier *= factor; }

    void SystemSetup() override;
    void ApplyDumbBotSetup(const protos::DumbBotSetup& setup) override;
    bool StopsWhenDestroyed() const override { return true; }
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    bool Aimed() const;
    /// Fires a bullet that has already been flying for this many seconds of the frame.
    void Fire(float seconds);
    void SetShooting(bool value);

    Companion<InputComponent> inputComponent{this};
    Companion<MachineGunComponent> machineGunComponent{this};
    std::string weaponSection = "WeaponsPlayer";
    const JetWeaponData* weaponData = nullptr;
    BulletPool* bullets = nullptr;
    float damageMultiplier = 1;
    /// Seconds until the next bullet.
    float cooldown = 0;
    int32_t count = 0;
    bool shooting = false;
};

}  // namespace Stratolance::Match
