#pragma once

#include "engine/ui/Control.h"
#include "libs/pools/UIObjectPool.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/popups/GenericPopup.h"

namespace Stratolance {

struct ButtonConfig {
    std::string text;
    std::function<void()> onClick;
    GenericPopupButtonColor color = GenericPopupButtonColor::Original;
};

struct OptionCheckbox {
    std::string title;
    bool isSelected = false;
};

struct CheckBoxPopupViewProperties {
    std::vector<OptionCheckbox> options;
    std::string popupTitle;
    std::optional<ButtonConfig> button;
    /// Called whenever an option is ticked or unticked, with the state of all options.
    std::function<void(const std::vector<bool>&)> onSelect;
};

class CheckboxPopupView final : public RegularView {
public:
    /// Raised when the popup should close.
    Engine::Event<> OnActionTaken;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Setup(CheckBoxPopupViewProperties properties);
    void SetButtonInteractable(bool value) { buttonComponent->SetInteractable(value); }

    void Describe(Engine::Fields& fields) override;

private:
    void AddRow(Engine::Toggle& row);
    void HandleClick(const std::function<void()>& action);

    Engine::Ref<Engine::Button> backdrop, closeButton, buttonComponent;
    Engine::Ref<Engine::Entity> titleContainer, buttonContainer, optionItemParent;
    Engine::Ref<Engine::Text> titleText, messageText;
    Engine::Ref<Engine::Toggle> optionItemTemplate;

    std::optional<Utils::UIObjectPool<Engine::Toggle>> optionItemPool;
    std::function<void(const std::vector<bool>&)> OnSelectItem;
    bool actionTaken = false;
};

/// Popup with statements that the player has to tick before they can press a button, for example before they delete
/// their account. The caller unlocks the button. The popup closes after the first press, or with the back key.
///
///     popup->Setup({.options = {{"I lose my aircraft."}}, .popupTitle = "DELETE ACCOUNT",
///                   .button = ButtonConfig{"CONFIRM", [this] { Delete(); }, GenericPopupButtonColor::Red},
///                   .onSelect = [&popup](auto& ticked) { ticked[0] ? popup.UnlockButton() : popup.LockButton(); }});
class CheckboxPopupViewController final : public ViewControllerImplementation<CheckboxPopupView> {
public:
    CheckboxPopupViewController() {
        UseAutomaticSounds = false;
        FadeOutSeconds = UsualFadeOut;
    }

    /// Call it once, before the popup is presented. The button starts locked.
    void Setup(CheckBoxPopupViewProperties properties) { view->Setup(std::move(properties)); }
    void LockButton() { view->SetButtonInteractable(false); }
    void UnlockButton() { view->SetButtonInteractable(true); }

    void Present() override;
    void Back() override { Close(); }
};

}  // namespace Stratolance
