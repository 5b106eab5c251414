#pragma once

#include <array>
#include <map>

#include "libs/mqtt/Mqtt.h"
#include "metagame/chat/ChatMessage.h"

namespace Stratolance {

class MetagamePlayerCache;

struct ChatConfiguration {
    std::string serverHost, historyServerHost;
    int serverPort = 0;
    bool useSsl = false;
    std::string playerId;
    /// With the prefix of the game: by it the chat knows the player.
    std::string chatId;
    std::string password;
    /// Of the broker and of the history's server.
    Engine::TlsOptions tls;
};

/// What happens in the chat, for whoever shows it.
struct ChatEvents {
    Engine::Event<> ChatConnected, ChatDisconnected;
    /// A room was filled or emptied.
    Engine::Event<ChatTopic> UpdatedChatMessageList;
    /// The player looks at another room.
    Engine::Event<ChatTopic> ChangedTopic;
    Engine::Event<ChatTopic, int> UnreadCountChanged;
    Engine::Event<ChatTopic, const ChatMessage&> AddMessage;
};

/// One connection to the chat with what the player can read in it. When it breaks, it comes back by itself unless that
/// fails three times in a row.
class ChatManager : public Engine::Object {
public:
    /// The names of the rooms on the server.
    using Rooms = std::map<ChatTopic, std::string>;

    ChatManager(ChatConfiguration configuration, ChatEvents& events, const MetagamePlayerCache& player);
    ~ChatManager() override;

    void ConnectToEmqServer();
    bool IsConnected() const { return accepted; }
    /// Enters and leaves what has changed.
    void SetRooms(Rooms newRooms);
    /// False when nobody can hear it.
    bool PublishMessage(ChatTopic topic, const ChatMessage& message);

    const std::vector<ChatMessage>& GetMessages(ChatTopic topic) const { return RoomOf(topic).messages.Messages(); }
    int GetUnreadMessagesCount(ChatTopic topic) const { return RoomOf(topic).unread; }
    void MarkAllAsRead(ChatTopic topic);

private:
    struct Room {
        ChatMessageList messages;
        int unread = 0;
    };

    Room& RoomOf(ChatTopic topic) { return contents.at(size_t(topic)); }
    const Room& RoomOf(ChatTopic topic) const { return contents.at(size_t(topic)); }

    void OnClientConnected();
    void OnClientConnectionLost();
    void OnMessageReceived(MqttLib::PublishArrivedArgs& arrived);
    Engine::Task<> TryAgain();

    void Subscribe(const std::string& name);
    Engine::Task<> GetChatHistory(ChatTopic topic, std::string name);
    void AddMessage(ChatTopic topic, ChatMessage message, bool isLive);
    void ClearMessages(ChatTopic topic);
    /// A little later, so that what comes at once is told at once.
    void Announce(ChatTopic topic, std::optional<ChatMessage> message = {});
    Engine::Task<> AnnounceLater(ChatTopic topic, std::optional<ChatMessage> message);

    const ChatConfiguration configuration;
    ChatEvents& events;
    const MetagamePlayerCache& player;
    Rooms rooms;
    std::array<Room, std::size(ChatTopics)> contents;
    MqttLib::Mqtt client;
    /// The server has let the player in.
    bool accepted = false;
    int failedAttempts = 0;
    /// Subscriptions that the server hasn't confirmed, by their number.
    std::map<int, std::string> pendingSubscriptions;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
