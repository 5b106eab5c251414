/*
 * Reacts to damage on a target drone by raising events and, once its health is gone, hides it
 * until RespawnDrone brings it back. Setup has to run first, because it sets the health and
 * subscribes to the damage.
 */
#include "match/jets/health/DroneHealthSystem.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<DroneHealthSystem> registered;

void DroneHealthSystem::Setup() {
    healthComponent->Initialize(float(startingHealth), 1, 0);
    subscription =
        healthComponent->OnDamaged.Subscribe([this](const DamageSource*, float amount) { HandleDamaged(amount); });
    disabled = false;
}

void DroneHealthSystem::HandleDamaged(float amount) {
    constexpr float HardHit = 20;
    // Checked before the healing below, so an invincible drone still raises OnWreck after a deadly
    // hit.
    if (amount > HardHit || !healthComponent->IsAlive()) OnWreck(Owner().Position());
    if (invencible) healthComponent->Heal(amount);
    OnDroneDamaged();
    if (invencible || healthComponent->IsAlive() || !Owner().ActiveInHierarchy()) return;
    OnDroneDestroyed();
    DisableDrone();
}

void DroneHealthSystem::DisableDrone() {
    Show(false);
    disabled = true;
}

void DroneHealthSystem::RespawnDrone() {
    healthComponent->Revive();
    disabled = false;
    Show(true);
}

void DroneHealthSystem::Show(bool shown) {
    Owner().SetActive(shown);
    targetableComponent->SetEnabled(shown);
    if (radarPin) radarPin->SetShown(shown);
}

}  // namespace Stratolance::Match
