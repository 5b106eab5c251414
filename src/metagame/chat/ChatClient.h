#pragma once

#include <functional>

#include "engine/world/Ref.h"
#include "metagame/chat/ChatManager.h"

namespace Stratolance {

class MetagameCacheCollection;
class RemoteConfigCollection;

/// The game's chat: four rooms, of which the clan's and the party's follow what the player belongs to. It lives as long
/// as one run of the game; whoever shows it listens to its events.
class ChatClient : public ChatEvents, public Engine::Object {
public:
    ChatClient(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs);
    ~ChatClient() override;

    /// The room that the player looks at.
    ChatTopic Topic() const { return currentTopic; }
    void ChangeCurrentTopic(ChatTopic topic);

    /// There is a chat, and the server lets this player in.
    static bool IsOffered(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs);
    bool CanConnect() const { return IsOffered(caches, configs); }
    bool IsConnected() const { return chatManager && chatManager->IsConnected(); }
    /// Nothing happens where there is no chat, or when it is connected.
    void Connect();
    /// The rooms are empty then.
    void Disconnect();
    void OnPause(bool paused);

    /// One of both callbacks runs. An invitation to the player's party has no text.
    void SendMessage(const std::string& text, ChatTopic topic, ChatMessageType type = ChatMessageType::User,
                     const std::function<void()>& onSuccess = {}, const std::function<void()>& onFailure = {});

    /// The oldest first.
    /// Without those of muted players, who are heard again as soon as they aren't muted any more.
    std::vector<ChatMessage> GetMessages(ChatTopic topic) const;
    int GetUnreadMessagesCount() const;
    int GetUnreadMessagesCountByTopic(ChatTopic topic) const;
    void MarkMessagesAsRead(ChatTopic topic);
    /// His messages are gone at once.
    void MutePlayer(const std::string& playerId, const std::string& playerName);

    /// A line that the player was writing when a battle took him away.
    std::string draft;

private:
    ChatManager::Rooms Rooms() const;
    void FollowRooms();

    const MetagameCacheCollection& caches;
    const RemoteConfigCollection& configs;
    ChatTopic currentTopic = ChatTopic::Global;
    /// None while no connection is wanted.
    std::unique_ptr<ChatManager> chatManager;
    Engine::Subscriptions observers;
};

}  // namespace Stratolance
