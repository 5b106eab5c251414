#include "core/input/DialogueKeys.h"

namespace Stratolance {

DialogueKeys::DialogueKeys(std::function<void()> next) {
    auto manager = ControllerInputManager::Instance();
    if (!manager) return;
    before = manager->CurrentActionMap();
    manager->SwitchCurrentActionMap(ActionMap::Dialogue);
    pressed = manager->PlayerInputActions().Dialogue.Select.OnPerformed.Subscribe(
        [next = std::move(next)](const Engine::InputAction&) { next(); });
}

DialogueKeys::~DialogueKeys() {
    if (auto manager = pressed ? ControllerInputManager::Instance() : nullptr) manager->SwitchCurrentActionMap(before);
}

}  // namespace Stratolance
