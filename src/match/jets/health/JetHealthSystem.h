#pragma once

#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/Identity.h"
#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/state/TargetableComponent.h"

namespace Engine {
class Collider;
}
namespace Stratolance {
class JetHealthData;
}

namespace Stratolance::Match {

class PhysicsSystem;

/// Destroys the jet if it collides with something. If the jet has lives left, allows its revival after a delay.
class JetHealthSystem : public JetSystem {
public:
    /// If true, the jet flies through other jets. Set for the player's jet if a match server decides about collisions.
    bool ignoreJetCollisions = false;

    /// Removes the destroyed jet from the match.
    void Kill();
    /// Returns the jet to the match. It is invulnerable until the given tick.
    void Revive(int32_t invulnerabilityTick);

    void SystemSetup() override;
    void Describe(Engine::Fields& fields) override { fields("healthSection", healthSection); }
    void OnEnable() override;
    void OnFrame() override;

private:
    void ListenToModel();
    void SwitchSystems(bool on);
    void HandleTrigger(Engine::Collider& other);
    void HandleAutoDestruct(DamageType damageType);
    void HandleDamaged(float amount);
    void HandleDestroyed();

    Companion<HealthComponent> healthComponent{this};
    Companion<IdComponent> idComponent{this};
    Companion<InputComponent> inputComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<PhysicsSystem> physicsSystem{this};
    Companion<TargetableComponent> targetableComponent{this};
    Companion<PlayerJetComponent> playerJetComponent{this};
    Companion<IRadarPin> radarPin{this};
    /// Configuration section with the time until a jet returns.
    std::string healthSection = "HealthPlayer";
    const JetHealthData* healthData = nullptr;
};

}  // namespace Stratolance::Match
