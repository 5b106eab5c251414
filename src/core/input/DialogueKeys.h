#pragma once

#include <functional>

#include "core/input/ControllerInputManager.h"

namespace Stratolance {

/// The keys and the gamepad's button that lead on in a speech. While it lives, they do nothing else, unless a window
/// lies over the speech.
class DialogueKeys {
public:
    explicit DialogueKeys(std::function<void()> next);
    ~DialogueKeys();
    /// Lends the keys to a window that lies over the speech, until it is gone.
    void SetCovered(bool value);
    /// True while somebody speaks in a menu: the back key does nothing then. In flight it still asks whether to quit.
    static bool HoldBackKey();
    DialogueKeys(const DialogueKeys&) = delete;
    DialogueKeys& operator=(const DialogueKeys&) = delete;

private:
    ActionMap before = ActionMap::Metagame;
    bool covered = false;
    Engine::Subscription pressed;
};

}  // namespace Stratolance
