#pragma once

#include "engine/ui/Control.h"
#include "libs/pools/UIObjectPool.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

struct ChooseOptionInfo {
    int optionIndex = 0;
    std::string optionTitle;
};

struct ButtonOptionPopupData {
    std::string popupTitle;
    std::vector<std::string> optionTitles;
    /// Titles of the options that can't be undone. They are shown in red.
    std::vector<std::string> redOptions;
    /// -1 if no option is selected.
    int selectedOptionIndex = -1;
    /// Called when the popup has closed.
    std::function<void(const ChooseOptionInfo&)> onChooseOption;
};

class ButtonOptionPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> backdrop, closeButton;
    Engine::Event<const ChooseOptionInfo&> OnChooseOption;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void SetTitle(const std::string& title) { titleText->SetText(title); }
    void SetOptionTitles(const std::vector<std::string>& optionTitles, int selectedOptionIndex,
                         const std::vector<std::string>& redOptions);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> titleText;
    Engine::Ref<Engine::Button> optionItemTemplate;
    Engine::Ref<Engine::Entity> optionItemParent;
    std::optional<Utils::UIObjectPool<Engine::Button>> optionItemPool;
};

/// Popup with a list of options, of which the player chooses one, such as a language or an action for a clan member.
class ButtonOptionPopupViewController final : public ViewControllerImplementation<ButtonOptionPopupView> {
public:
    ButtonOptionPopupViewController() {
        SoundsAtClick = true;
        FadeOutSeconds = UsualFadeOut;
    }
    /// Call it before the popup is presented.
    void SetupView(ButtonOptionPopupData data);

    void Present() override;

private:
    void HandleChooseOption(const ChooseOptionInfo& info);

    std::function<void(const ChooseOptionInfo&)> OnChooseOption;
};

}  // namespace Stratolance
