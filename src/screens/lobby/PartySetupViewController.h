#pragma once

#include "metagame/requests/MetagameRequestor.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// What a player reads who can't join.
std::string WhyPartyIsClosed(const MetagameError& error);

class PartySetupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> backdrop, closeButton, createButton, joinButton;
    Engine::Ref<Engine::InputField> idInputField;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override {
        fields("backdrop", backdrop)("closeButton", closeButton)("createButton", createButton)("joinButton",
                                                                                               joinButton);
        fields("idInputField", idInputField);
    }
};

/// The player opens a party for the mode that he has chosen, or enters a friend's by its code.
class PartySetupViewController final : public ViewControllerImplementation<PartySetupView>, ScreenServices {
public:
    PartySetupViewController(const ScreenServices& services, std::string gameMode);

private:
    void Present() override;
    void HandleCreate();
    void HandleJoin();
    void Back() override;

    const std::string gameMode;
    /// A request was sent; its answer closes the popup.
    bool locked = false;
};

}  // namespace Stratolance
