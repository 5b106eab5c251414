#pragma once

#include <map>

#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/chat/ChatMessage.h"
#include "platform/more/chat/ChatRequests.h"
#include "platform/more/chat/MutedPlayersMiddleware.h"

namespace Engine {
class MqttConnection;
}

namespace Harrowen::Platform {

enum class ChatConnectionStatus { Disconnected, Connecting, Connected, Reconnecting };

enum class BlockReason {
    /// Blocked by the chat service.
    Moderation,
    /// Blocked by a middleware of this client.
    CustomFilter,
};

/// Receives the events of chat rooms.
class IChatRoomObserver {
public:
    virtual ~IChatRoomObserver() = default;
    virtual void OnMessageReceived(const ChatMessage& message) = 0;
    /// Called only for the observer whose subscription made the client join the room.
    virtual void OnRoomJoined(const std::string& roomId) = 0;
    virtual void OnRoomLeft(const std::string& roomId) = 0;
    /// Called only for the player's own messages.
    virtual void OnMessageBlocked(const ChatMessage& message, BlockReason reason) = 0;
};

class ChatClient;

/// An observer's subscription to a room. Lasts until Dispose() or ChatClient::Unsubscribe() is called, even if this
/// object is destroyed before.
class ChatRoomSubscription {
public:
    ChatRoomSubscription(Engine::Ref<ChatClient> client, std::string roomId,
                         std::shared_ptr<IChatRoomObserver> observer);
    ChatRoomSubscription(const ChatRoomSubscription&) = delete;
    ChatRoomSubscription& operator=(const ChatRoomSubscription&) = delete;

    const std::string& RoomId() const { return roomId; }
    bool IsActive() const { return observer != nullptr; }
    void Dispose();

private:
    const Engine::Ref<ChatClient> client;
    const std::string roomId;
    std::shared_ptr<IChatRoomObserver> observer;
};

/// The player's connection to the chat service: joins rooms, sends messages and fetches earlier ones. All failures are
/// ChatExceptions. No event reports a lost connection, and the status stays Connected. So call Connect regularly: it
/// does nothing while the connection lasts, and otherwise restores it and rejoins all rooms. Wait for its answer before
/// you call it again, or the new call interrupts the first. Call it after a change of account, too. Use it only on the
/// main thread. Observers and event handlers may destroy the client.
class ChatClient : public Engine::Object {
public:
    struct Services {
        const PlatformNetworking& networking;
        const PlatformIdentification& identification;
        const PlatformLogger& logger;
        PlatformMetrics& metrics;
    };
    ChatClient(ChatOptions options, const Services& services);
    ~ChatClient();

    ChatConnectionStatus ConnectionStatus() const { return connectionStatus; }
    bool IsConnected() const { return connectionStatus == ChatConnectionStatus::Connected; }
    /// Passes the old status, then the new one.
    Engine::Event<ChatConnectionStatus, ChatConnectionStatus> OnConnectionStatusChanged;
    /// Raised for messages of all rooms.
    Engine::Event<const ChatMessage&> OnNewMessage;
    Engine::Event<const ChatMessage&, BlockReason> OnMessageBlocked;

    using Token = Engine::CancelToken;
    /// `username` is the id of the player's account. The first password registers the player, so it must be the same on
    /// all of their devices: store it in a private document of CloudSave. A wrong one is reported as a NetworkError.
    ///
    /// Connect and SendMessage throw TaskCancelled if the token is cancelled between two attempts, or if another player
    /// connects meanwhile.
    Engine::Task<Result<>> Connect(std::string username, std::string password, Token token = {});
    /// Observers stay subscribed, and the next Connect rejoins their rooms.
    Engine::Task<Result<>> Disconnect();
    Engine::Task<Result<>> SendMessage(OutgoingChatMessage message, Token token = {});
    /// Returns messages in the order that the service chose, without those that the middlewares block.
    Engine::Task<Result<std::vector<ChatMessage>>> GetMessageHistory(std::string roomId, std::string username,
                                                                     int limit = 50, std::optional<int64_t> from = {},
                                                                     Token token = {});

    /// The first observer of a room makes the client join it. Throws ChatException on failure.
    Engine::Task<std::shared_ptr<ChatRoomSubscription>> Subscribe(std::string roomId,
                                                                  std::shared_ptr<IChatRoomObserver> observer,
                                                                  Token token = {});
    /// Removes the observer from the room. The client leaves the room when no observer is left. Throws ChatException if
    /// observer is null.
    void Unsubscribe(const std::string& roomId, const std::shared_ptr<IChatRoomObserver>& observer);

    void MutePlayer(const std::string& playerId) { mutedPlayers->Mute(playerId); }
    void UnmutePlayer(const std::string& playerId) { mutedPlayers->Unmute(playerId); }
    bool IsPlayerMuted(const std::string& playerId) const { return mutedPlayers->IsMuted(playerId); }
    /// Returns the list of the player who connected last. The reference is valid as long as the client.
    const std::set<std::string>& MutedPlayers() const { return mutedPlayers->MutedPlayers(); }

private:
    Engine::Task<Result<>> ConnectWithRetry(std::string username, std::string password, Token token);
    Engine::Task<Result<>> ConnectInternal(std::string username, std::string password, Token token);
    Engine::Task<Result<>> AutoRegisterUser(std::string playerId, std::string password, Token token);
    Engine::Task<> JoinRoomsAgain();
    /// Switches to the player who is logged in now. Returns false if an event handler has destroyed the client.
    bool AdoptPlayer();
    /// Returns false if an event handler has destroyed the client.
    bool UpdateConnectionStatus(ChatConnectionStatus status);

    Engine::Task<Result<>> SendMessageWithRetry(OutgoingChatMessage message, Token token);
    Result<> SendMessageInternal(const OutgoingChatMessage& message, const Token& token);

    Engine::Task<Result<>> JoinChatRoom(std::string roomId, Token token);
    Engine::Task<> LeaveChatRoom(std::string roomId);
    std::string TopicOf(const std::string& roomId) const { return ChatUtils::GetTopicFromRoomId(gameId, roomId); }

    void HandleIncomingMessage(const std::string& topic, const std::string& payload);
    /// Returns why the message is blocked. Null if it isn't.
    std::optional<BlockReason> ProcessThroughMiddlewares(ChatMessage& message) const;
    /// Calls one observer. Logs the exception if it throws.
    void Tell(IChatRoomObserver& observer, const char* what, const std::function<void(IChatRoomObserver&)>& call) const;
    /// Calls all observers of a room, even if some of them throw.
    void TellObservers(const std::string& roomId, const char* what,
                       const std::function<void(IChatRoomObserver&)>& call) const;

    std::string Address(std::string CustomServer::* own, const std::string& platforms) const;

    const ChatOptions options;
    /// A copy, because games may keep the client longer than the platform.
    const PlatformNetworking networking;
    const PlatformLogger logger;
    const std::string gameId;
    /// Account id of the player who connected last.
    std::string playerId;
    const std::shared_ptr<MutedPlayersMiddleware> mutedPlayers;
    std::vector<std::shared_ptr<IChatMiddleware>> middlewares;

    ChatConnectionStatus connectionStatus = ChatConnectionStatus::Disconnected;
    std::unique_ptr<Engine::MqttConnection> connection;
    double connectedSince = 0;
    /// Observers by room, in the order of subscription. One observer may appear several times.
    std::map<std::string, std::vector<std::shared_ptr<IChatRoomObserver>>> roomObservers;
    /// Rooms that the client has joined at the broker.
    std::set<std::string> subscribedRooms;
    /// Number of times that the broker may have removed this client from a room. Subscribe compares it to notice that
    /// this happened while it was waiting.
    int roomsForgotten = 0;

    const std::shared_ptr<Histogram> connectionDuration;
    const std::shared_ptr<Counter> reconnectionAttempts, messagesSent, messagesFailed, messagesReceived;
};

}  // namespace Harrowen::Platform
