#pragma once

#include <string>
#include <vector>

#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/TargetComponent.h"

namespace Stratolance {
class BulletData;
class CloudsData;
class JetWeaponData;
}  // namespace Stratolance

namespace Stratolance::Match {

/// Aim assist: looks at all enemies in every frame and writes into the jet's controls whom its missiles should follow,
/// where its gun aims and, if the player wants that, when it fires.
class AutoShootSystem : public JetSystem {
public:
    /// The enemies that show a reticle, as of this frame.
    const std::vector<TargetableComponent*>& VisibleTargets() const { return visibleTargets; }
    /// Where a bullet fired now meets it.
    Engine::Vector3 GetLeadingPosition(const TargetableComponent& target) const;
    /// The nose has to point into a sphere of this size around its leading position for the gun to aim at it.
    float TargetSphereRadius(const TargetableComponent& target, Engine::Vector3 leadingPosition) const;
    /// Whether it is near enough, and in front.
    bool CanShootMachineGun(const TargetableComponent& target) const;

    void SystemSetup() override;
    void SystemUpdate() override;
    void OnDisable() override;
    void ApplyDumbBotSetup(const protos::DumbBotSetup& setup) override;
    void Describe(Engine::Fields& fields) override;

private:
    /// The best so far, by the cosine of the angle off the nose.
    struct MissileAim {
        TargetableComponent* target = nullptr;
        float score = -1;
        /// The target that the controls name can still be chosen.
        bool keepsCurrent = false;
    };
    struct GunAim {
        Engine::Vector3 point;
        float score = -1;
        bool found = false;
    };

    bool IsEnemy(const TargetableComponent& target) const;
    /// Somebody of the own side is between the gun and a point so far ahead.
    bool WouldHitFriend(float distance) const;
    void Consider(TargetableComponent& target, MissileAim& missile, GunAim& gun) const;
    void ConsiderForGun(const TargetableComponent& target, GunAim& gun) const;
    void AimGun(const GunAim& gun);
    void AimMissile(const MissileAim& missile);

    Companion<InputComponent> inputComponent{this};
    Companion<TargetComponent> targetComponent{this};
    Companion<TargetableComponent> targetableComponent{this};
    Companion<TeamComponent> teamComponent{this};
    std::string weaponSection = "WeaponsPlayer";
    const JetWeaponData* weaponData = nullptr;
    const BulletData* bulletData = nullptr;
    const CloudsData* cloudsData = nullptr;
    float minMachineGunCos = 1, minMissileCos = 1;
    std::vector<TargetableComponent*> visibleTargets;

    // The jet in this frame
    Engine::Vector3 position, nose;
};

}  // namespace Stratolance::Match
