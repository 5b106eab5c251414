/*
 * Fills the text widgets of several bubbles and highlights, and hides the parts that would be
 * empty. InfoBubbleView accepts missing texts, whereas the other components use their references
 * unchecked, so the layout must supply them.
 */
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
    if (!message) return;
    message->SetText(text);
    // Also brings the message back after ExpandTitle, which hides it but keeps its text.
    message->Owner().SetActive(!text.empty());
}
void InfoBubbleView::ExpandTitle() {
    if (message) message->Owner().SetActive(false);
}

void ButtonHighlight::Setup(const std::string& text) {
    highlightText->SetText(text);
    highlightText->Owner().SetActive(!text.empty());
    highlightMovingArrow->SetActive(!text.empty());
}

// Only the title is a key to look up. The message is shown as passed, so the caller has to
// localize it.
void OnboardingBubble::Setup(const std::string& titleKey, const std::string& message) {
    bubbleTitle->SetText(LocalizationManager::GetLocalizedString(titleKey));
    bubbleMessage->SetText(message);
}

void InfoBubbleView::Describe(Engine::Fields& fields) {
    fields("title", title)("message", message);
}
void ButtonHighlight::Describe(Engine::Fields& fields) {
    fields("highlightMovingArrow", highlightMovingArrow)("highlightText", highlightText);
}
void OnboardingBubble::Describe(Engine::Fields& fields) {
    fields("bubbleTitle", bubbleTitle)("bubbleMessage", bubbleMessage);
}
void DialogProgressButton::Describe(Engine::Fields& fields) {
    fields("progressIcon", progressIcon);
}

}  // namespace Stratolance
