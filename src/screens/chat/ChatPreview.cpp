/*
 * Keeps a foldable preview of the newest player message up to date. Present subscribes to the
 * connection and to the unread count, and each of these events runs Show, which searches the
 * messages of the rooms afresh instead of tracking what changed. The folded state lives in a
 * preference, so it outlasts this object.
 */
#include "screens/chat/ChatPreview.h"

#include "core/preferences/EnvPlayerPrefs.h"
#include "core/utilities/LocalizationUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/progress/RankData.h"
#include "metagame/chat/ChatClient.h"
#include "metagame/clans/MetagameClanCache.h"

namespace Stratolance {
namespace {

constexpr Preference<bool> IsFolded{"chat.previewFolded"};

}  // namespace

void ChatPreview::Present() {
    ViewElementController::Present();
    element->Setup(!IsFolded);
    subscriptions += element->OnToggled.Subscribe([](bool isOpen) { IsFolded = !isOpen; });
    subscriptions += element->OnChatWidgetClick.Subscribe([this] { wireframe.PresentChatView(); });
    // The chat can be null. Then there is nothing to subscribe to, and Show just hides the
    // element.
    if (chat) {
        subscriptions += chat->ChatConnected.Subscribe([this] { Show(); });
        subscriptions += chat->ChatDisconnected.Subscribe([this] { Show(); });
        subscriptions += chat->UnreadCountChanged.Subscribe([this](auto, int) { Show(); });
    }
    Show();
}

std::string ChatPreview::NameOf(ChatTopic room) const {
    if (room == ChatTopic::Regional) return LocalizationUtils::GetCurrentLanguageTitle();
    if (room == ChatTopic::Clan) return caches.clan->Tag();
    return Dravo::LocalizationManager::GetLocalizedString(room == ChatTopic::Party ? "partyDisplayName" : "globalChat");
}

void ChatPreview::Show() {
    element->Owner().SetActive(chat && chat->IsConnected());
    if (!chat) return;
    std::optional<ChatMessage> last;
    ChatTopic room = ChatTopic::Global;
    for (ChatTopic topic : ChatTopics) {
        for (const ChatMessage& message : chat->GetMessages(topic)) {
            // News and invitations are skipped. The newest message across the rooms wins, and with
            // equal timestamps the one found later replaces the earlier one, so a tie goes to the
            // later topic in ChatTopics.
            if (message.type != ChatMessageType::User || (last && message.timestamp < last->timestamp)) continue;
            last = message;
            room = topic;
        }
    }
    element->SetAmountNewMessages(chat->GetUnreadMessagesCount());
    if (!last) return element->SetEmptyPreview();
    // The lookup may find no rank, in which case the preview gets an empty sprite.
    const Rank* rank = configs.Ranks().GetByXp(last->player->xp);
    element->SetPreviewMessage(last->player->name, last->message.value_or(""),
                               Engine::Sprite(collections.flags.GetByCountryCode(last->player->countryCode).Sprite()),
                               rank ? Engine::Sprite(rank->Sprite()) : Engine::Sprite(), NameOf(room));
}

}  // namespace Stratolance
