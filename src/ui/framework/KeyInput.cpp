/*
 * Combines the interface's unused key events with the polled key state to raise one event per key
 * release.
 */
#include "ui/framework/KeyInput.h"

#include "engine/input/Input.h"
#include "engine/ui/Pointer.h"

namespace Stratolance {

KeyInputHandler::KeyInputHandler() {
    unusedKeys = Engine::InterfaceInput::Current().OnUnusedKey.Subscribe([this](const Engine::KeyEvent& key) {
        if (key.key == Engine::KeyEvent::Key::Back) backPressed = true;
    });
}

void KeyInputHandler::Update() {
    Engine::Input& input = Engine::Input::Current();
    // The flag is read and reset only on release, so each unused press raises at most one event.
    if (input.Released(Engine::Key::Escape) && std::exchange(backPressed, false)) {
        EscapeKeyUp();
    } else if (input.Released(Engine::Key::Menu)) {
        MenuKeyUp();
    }
}

void AndroidKeyInput::Subscribe(std::function<void()> onBackKeyPress, std::function<void()> onMenuKeyPress) {
    // Clearing first means that an empty callback leaves its key without a subscriber.
    subscriptions.Clear();
    if (onBackKeyPress) subscriptions += inputHandler.EscapeKeyUp.Subscribe(std::move(onBackKeyPress));
    if (onMenuKeyPress) subscriptions += inputHandler.MenuKeyUp.Subscribe(std::move(onMenuKeyPress));
}

}  // namespace Stratolance
