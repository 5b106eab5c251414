#pragma once

#include <functional>

#include "engine/world/Ref.h"
#include "metagame/chat/ChatManager.h"

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;

/// The player's connection to the chat and its four rooms. Joins and leaves the clan's and the party's room when the
/// player does. Lives until the game restarts; screens subscribe to its events.
class ChatClient : public ChatEvents, public Engine::Object {
public:
    ChatClient(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs);
    ~ChatClient() override;

    /// The room that the player has open.
    ChatTopic Topic() const { return currentTopic; }
    void ChangeCurrentTopic(ChatTopic topic);

    /// Returns whether this game has a chat and the server allows the player to use it.
    static bool IsOffered(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs);
    bool CanConnect() const { return IsOffered(caches, configs); }
    bool IsConnected() const { return chatManager && chatManager->IsConnected(); }
    /// Does nothing if the chat isn't available or is already connected.
    void Connect();
    /// Also deletes the received messages.
    void Disconnect();
    /// Disconnects for good. Connect does nothing afterwards.
    void Leave();
    void OnPause(bool paused);

    /// Calls one of the callbacks before it returns. The text is empty for an invitation to the player's party.
    void SendMessage(const std::string& text, ChatTopic topic, ChatMessageType type = ChatMessageType::User,
                     const std::function<void()>& onSuccess = {}, const std::function<void()>& onFailure = {});

    /// Returns the messages of a room, oldest first, without those of muted players. They reappear when the player is
    /// unmuted.
    std::vector<ChatMessage> GetMessages(ChatTopic topic) const;
    int GetUnreadMessagesCount() const;
    int GetUnreadMessagesCountByTopic(ChatTopic topic) const;
    void MarkMessagesAsRead(ChatTopic topic);
    /// Hides the player's messages at once.
    void MutePlayer(const std::string& playerId, const std::string& playerName);

    /// Unsent text, kept for the player when a match interrupts their writing.
    std::string draft;

private:
    ChatManager::Rooms Rooms() const;
    void FollowRooms();

    const MetagameCacheCollection& caches;
    const RemoteConfigCollection& configs;
    ChatTopic currentTopic = ChatTopic::Global;
    bool hasLeft = false;
    /// Null if disconnected.
    std::unique_ptr<ChatManager> chatManager;
    Engine::Subscriptions observers;
};

}  // namespace Stratolance
