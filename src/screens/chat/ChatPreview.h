#pragma once

#include "metagame/chat/ChatMessage.h"
#include "screens/chat/ChatWidgetView.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/ViewElementController.h"

namespace Stratolance {

/// Shows the last chat message in a ChatWidgetView. The view is hidden while the chat isn't connected.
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
