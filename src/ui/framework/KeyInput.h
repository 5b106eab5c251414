#pragma once

#include <functional>

#include "engine/base/Event.h"

namespace Stratolance {

/// Raises events when the back key (Escape on a keyboard) or the menu key is released. The application owns the only
/// instance and calls Update in every frame.
class KeyInputHandler {
public:
    KeyInputHandler();

    /// At most one of these events is raised in a frame; the back key takes precedence. EscapeKeyUp isn't raised if a
    /// widget has used the key, for example to leave a text field.
    Engine::Event<> EscapeKeyUp, MenuKeyUp;
    void Update();

private:
    Engine::Subscription unusedKeys;
    bool backPressed = false;
};

/// Connects the keys to a single subscriber. A new subscriber replaces the previous one.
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
