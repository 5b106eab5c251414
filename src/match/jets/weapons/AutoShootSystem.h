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

/// Aim assist. In every frame it checks all enemies and sets in the jet's controls which target missiles should follow,
/// where the gun aims and, if the player wants it, when the gun fires.
class AutoShootSystem : public JetSystem {
public:
    /// The enemies that are marked with a reticle in this frame.
    const std::vector<TargetableComponent*>& VisibleTargets() const { return visibleTargets; }
    /// Returns the point where a bullet fired now would meet the target.
    Engine::Vector3 GetLeadingPosition(const TargetableComponent& target) const;
    /// Radius of a sphere around the leading position. The gun aims at the target only if the nose points into that
    /// sphere.
    float TargetSphereRadius(const TargetableComponent& target, Engine::Vector3 leadingPosition) const;
    /// True if the target is an enemy, near enough and in front of the jet.
    bool CanShootMachineGun(const TargetableComponent& target) const;

    void SystemSetup() override;
    void SystemUpdate() override;
    void OnDisable() override;
    void ApplyDumbBotSetup(const protos::DumbBotSetup& setup) override;
    void Describe(Engine::Fields& fields) override;

private:
    /// The best missile target so far. score is the cosine of its angle off the nose.
    struct MissileAim {
        TargetableComponent* target = nullptr;
        float score = -1;
        /// True if the target in the controls can stay selected.
        bool keepsCurrent = false;
    };
    struct GunAim {
        Engine::Vector3 point;
        float score = -1;
        bool found = false;
    };

    bool IsEnemy(const TargetableComponent& target) const;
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

    // Position and direction of the jet in this frame
    Engine::Vector3 position, nose;
};

}  // namespace Stratolance::Match
