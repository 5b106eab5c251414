/*
 * Folds and unfolds the strip by animating its width, and decides whether a message, the empty
 * panel or neither is visible. The flags expanded, transitioning and hasMessage are the whole
 * state. ShowPreview turns them into visible panels, so each method that changes one of them calls
 * it afterwards. Presses on the main button are passed on through OnChatWidgetClick, while the
 * toggle button is handled here.
 */
#include "screens/chat/ChatWidgetView.h"

#include "engine/base/Format.h"
#include "engine/base/Text.h"

namespace Stratolance {

const Engine::RegisterComponents<ChatWidgetView> registered;

void ChatWidgetView::Describe(Engine::Fields& fields) {
    fields("widgetContainer", widgetContainer)("sizeOpen", sizeOpen)("sizeClosed", sizeClosed);
    fields("arrowImage", arrowImage)("mainButton", mainButton)("toggleButton", toggleButton);
    fields("emptyPreviewPanel", emptyPreviewPanel)("previewPanel", previewPanel)("flagImage", flagImage);
    fields("rankImage", rankImage)("textPlayerNameAndChannel", textPlayerNameAndChannel)("textPreview", textPreview);
    fields("textAmountNewMessages", textAmountNewMessages);
}

void ChatWidgetView::OnCreate() {
    mainButton->OnClick.Add([this] { OnChatWidgetClick(); });
    toggleButton->OnClick.Add([this] { Toggle(); });
}

void ChatWidgetView::ShowArrow(bool open) {
    arrowImage->Owner().SetLocalScale({open ? -1.f : 1.f, 1, 1});
}

void ChatWidgetView::Setup(bool setOpen) {
    expanded = setOpen;
    widgetContainer->SetSize({setOpen ? sizeOpen : sizeClosed, widgetContainer->Size().y});
    ShowArrow(setOpen);
    textPreview->SetText("");
    ShowPreview();
}

void ChatWidgetView::Toggle() {
    // Ignores presses while the strip is moving. A second tween would compete for the same width,
    // and expanded would flip twice.
    if (std::exchange(transitioning, true)) return;
    // expanded keeps the old state until the tween ends, so the arrow and the target width both
    // use its opposite.
    ShowArrow(!expanded);
    ShowPreview();
    const float height = widgetContainer->SizeDelta().y;
    Engine::Resize(*widgetContainer, {expanded ? sizeClosed : sizeOpen, height}, 0.25f).OnComplete([this] {
        transitioning = false;
        expanded = !expanded;
        ShowPreview();
    });
}

/// Hides the message while the strip is folded or moving: then there is only room for the icon and the number.
void ChatWidgetView::ShowPreview() {
    const bool hasRoom = expanded && !transitioning;
    emptyPreviewPanel->SetActive(hasRoom && !hasMessage);
    previewPanel->SetActive(hasRoom && hasMessage);
}

void ChatWidgetView::SetEmptyPreview() {
    hasMessage = false;
    ShowPreview();
}

void ChatWidgetView::SetPreviewMessage(const std::string& senderName, const std::string& message,
                                       const Engine::Sprite& flag, const Engine::Sprite& rank,
                                       const std::string& channel) {
    hasMessage = true;
    ShowPreview();
    flagImage->SetPicture(flag);
    rankImage->SetPicture(rank);
    // The name goes into a text that interprets colour tags, so the sender's own tags are removed
    // first.
    textPlayerNameAndChannel->SetText(Engine::Format("<color=#FFF6A7>{0}</color> <color=#FFFFFF44>| {1}:</color>",
                                                     Engine::WithoutTags(senderName), channel));
    // Tags are off because the message is shown literally, unlike the line above it.
    textPreview->SetTags(false);
    textPreview->SetWraps(false);
    textPreview->SetSmallestSize(0);
    textPreview->SetText(message);
}

void ChatWidgetView::SetAmountNewMessages(int unreadMessages) {
    textAmountNewMessages->Owner().SetActive(unreadMessages > 0);
    // Nine unread messages give "+9", ten or more just "+". Zero hides the text.
    textAmountNewMessages->SetText(unreadMessages < 10 ? "+" + std::to_string(unreadMessages) : "+");
}

}  // namespace Stratolance
