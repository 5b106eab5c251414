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
    /// Those among them that can't be undone.
    std::vector<std::string> redOptions;
    /// -1 for none.
    int selectedOptionIndex = -1;
    /// Runs when the popup is gone.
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

/// Lets the player choose one thing from a list: a language, or what to do with a clan's member.
class ButtonOptionPopupViewController final : public ViewControllerImplementation<ButtonOptionPopupView> {
public:
    ButtonOptionPopupViewController() {
        UseAutomaticSounds = false;
        FadeOutSeconds = UsualFadeOut;
    }
    /// Before it is presented.
    void SetupView(ButtonOptionPopupData data);

    void Present() override;
    void Back() override;

private:
    void HandleChooseOption(const ChooseOptionInfo& info);

    std::function<void(const ChooseOptionInfo&)> OnChooseOption;
};

}  // namespace Stratolance
