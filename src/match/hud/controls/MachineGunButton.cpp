#include "match/hud/controls/MachineGunButton.h"

#include "core/audio/FeedbackManager.h"
#include "core/preferences/Settings.h"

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
    if (Settings::MachineGunFiresAutomatically || !inputComponent) return;
    FeedbackManager::StartMachineGunHaptic();
    inputComponent->buffer.shooting = true;
}

void MachineGunButton::StopShooting() {
    if (!Settings::MachineGunFiresAutomatically) ResetButton();
}

void MachineGunButton::ResetButton() {
    FeedbackManager::StopMachineGunHaptic();
    if (inputComponent) inputComponent->buffer.shooting = false;
}

void MachineGunButton::Describe(Engine::Fields& fields) {
    fields("machineGunButton", machineGunButton);
}

}  // namespace Stratolance::Match
