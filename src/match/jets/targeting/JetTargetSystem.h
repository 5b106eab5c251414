#pragma once

#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/state/WeaponComponents.h"

namespace Stratolance {
class CloudsData;
class JetWeaponData;
class MissileData;
}  // namespace Stratolance

namespace Stratolance::Match {

/// Holds the missile target that the jet's input names, as long as it can be seen.
class JetTargetSystem : public JetSystem {
public:
    /// A radar jammer has hit the jet, or doesn't work any more. Who is down can't be jammed.
    void SetJammed(bool jammed = true);

    void SystemSetup() override;
    void Describe(Engine::Fields& fields) override { fields("tolerance", tolerance)("weaponSection", weaponSection); }
    void OnEnable() override;

private:
    void HandleSnapshot(const InputComponent::Snapshot& snapshot);
    void SelectMissile(int32_t slotIndex);
    bool CanHold(const TargetableComponent& candidate) const;
    /// By clouds or by the ground.
    bool Hidden(const TargetableComponent& candidate, Engine::Vector3 position) const;

    Companion<InputComponent> inputComponent{this};
    Companion<TargetComponent> targetComponent{this};
    Companion<TargetableComponent> targetableComponent{this};
    Companion<HealthComponent> healthComponent{this};
    Companion<MissileReloadComponent> missileReloadComponent{this};
    const JetWeaponData* weaponData = nullptr;
    const MissileData* missileData = nullptr;
    const CloudsData* cloudsData = nullptr;
    std::string weaponSection = "WeaponsPlayer";
    /// A target that was chosen may leave the cone and the range in which it was chosen by this much.
    float tolerance = 0.1f;
    float minCos = 1;
};

}  // namespace Stratolance::Match
