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
    /// By the service.
    Moderation,
    /// By one of this client's middlewares.
    CustomFilter,
};

/// Hears what happens in rooms.
class IChatRoomObserver {
public:
    virtual ~IChatRoomObserver() = default;
    virtual void OnMessageReceived(const ChatMessage& message) = 0;
    /// Only for the observer who made the client join.
    virtual void OnRoomJoined(const std::string& roomId) = 0;
    virtual void OnRoomLeft(const std::string& roomId) = 0;
    /// A message of the player himself.
    virtual void OnMessageBlocked(const ChatMessage& message, BlockReason reason) = 0;
};

class ChatClient;

/// An observer's place in a room, until it is disposed of or nobody holds it any more.
class ChatRoomSubscription {
public:
    ChatRoomSubscription(Engine::Ref<ChatClient> client, std::string roomId,
                         std::shared_ptr<IChatRoomObserver> observer);
    ~ChatRoomSubscription() { Dispose(); }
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

/// The player's chat: rooms on a broker, and what was said before he came. Every failure is a ChatException. The
/// connection isn't watched: when it is lost, the next Connect mends it and joins all rooms again. After a change of
/// the account that has to be called too. What is under way ends with it, and whoever it tells something may end it.
/// Main thread only.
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
    /// From the first to the second.
    Engine::Event<ChatConnectionStatus, ChatConnectionStatus> OnConnectionStatusChanged;
    /// In any room.
    Engine::Event<const ChatMessage&> OnNewMessage;
    Engine::Event<const ChatMessage&, BlockReason> OnMessageBlocked;

    using Token = Engine::CancelToken;
    /// Cancelled between two attempts, this and SendMessage throw TaskCancelled.
    Engine::Task<Result<>> Connect(std::string username, std::string password, Token token = {});
    /// Keeps the observers and their rooms.
    Engine::Task<Result<>> Disconnect();
    Engine::Task<Result<>> SendMessage(OutgoingChatMessage message, Token token = {});
    /// In the service's order, without what the middlewares drop.
    Engine::Task<Result<std::vector<ChatMessage>>> GetMessageHistory(std::string roomId, std::string username,
                                                                     int limit = 50, std::optional<int64_t> from = {},
                                                                     Token token = {});

    /// Joins the room for its first observer. Throws ChatException.
    Engine::Task<std::shared_ptr<ChatRoomSubscription>> Subscribe(std::string roomId,
                                                                  std::shared_ptr<IChatRoomObserver> observer,
                                                                  Token token = {});
    /// Leaves the room after its last observer. Throws ChatException when there is no observer.
    void Unsubscribe(const std::string& roomId, const std::shared_ptr<IChatRoomObserver>& observer);

    void MutePlayer(const std::string& playerId) { mutedPlayers->Mute(playerId); }
    void UnmutePlayer(const std::string& playerId) { mutedPlayers->Unmute(playerId); }
    bool IsPlayerMuted(const std::string& playerId) const { return mutedPlayers->IsMuted(playerId); }
    const std::set<std::string>& MutedPlayers() const { return mutedPlayers->MutedPlayers(); }

private:
    Engine::Task<Result<>> ConnectWithRetry(std::string username, std::string password, Token token);
    Engine::Task<Result<>> ConnectInternal(std::string username, std::string password, Token token);
    Engine::Task<Result<>> AutoRegisterUser(std::string playerId, std::string password, Token token);
    Engine::Task<> JoinRoomsAgain();
    /// As UpdateConnectionStatus.
    bool AdoptPlayer();
    /// False when somebody who heard of it has ended the client.
    bool UpdateConnectionStatus(ChatConnectionStatus status);

    Engine::Task<Result<>> SendMessageWithRetry(OutgoingChatMessage message, Token token);
    Result<> SendMessageInternal(const OutgoingChatMessage& message, const Token& token);

    Engine::Task<Result<>> JoinChatRoom(std::string roomId, Token token);
    Engine::Task<> LeaveChatRoom(std::string roomId);
    std::string TopicOf(const std::string& roomId) const { return ChatUtils::GetTopicFromRoomId(gameId, roomId); }

    void HandleIncomingMessage(const std::string& topic, const std::string& payload);
    /// Why it is dropped; nothing when it isn't.
    std::optional<BlockReason> ProcessThroughMiddlewares(ChatMessage& message) const;
    /// What he throws is logged.
    void Tell(IChatRoomObserver& observer, const char* what, const std::function<void(IChatRoomObserver&)>& call) const;
    /// All of them, whatever one of them throws.
    void TellObservers(const std::string& roomId, const char* what,
                       const std::function<void(IChatRoomObserver&)>& call) const;

    std::string Address(std::string CustomServer::*own, const std::string& platforms) const;

    const ChatOptions options;
    /// Its own, for a game may keep the client for longer than the platform.
    const PlatformNetworking networking;
    const PlatformLogger logger;
    const std::string gameId;
    /// Who connected last.
    std::string playerId;
    std::shared_ptr<MutedPlayersMiddleware> mutedPlayers;
    std::vector<std::shared_ptr<IChatMiddleware>> middlewares;

    ChatConnectionStatus connectionStatus = ChatConnectionStatus::Disconnected;
    std::unique_ptr<Engine::MqttConnection> connection;
    double connectedSince = 0;
    /// In order of subscription; one may be there several times.
    std::map<std::string, std::vector<std::shared_ptr<IChatRoomObserver>>> roomObservers;
    /// What the broker was asked for.
    std::set<std::string> subscribedRooms;
    /// How often the broker forgot a room, for those who joined one meanwhile.
    int roomsForgotten = 0;

    const std::shared_ptr<Histogram> connectionDuration;
    const std::shared_ptr<Counter> reconnectionAttempts, messagesSent, messagesFailed, messagesReceived;
};

}  // namespace Harrowen::Platform
