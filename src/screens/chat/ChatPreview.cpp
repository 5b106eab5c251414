#include "screens/chat/ChatPreview.h"

#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/progress/RankData.h"
#include "metagame/chat/ChatClient.h"

namespace Stratolance {

void ChatPreview::Present() {
    ViewElementController::Present();
    element->Setup(true);
    subscriptions += element->OnChatWidgetClick.Subscribe([this] { wireframe.PresentChatView(); });
    if (chat) {
        subscriptions += chat->ChatConnected.Subscribe([this] { Show(); });
        subscriptions += chat->ChatDisconnected.Subscribe([this] { Show(); });
        subscriptions += chat->UnreadCountChanged.Subscribe([this](auto, int) { Show(); });
    }
    Show();
}

void ChatPreview::Show() {
    element->Owner().SetActive(chat && chat->IsConnected());
    if (!chat) return;
    const ChatMessage* last = nullptr;
    ChatTopic room = ChatTopic::Global;
    for (ChatTopic topic : ChatTopics) {
        for (const ChatMessage& message : chat->GetMessages(topic)) {
            if (message.type != ChatMessageType::User || (last && message.timestamp <= last->timestamp)) continue;
            last = &message;
            room = topic;
        }
    }
    element->SetAmountNewMessages(chat->GetUnreadMessagesCount());
    if (!last) return element->SetEmptyPreview();
    constexpr const char* RoomNames[] = {"globalChat", "regionalChat", "clanChat", "partyDisplayName"};
    const Rank* rank = configs.Ranks().GetByXp(last->player->xp);
    element->SetPreviewMessage(last->player->name, last->message.value_or(""),
                               Engine::Sprite(collections.flags.GetByCountryCode(last->player->countryCode).Sprite()),
                               rank ? Engine::Sprite(rank->Sprite()) : Engine::Sprite(),
                               Dravo::LocalizationManager::GetLocalizedString(RoomNames[size_t(room)]));
}

}  // namespace Stratolance
