#pragma once

#include "core/input/DialogueKeys.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Tween.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

/// Explains something to new players. The button to continue appears after a delay, so that they read the text.
class OnboardingInfoView final : public RegularView {
public:
    Engine::Event<> OnNextClicked;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    /// title and message are localization keys or plain texts. nextDelay is in seconds.
    void ShowOnboardingMessage(const std::string& title, const std::string& message, float nextDelay);

    /// Continues. Does nothing until the button is visible.
    void HandleNext();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Ref<Engine::Text> titleText, messageText;
    Engine::Ref<Engine::CanvasGroup> nextButtonCanvas;
    Engine::Ref<Engine::Button> nextButton, backdrop;
    Engine::Sequence sequence;
};

class OnboardingInfoViewController final : public ViewControllerImplementation<OnboardingInfoView> {
public:
    Engine::Event<> OnPopupClosed;

    /// delay: seconds until the button to continue appears.
    OnboardingInfoViewController(std::string title, std::vector<std::string> messages, float delay);

private:
    void Present() override;
    void Dismiss() override { keys.reset(); }
    void ShowMessage() { view->ShowOnboardingMessage(onboardingTitle, onboardingMessages.at(currentIndex), delay); }
    void HandleNext();

    std::string onboardingTitle;
    std::vector<std::string> onboardingMessages;
    float delay;
    size_t currentIndex = 0;
    std::unique_ptr<DialogueKeys> keys;
};

}  // namespace Stratolance
