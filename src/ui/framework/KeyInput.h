#pragma once

#include <functional>

#include "engine/base/Event.h"

namespace Stratolance {

/// Raises events when the back key (Escape on a keyboard) or the menu key is released. The application has one and
/// calls Update in every frame.
class KeyInputHandler {
public:
    KeyInputHandler();

    /// At most one of them is raised in a frame, and the back key takes precedence. Presses of the back key that a
    /// widget has used, for example to leave a text field, don't count.
    Engine::Event<> EscapeKeyUp, MenuKeyUp;
    void Update();

private:
    Engine::Subscription unusedKeys;
    bool backPressed = false;
};

/// Connects the keys to a single subscriber. A new subscriber replaces the last.
class AndroidKeyInput {
public:
    explicit AndroidKeyInput(KeyInputHandler& inputHandler) : inputHandler(inputHandler) {}

    void Subscribe(std::function<void()> onBackKeyPress, std::function<void()> onMenuKeyPress);
    void Unsubscribe() { subscriptions.Clear(); }

private:
    KeyInputHandler& inputHandler;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
