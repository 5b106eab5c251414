#pragma once

#include "ui/framework/popups/ButtonOptionPopupViewController.h"

namespace Stratolance {

struct ToggleOptionPopupData {
    std::string popupTitle;
    std::vector<std::string> optionTitles;
    /// -1 if no option is on.
    int selectedOptionIndex = -1;
    /// Called when the popup has closed: first for the option that went off, if there was one, then for the one that
    /// the player has switched on.
    std::function<void(const ChooseOptionInfo&)> onChooseOption;
};

class ToggleOptionPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> backdrop, closeButton;
    /// Raised with the option's index whenever an option goes on or off.
    Engine::Event<int> OnChooseOption;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void SetTitle(const std::string& title) { titleText->SetText(title); }
    void SetOptionTitles(const std::vector<std::string>& optionTitles, int selectedOptionIndex);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> titleText;
    Engine::Ref<Engine::Toggle> optionItemTemplate;
    Engine::Ref<Engine::Entity> optionItemParent;
    std::optional<Utils::UIObjectPool<Engine::Toggle>> optionItemPool;
};

/// Popup with a list of options of which one is on.
class ToggleOptionPopupViewController final : public ViewControllerImplementation<ToggleOptionPopupView> {
public:
    ToggleOptionPopupViewController() { FadeOutSeconds = UsualFadeOut; }
    /// Call it before the popup is presented.
    void SetupView(ToggleOptionPopupData data);

    void Present() override;

private:
    void HandleChooseOption(int option);

    ToggleOptionPopupData data;
};

}  // namespace Stratolance
