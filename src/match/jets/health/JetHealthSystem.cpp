/*
 * Turns collisions and self-destruct requests into deadly damage and starts the wait for the jet's
 * return. A collision goes through InputComponent::AutoDestruct, whose event comes back here as
 * damage; the health component then reports the destruction. If lives remain, OnFrame counts down
 * a cooldown before it allows the revival. Kill and Revive are left to the caller and switch the
 * same systems off and on.
 */
#include "match/jets/health/JetHealthSystem.h"

#include "data/game/GameUtils.h"
#include "data/match/JetHealthData.h"
#include "match/jets/JetSystemsController.h"
#include "match/jets/flight/MoveSystems.h"
#include "match/jets/flight/PhysicsSystem.h"
#include "match/jets/scene/ConfigSection.h"
#include "match/jets/state/CollisionReference.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<JetHealthSystem> registered;

void JetHealthSystem::SystemSetup() {
    healthData = &ConfigSection<JetHealthData>(healthSection);
    // The system may have been enabled before the model existed
    if (IsActiveAndEnabled()) ListenToModel();
}

void JetHealthSystem::OnEnable() {
    subscriptions += healthComponent->OnDestroyed.Subscribe([this](const DamageSource*) { HandleDestroyed(); });
    subscriptions +=
        healthComponent->OnDamaged.Subscribe([this](const DamageSource*, float amount) { HandleDamaged(amount); });
    subscriptions += inputComponent->OnAutoDestruct.Subscribe([this](DamageType type) { HandleAutoDestruct(type); });
    // Without a model yet, SystemSetup subscribes to it later.
    if (gameplayAircraftVisuals) ListenToModel();
}

void JetHealthSystem::ListenToModel() {
    subscriptions += gameplayAircraftVisuals->GetJetCollisionReference().OnTriggerEntered.Subscribe(
        [this](Engine::Collider& other) { HandleTrigger(other); });
}

void JetHealthSystem::HandleTrigger(Engine::Collider& other) {
    // Tests the mask bit of the collider's layer: for layer 3, bit 3 must be set, or the contact
    // is ignored.
    if (!(GameUtils::AutoDestructLayerMask >> other.Owner().Layer() & 1)) return;
    auto damageType = DamageType::None;
    auto reference = other.Get<CollisionReference>();
    // Only a collider whose owner is a jet counts as a jet collision. Others keep the type None,
    // and ignoreJetCollisions doesn't spare the jet from them.
    if (reference && reference->owner && reference->owner->Get<JetSystemsController>()) {
        if (ignoreJetCollisions) return;
        damageType = DamageType::JetCollision;
    }
    inputComponent->AutoDestruct(damageType);
}

void JetHealthSystem::HandleAutoDestruct(DamageType damageType) {
    constexpr float Deadly = 9999;
    // The source lives only until the end of this call, so damage handlers must not keep the
    // pointer.
    const DamageSource self{.jetIndex = idComponent->jetIndex, .damageType = damageType};
    healthComponent->DamageInternal(&self, Deadly * healthComponent->damageMultiplier, true);
}

void JetHealthSystem::HandleDamaged(float amount) {
    // A deadly hit is left to HandleDestroyed, which raises the heavier haptic. Otherwise, with a
    // maxHealth of 100, damage of 24 feels soft and 25 medium.
    if (!playerJetComponent || !healthComponent->IsAlive()) return;
    const bool light = amount / healthComponent->maxHealth < 0.25f;
    MatchContext::Current().OnHaptic(light ? Engine::HapticPreset::SoftImpact : Engine::HapticPreset::MediumImpact);
}

void JetHealthSystem::HandleDestroyed() {
    if (playerJetComponent) MatchContext::Current().OnHaptic(Engine::HapticPreset::HeavyImpact);
    if (healthComponent->lives <= 0) return;
    healthComponent->reviving = true;
    healthComponent->cooldown = healthData->TimeToRespawn();
}

void JetHealthSystem::OnFrame() {
    if (!healthComponent->reviving) return;
    healthComponent->cooldown -= GetWorld().Time().Delta();
    if (healthComponent->cooldown <= 0) healthComponent->AllowRevive();
}

void JetHealthSystem::Kill() {
    physicsComponent->paused = true;
    SwitchSystems(false);
}

// The jet must already be at its new place, because ResetVelocity at the end sets the velocity
// straight ahead.
void JetHealthSystem::Revive(int32_t invulnerabilityTick) {
    physicsComponent->paused = false;
    SwitchSystems(true);
    // The camera's up direction affects how the jet flies, so it must be the same on both sides of the network from the
    // first tick.
    if (auto camera = Get<CameraComponent>()) camera->Reset();
    if (auto controls = Get<BasicMoveComponent>()) controls->Reset();
    healthComponent->ReviveInvulnerable(invulnerabilityTick);
    physicsSystem->ResetVelocity();
}

void JetHealthSystem::SwitchSystems(bool on) {
    targetableComponent->SetEnabled(on);
    for (JetSystem* system : Get<JetSystemsController>()->JetSystems()) {
        if (system->StopsWhenDestroyed()) system->SetEnabled(on);
    }
    if (radarPin) radarPin->SetShown(on);
    if (gameplayAircraftVisuals) gameplayAircraftVisuals->GetModelObject().SetActive(on);
}

}  // namespace Stratolance::Match
