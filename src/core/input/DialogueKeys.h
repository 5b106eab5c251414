#pragma once

#include <functional>

#include "core/input/ControllerInputManager.h"

namespace Stratolance {

/// The keys and the gamepad's button that lead on in a speech. While it lives, they do nothing else.
class DialogueKeys {
public:
    explicit DialogueKeys(std::function<void()> next);
    ~DialogueKeys();
    DialogueKeys(const DialogueKeys&) = delete;
    DialogueKeys& operator=(const DialogueKeys&) = delete;

private:
    ActionMap before = ActionMap::Metagame;
    Engine::Subscription pressed;
};

}  // namespace Stratolance
