#pragma once

#include "data/social/NameChange.h"
#include "data/social/TextLengths.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

class ChangeNameView final : public RegularView {
public:
    Engine::Ref<Engine::InputField> inputField;
    Engine::Ref<Engine::Button> submitButton, closeButton, backdrop;
    Engine::Ref<Engine::Text> messageText;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;

    void SetErrorMessage(const std::string& text);
    void SetInfoMessage(const std::string& text);
};

/// Popup in which the player changes their name. The first changes are free, later ones cost hard currency.
class ChangeNameViewController final : public ViewControllerImplementation<ChangeNameView>, ScreenServices {
public:
    static constexpr int MinNameInputLength = TextLengths::MinName, MaxNameInputLength = TextLengths::MaxPlayerName;
    static constexpr int MaxChanges = NameChange::FreeChanges;
    static constexpr const char* NameChangeProductId = NameChange::ProductId;

    explicit ChangeNameViewController(const ScreenServices& services);

private:
    void Present() override;
    void HandleInput(const std::string& typed);
    /// True if the name can be submitted. Otherwise tells the player what is wrong with it.
    bool Validate(const std::string& name);
    void Refresh();
    void Submit();
    void AskToConfirm(const std::string& name);
    void Send(const std::string& name);
    void ShowError(const std::string& code);

    int AvailableChanges() const { return MaxChanges - caches.player->NameChanges(); }
    bool CanChangeForFree() const { return AvailableChanges() > 0; }
    /// Empty if no more changes are sold.
    std::optional<PurchaseInfo> PriceToChange() const;

    bool hasShownChangeName = false;
};

}  // namespace Stratolance
