#pragma once

#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/WeaponComponents.h"
#include "match/jets/weapons/Bullets.h"

namespace Stratolance {
class JetWeaponData;
}

namespace Stratolance::Match {

/// A jet's gun: fires at the point that the input names while that lies ahead.
class MachineGunSystem : public JetSystem {
public:
    /// Weak bots may not.
    bool canShoot = true;

    /// At the first bullet of a burst, and after its last.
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
    /// seconds: of the frame, that the bullet has already flown.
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
