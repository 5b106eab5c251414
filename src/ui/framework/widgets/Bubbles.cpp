#include "ui/framework/widgets/Bubbles.h"

#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<InfoBubbleView, ButtonHighlight, OnboardingBubble, DialogProgressButton> registered;
}

void InfoBubbleView::SetTitle(const std::string& text) {
    if (title) title->SetText(text);
}
void InfoBubbleView::SetMessage(const std::string& text) {
    if (message) message->SetText(text);
}
void InfoBubbleView::ExpandTitle() {
    if (message) message->Owner().SetActive(false);
}

void ButtonHighlight::Setup(const std::string& text) {
    highlightText->SetText(text);
    highlightText->Owner().SetActive(!text.empty());
    highlightMovingArrow->SetActive(!text.empty());
}

void OnboardingBubble::Setup(const std::string& titleKey, const std::string& messageKey) {
    bubbleTitle->SetText(LocalizationManager::GetLocalizedString(titleKey));
    bubbleMessage->SetText(LocalizationManager::GetLocalizedString(messageKey));
}

}  // namespace Stratolance
