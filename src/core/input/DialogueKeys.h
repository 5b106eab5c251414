#pragma once

#include <functional>

#include "core/input/ControllerInputManager.h"

namespace Stratolance {

/// Lets the player continue a dialogue with a key or a gamepad button. As long as this object exists, these keys do
/// nothing else, except while a window covers the dialogue. If several dialogues are open, the keys only continue the
/// topmost one.
class DialogueKeys {
public:
    explicit DialogueKeys(std::function<void()> next);
    ~DialogueKeys();
    /// Gives the keys to a window that covers the dialogue. Call it again with false when the window closes.
    void SetCovered(bool value);
    /// True while a dialogue is shown in the menus, where the back key must do nothing. During a flight the back key
    /// still works and asks whether to quit.
    static bool HoldBackKey();
    DialogueKeys(const DialogueKeys&) = delete;
    DialogueKeys& operator=(const DialogueKeys&) = delete;

private:
    Engine::Subscription pressed;
};

}  // namespace Stratolance
