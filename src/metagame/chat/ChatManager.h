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
    /// The player's name on the chat server: their id with the game's prefix.
    std::string chatId;
    std::string password;
    /// Certificates to trust, for the message broker and the history server.
    Engine::TlsOptions tls;
};

/// Events that chat screens subscribe to.
struct ChatEvents {
    Engine::Event<> ChatConnected, ChatDisconnected;
    /// Raised when all messages of a room were loaded or deleted.
    Engine::Event<ChatTopic> UpdatedChatMessageList;
    /// Raised when the player has opened another room.
    Engine::Event<ChatTopic> ChangedTopic;
    Engine::Event<ChatTopic, int> UnreadCountChanged;
    Engine::Event<ChatTopic, const ChatMessage&> AddMessage;
};

/// One connection to the chat server, with the messages received over it. Reconnects by itself; gives up after three
/// failed attempts in a row.
class ChatManager : public Engine::Object {
public:
    /// Names of the rooms on the server.
    using Rooms = std::map<ChatTopic, std::string>;

    ChatManager(ChatConfiguration configuration, ChatEvents& events, const MetagamePlayerCache& player);
    ~ChatManager() override;

    void ConnectToEmqServer();
    bool IsConnected() const { return accepted; }
    /// Joins the rooms that are new and leaves those that are missing from the list.
    void SetRooms(Rooms newRooms);
    /// Returns false if the chat isn't connected or the player isn't in the room.
    bool PublishMessage(ChatTopic topic, const ChatMessage& message);

    const std::vector<ChatMessage>& GetMessages(ChatTopic topic) const { return RoomOf(topic).messages.Messages(); }
    int GetUnreadMessagesCount(ChatTopic topic) const { return RoomOf(topic).unread; }
    void MarkAllAsRead(ChatTopic topic);

private:
    struct Room {
        ChatMessageList messages;
        int unread = 0;
        /// When the player last read the messages, in Unix seconds. Kept if the room is replaced: a party's room gets
        /// another name when its leader leaves, and its messages are loaded anew.
        int64_t readAt = 0;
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
    /// Notifies the listeners after half a second. Batches several changes.
    void Announce(ChatTopic topic, std::optional<ChatMessage> message = {});
    Engine::Task<> AnnounceLater(ChatTopic topic, std::optional<ChatMessage> message);

    const ChatConfiguration configuration;
    ChatEvents& events;
    const MetagamePlayerCache& player;
    Rooms rooms;
    std::array<Room, std::size(ChatTopics)> contents;
    MqttLib::Mqtt client;
    /// Whether the server has accepted the login.
    bool accepted = false;
    int failedAttempts = 0;
    /// Room names of the subscriptions that the server hasn't confirmed yet, by packet id.
    std::map<int, std::string> pendingSubscriptions;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
