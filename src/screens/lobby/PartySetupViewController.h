#pragma once

#include "metagame/requests/MetagameRequestor.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

class PartySetupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> backdrop, closeButton, createButton, joinButton;
    Engine::Ref<Engine::InputField> idInputField;
    Engine::Ref<Engine::Text> hint, codeHint;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override {
        fields("backdrop", backdrop)("closeButton", closeButton)("createButton", createButton)("joinButton",
                                                                                               joinButton);
        fields("idInputField", idInputField)("hint", hint)("codeHint", codeHint);
    }
};

/// Popup in which the player creates a party for the chosen mode or joins a friend's party by its code.
class PartySetupViewController final : public ViewControllerImplementation<PartySetupView>, ScreenServices {
public:
    PartySetupViewController(const ScreenServices& services, std::string gameMode);

private:
    void Present() override;
    void HandleCreate();
    void HandleJoin();

    const std::string gameMode;
    /// True after a request was sent. The popup closes when the server has answered.
    bool locked = false;
};

}  // namespace Stratolance
