#include "core/input/DialogueKeys.h"

namespace Stratolance {
namespace {
/// The dialogue that currently receives the keys. Null if there is none.
const Engine::WorldLocal<const DialogueKeys*> listening;
}  // namespace

DialogueKeys::DialogueKeys(std::function<void()> next) {
    auto manager = ControllerInputManager::Instance();
    if (!manager) return;
    before = manager->CurrentActionMap();
    manager->SwitchCurrentActionMap(ActionMap::Dialogue);
    *listening = this;
    pressed = manager->PlayerInputActions().Dialogue.Select.OnPerformed.Subscribe(
        [next = std::move(next)](const Engine::InputAction&) { next(); });
}

DialogueKeys::~DialogueKeys() {
    if (*listening == this) *listening = nullptr;
    auto manager = pressed && !covered ? ControllerInputManager::Instance() : nullptr;
    if (manager) manager->SwitchCurrentActionMap(before);
}

void DialogueKeys::SetCovered(bool value) {
    auto manager = pressed ? ControllerInputManager::Instance() : nullptr;
    if (!manager || value == covered) return;
    // During a flight, other windows switch the action maps themselves.
    if (value && manager->CurrentActionMap() != ActionMap::Dialogue) return;
    covered = value;
    manager->SwitchCurrentActionMap(value ? before : ActionMap::Dialogue);
    *listening = value ? nullptr : this;
}

bool DialogueKeys::HoldBackKey() {
    return *listening && (*listening)->before == ActionMap::Metagame;
}

}  // namespace Stratolance
