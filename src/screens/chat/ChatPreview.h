#pragma once

#include "metagame/chat/ChatMessage.h"
#include "screens/chat/ChatWidgetView.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/ViewElementController.h"

namespace Stratolance {

/// Keeps a screen's strip with the last message up to date. Hidden where there is no chat.
class ChatPreview final : public ViewElementController<ChatWidgetView>, ScreenServices {
public:
    ChatPreview(ChatWidgetView& widget, const ScreenServices& services)
        : ViewElementController(widget), ScreenServices(services) {}

    void Present() override;

private:
    std::string NameOf(ChatTopic room) const;
    void Show();
};

}  // namespace Stratolance
