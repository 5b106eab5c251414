#pragma once

#include <functional>

#include "engine/base/Event.h"

namespace Stratolance {

/// Tells when the back key (Escape on a keyboard) or the menu key is released. The application has one and updates it
/// in every frame.
class KeyInputHandler {
public:
    KeyInputHandler();

    /// At most one of them is raised in a frame; the back key comes first. A back key that a widget used, such as an
    /// input field that gives up the focus, doesn't count.
    Engine::Event<> EscapeKeyUp, MenuKeyUp;
    void Update();

private:
    Engine::Subscription unusedKeys;
    bool backPressed = false;
};

/// Binds the keys to one subscriber at a time.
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
