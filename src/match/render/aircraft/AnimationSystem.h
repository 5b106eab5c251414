/*
 * Connects a jet's components with its visible model. The inline setters forward their flag
 * straight to gameplayAircraftVisuals and keep no copy of it, while the overriding functions are
 * reached through the base classes. The companions declared at the end link the system to the
 * components it works with.
 */
#pragma once

#include "match/jets/JetSystem.h"
#include "match/jets/input/InputComponent.h"
#include "match/jets/state/HealthComponent.h"
#include "match/jets/state/Identity.h"
#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/state/WeaponComponents.h"

namespace Engine {
// A declaration is enough, since this header uses the type only as the argument of an Engine::Ref.
class ParticleSystem;
}

namespace Stratolance::Match {

/// Shows a jet's movements, damage and effects. Added to jets only in matches that are displayed.
class AnimationSystem : public JetSystem, public IJetEffects {
public:
    /// Entity of the aircraft model. Null before SystemSetup.
    Engine::Entity* JetTransform() const { return jetTransform.Get(); }
    Engine::Vector3 GetForwardWorldPosition(float distance) const;

    // This setter and the three below it use gameplayAircraftVisuals without a null check, so the
    // visuals must exist before the first call.
    void SetDamageEffectState(bool active) override { gameplayAircraftVisuals->SetDamageEffectVfx(active); }
    void SetHealEffectState(bool active) override { gameplayAircraftVisuals->SetHealEffectVfx(active); }
    void SetShieldEffectState(bool active) override { gameplayAircraftVisuals->SetShieldEffectVfx(active); }
    void SetInvulnerabilityEffectState(bool active) { gameplayAircraftVisuals->SetInvulnerabilityEffectVfx(active); }
    void SetAllEnhancementsStates(bool active);

    void SystemSetup() override;
    void SystemUpdate() override;
    void OnPause(bool pause) override;
    void OnEnable() override;

private:
    void UpdateVelocityEffect();
    void UpdateDamage();
    void HandleDamaged(const DamageSource* source);
    Engine::Vector3 PlaceOfCrash() const;
    void HandleDestroyed(const DamageSource* source);

    // The companions receive this system's address while it is still being constructed.
    Companion<AnimationComponent> animationComponent{this};
    Companion<CountermeasureComponent> countermeasureComponent{this};
    Companion<HealthComponent> healthComponent{this};
    Companion<InputComponent> inputComponent{this};
    Companion<PhysicsComponent> physicsComponent{this};
    Companion<TargetComponent> targetComponent{this};
    Engine::Ref<Engine::Entity> jetTransform;
    /// Speed streaks. Null except on the player's own jet.
    Engine::Ref<Engine::ParticleSystem> velocityEffect;
    bool paused = false;
};

}  // namespace Stratolance::Match
