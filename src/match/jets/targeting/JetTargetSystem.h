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

/// Selects the missile target that the jet's input names, as long as the jet can see it.
class JetTargetSystem : public JetSystem {
public:
    /// Starts or stops jamming the jet's radar. A destroyed jet can't be jammed.
    void SetJammed(bool jammed = true);

    void SystemSetup() override;
    void Describe(Engine::Fields& fields) override { fields("tolerance", tolerance)("weaponSection", weaponSection); }
    void OnEnable() override;

private:
    void HandleSnapshot(const InputComponent::Snapshot& snapshot);
    void SelectMissile(int32_t slotIndex);
    bool CanHold(const TargetableComponent& candidate) const;
    /// Returns where the candidate is for the pilot of this jet: players see other jets where their echoes are.
    Engine::Vector3 PlaceSeen(const TargetableComponent& candidate) const;
    /// True if clouds or the ground hide a candidate at this place.
    bool Hidden(const TargetableComponent& candidate, Engine::Vector3 place, Engine::Vector3 position) const;

    Companion<InputComponent> inputComponent{this};
    Companion<TargetComponent> targetComponent{this};
    Companion<TargetableComponent> targetableComponent{this};
    Companion<HealthComponent> healthComponent{this};
    Companion<MachineGunComponent> machineGunComponent{this};
    Companion<MissileReloadComponent> missileReloadComponent{this};
    const JetWeaponData* weaponData = nullptr;
    const MissileData* missileData = nullptr;
    const CloudsData* cloudsData = nullptr;
    std::string weaponSection = "WeaponsPlayer";
    /// Margin by which the cone and the range for targets are widened, so that a selected target isn't lost at their
    /// edge. Subtracted from the cosine of the cone's angle, and added to the range as a fraction.
    float tolerance = 0.1f;
    float minCos = 1;
};

}  // namespace Stratolance::Match
