/*
 * Shows a titled series of messages and closes after the last one. The backdrop, the button and
 * the dialogue keys all lead to the view's HandleNext, which passes a press on to the controller
 * unless the button is still waiting or fading in. The controller then shows the next message or
 * raises OnPopupClosed and closes.
 */
#include "screens/onboarding/OnboardingInfoViewController.h"

#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

const Engine::RegisterComponents<OnboardingInfoView> registered;

void OnboardingInfoView::Describe(Engine::Fields& fields) {
    fields("titleText", titleText)("messageText", messageText)("nextButtonHolder", nextButtonCanvas);
    fields("nextButton", nextButton)("backdrop", backdrop);
}

void OnboardingInfoView::OnCreate() {
    nextButton->OnClick.Add([this] { HandleNext(); });
    backdrop->OnClick.Add([this] { HandleNext(); });
}

void OnboardingInfoView::ShowOnboardingMessage(const std::string& title, const std::string& message, float nextDelay) {
    constexpr float FadeSeconds = 0.5f;
    titleText->SetText(Dravo::LocalizationManager::GetLocalizedString(title));
    messageText->SetText(Dravo::LocalizationManager::GetLocalizedString(message));
    // Ends the previous message's wait, so that its fade can't bring the button in too early for
    // this one.
    sequence.Kill();
    nextButtonCanvas->SetAlpha(nextDelay > 0 ? 0 : 1);
    if (nextDelay <= 0) return;
    sequence = Engine::Sequence();
    sequence.Wait(nextDelay).Append(Engine::Fade(*nextButtonCanvas, 1, FadeSeconds));
}

void OnboardingInfoView::HandleNext() {
    // With a delay of 2 seconds, presses are ignored for 2.5, since the fade of 0.5 belongs to the
    // sequence.
    if (!sequence.IsPlaying()) OnNextClicked();
}

OnboardingInfoViewController::OnboardingInfoViewController(std::string title, std::vector<std::string> messages,
                                                           float delay)
    : onboardingTitle(std::move(title)), onboardingMessages(std::move(messages)), delay(delay) {
    ShowMessage();
}

void OnboardingInfoViewController::Present() {
    subscriptions += view->OnNextClicked.Subscribe([this] { HandleNext(); });
    keys = std::make_unique<DialogueKeys>([this] { view->HandleNext(); });
}

void OnboardingInfoViewController::HandleNext() {
    // With two messages, the first press shows index 1 and the second closes the popup.
    if (++currentIndex < onboardingMessages.size()) return ShowMessage();
    OnPopupClosed();
    Close();
}

}  // namespace Stratolance
