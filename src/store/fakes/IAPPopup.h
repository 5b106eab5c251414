#pragma once

#include "engine/ui/Control.h"
#include "engine/world/Task.h"

namespace Harrowen::Store::Fakes {

/// Asks the player whether he wants to pay, over everything else.
class IAPPopup : public Engine::Component, public Engine::IKeyFocus {
public:
    static Engine::Task<bool> Confirm(std::string productName, std::string productPrice);
    /// Anything else that the device's store asks.
    static Engine::Task<bool> Ask(std::string title, std::string message);

    /// As if the player had pressed the button.
    void Answer(bool yes);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }
    void OnFrame() override;
    bool OnKey(const Engine::KeyEvent& key) override;

private:
    Engine::Ref<Engine::Text> titleText, messageText;
    Engine::Ref<Engine::Button> noButton, yesButton;
    Engine::Subscriptions clicks;
    Engine::TaskSource<bool> answer;
};

}  // namespace Harrowen::Store::Fakes
