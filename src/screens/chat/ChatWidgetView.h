/*
 * Declares the strip as a passive display: its owner calls Setup for the starting state, supplies
 * a message or the empty state and the unread count, and listens for the click event. Only folding
 * is handled internally.
 */
#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Tween.h"

namespace Stratolance {

/// A strip that shows the last chat message and can be folded. Pressing it opens the chat.
class ChatWidgetView final : public Engine::Component {
public:
    Engine::Event<> OnChatWidgetClick;

    void Setup(bool setOpen);
    void SetEmptyPreview();
    void SetPreviewMessage(const std::string& senderName, const std::string& message, const Engine::Sprite& flag,
                           const Engine::Sprite& rank, const std::string& channel);
    void SetAmountNewMessages(int unreadMessages);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    void Toggle();
    void ShowArrow(bool open);
    void ShowPreview();

    Engine::Ref<Engine::RectTransform> widgetContainer;
    // Widths of widgetContainer in its two states. The height isn't changed by folding.
    float sizeOpen = 885, sizeClosed = 150;
    Engine::Ref<Engine::Image> arrowImage, flagImage, rankImage;
    Engine::Ref<Engine::Button> mainButton, toggleButton;
    Engine::Ref<Engine::Entity> emptyPreviewPanel, previewPanel;
    Engine::Ref<Engine::Text> textPlayerNameAndChannel, textPreview, textAmountNewMessages;
    // expanded changes when the tween ends, not when it starts. hasMessage is kept while folded,
    // so unfolding restores the right panel.
    bool expanded = false, transitioning = false, hasMessage = false;
};

}  // namespace Stratolance
