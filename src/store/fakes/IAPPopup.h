#pragma once

#include "engine/ui/Control.h"
#include "engine/world/Task.h"

namespace Harrowen::Store::Fakes {

/// A dialog above everything else that asks the player to confirm a payment.
class IAPPopup : public Engine::Component, public Engine::IKeyFocus {
public:
    /// Shows the dialog with any yes-or-no question. Returns true if the player agrees.
    static Engine::Task<bool> Ask(std::string title, std::string message);
    using Question = std::function<Engine::Task<bool>(std::string title, std::string message)>;
    /// Asks the player to confirm a payment. Programs without a window ask in their own way. Until the player answers,
    /// the game has no focus, as if the phone's payment page covered it.
    static Engine::Task<bool> Confirm(const std::string& productName, const std::string& productPrice,
                                      const Question& ask = Ask);

    /// Closes the dialog as if the player had pressed a button.
    void Answer(bool yes);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    bool OnKey(const Engine::KeyEvent& key) override;

private:
    Engine::Ref<Engine::Text> titleText, messageText;
    Engine::Ref<Engine::Button> noButton, yesButton;
    /// Control that was selected before the dialog appeared. Selected again when it closes.
    Engine::Ref<Engine::Control> before;
    Engine::Subscriptions clicks;
    Engine::TaskSource<bool> answer;
};

}  // namespace Harrowen::Store::Fakes
