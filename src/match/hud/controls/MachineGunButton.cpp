/*
 * Turns presses of the trigger on the HUD into the shooting flag of the jet's input buffer,
 * accompanied by a haptic effect. Setup supplies the input component, without which a press has no
 * effect. StartShooting and ResetButton both go through HoldTrigger, so that the buffer and the
 * target component change together.
 */
#include "match/hud/controls/MachineGunButton.h"

#include "core/audio/FeedbackManager.h"
#include "core/preferences/Settings.h"
#include "match/jets/state/TargetComponent.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MachineGunButton> registered;

void MachineGunButton::Setup(InputComponent& input) {
    SetVisibility(!Settings::MachineGunFiresAutomatically);
    inputComponent = &input;
}

void MachineGunButton::OnEnable() {
    subscriptions += machineGunButton->OnDown.Subscribe([this](const Engine::PointerData&) { StartShooting(); });
    subscriptions += machineGunButton->OnUp.Subscribe([this](const Engine::PointerData&) { StopShooting(); });
}

void MachineGunButton::OnDisable() {
    subscriptions.Clear();
    FeedbackManager::StopMachineGunHaptic();
}

void MachineGunButton::StartShooting() {
    if (!inputComponent) return;
    FeedbackManager::StartMachineGunHaptic();
    HoldTrigger(true);
}

// May be called without a preceding press. The haptic effect stops even before Setup, whereas the
// flags need the input component.
void MachineGunButton::ResetButton() {
    FeedbackManager::StopMachineGunHaptic();
    if (inputComponent) HoldTrigger(false);
}

void MachineGunButton::HoldTrigger(bool value) {
    inputComponent->buffer.shooting = value;
    // With automatic fire, aim assist sets buffer.shooting in each frame. This flag makes it fire while the trigger is
    // held, even without a target.
    inputComponent->Get<TargetComponent>()->holdsTrigger = value;
}

void MachineGunButton::Describe(Engine::Fields& fields) {
    fields("machineGunButton", machineGunButton);
}

}  // namespace Stratolance::Match
