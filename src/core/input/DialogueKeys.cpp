#include "core/input/DialogueKeys.h"

#include <vector>

namespace Stratolance {
namespace {
struct Dialogues {
    /// The topmost one, which receives the keys, is the last.
    std::vector<const DialogueKeys*> open;
    /// Action map that was active before the first one opened.
    ActionMap before = ActionMap::Metagame;
    /// True while a window covers the topmost one.
    bool covered = false;

    bool IsTopmost(const DialogueKeys* keys) const { return !open.empty() && open.back() == keys; }
};
const Engine::WorldLocal<Dialogues> dialogues;
}  // namespace

DialogueKeys::DialogueKeys(std::function<void()> next) {
    auto manager = ControllerInputManager::Instance();
    if (dialogues->open.empty()) dialogues->before = manager->CurrentActionMap();
    dialogues->open.push_back(this);
    dialogues->covered = false;
    manager->SwitchCurrentActionMap(ActionMap::Dialogue);
    pressed = manager->PlayerInputActions().Dialogue.Select.OnPerformed.Subscribe(
        [this, next = std::move(next)](const Engine::InputAction&) {
            if (dialogues->IsTopmost(this)) next();
        });
}

DialogueKeys::~DialogueKeys() {
    if (std::erase(dialogues->open, this) == 0 || !dialogues->open.empty() || dialogues->covered) return;
    // When the program ends, the manager is destroyed before the dialogues.
    if (auto manager = ControllerInputManager::Instance()) manager->SwitchCurrentActionMap(dialogues->before);
}

void DialogueKeys::SetCovered(bool value) {
    if (!dialogues->IsTopmost(this) || value == dialogues->covered) return;
    auto manager = ControllerInputManager::Instance();
    // During a flight, other windows switch the action maps themselves.
    if (value && manager->CurrentActionMap() != ActionMap::Dialogue) return;
    dialogues->covered = value;
    manager->SwitchCurrentActionMap(value ? dialogues->before : ActionMap::Dialogue);
}

bool DialogueKeys::HoldBackKey() {
    return !dialogues->open.empty() && !dialogues->covered && dialogues->before == ActionMap::Metagame;
}

}  // namespace Stratolance
