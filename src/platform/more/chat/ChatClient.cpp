/*
 * Keeps the player connected to an MQTT broker and in their chat rooms. Connect first adopts the
 * current account, then registers it over HTTP if the options ask for that, and finally logs in to
 * the broker, once or with retries. A successful login ends with rejoining the rooms in
 * subscribedRooms. Other calls can run during each wait, so the code remembers playerId or the
 * connection pointer beforehand and compares it afterwards. Status events can destroy the client,
 * which is why UpdateConnectionStatus reports whether it still exists.
 */
#include "platform/more/chat/ChatClient.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/mqtt/MqttConnection.h"
#include "engine/net/WebAddress.h"

namespace Harrowen::Platform {

using ChatRequests::Fail;
using ChatRequests::UnlessCancelled;
using Engine::Task;

ChatRoomSubscription::ChatRoomSubscription(Engine::Ref<ChatClient> client, std::string roomId,
                                           std::shared_ptr<IChatRoomObserver> observer)
    : client(std::move(client)), roomId(std::move(roomId)), observer(std::move(observer)) {}

void ChatRoomSubscription::Dispose() {
    // Clearing the member first makes a second Dispose do nothing, even one made while Unsubscribe
    // is running. The local copy keeps the observer alive for that call.
    const auto leaving = std::exchange(observer, nullptr);
    if (leaving && client) client->Unsubscribe(roomId, leaving);
}

ChatClient::ChatClient(ChatOptions chatOptions, const Services& services)
    : options(std::move(chatOptions)),
      networking(services.networking),
      logger(services.logger.Extend("[Chat]")),
      gameId(services.identification.ProjectId()),
      playerId(services.identification.Player().AccountId()),
      mutedPlayers(std::make_shared<MutedPlayersMiddleware>(logger, gameId, playerId)),
      middlewares({mutedPlayers}),
      connectionDuration(services.metrics.CreateHistogram("harrowen.platform.sdk.chat.connection_duration_seconds",
                                                          "Duration of chat connection sessions", "seconds")),
      reconnectionAttempts(services.metrics.CreateCounter("harrowen.platform.sdk.chat.reconnection_attempts_total",
                                                          "Total number of chat reconnection attempts", "attempts")),
      messagesSent(services.metrics.CreateCounter("harrowen.platform.sdk.chat.messages_sent_successfully",
                                                  "Total number of chat messages sent successfully", "messages")),
      messagesFailed(services.metrics.CreateCounter("harrowen.platform.sdk.chat.messages_sent_failed",
                                                    "Total number of chat messages that failed to send", "messages")),
      messagesReceived(services.metrics.CreateCounter("harrowen.platform.sdk.chat.messages_received",
                                                      "Total number of chat messages received", "messages")) {
    // The game's own middlewares go behind the filter for muted players.
    middlewares.insert(middlewares.end(), options.InitialGlobalMiddlewares.begin(),
                       options.InitialGlobalMiddlewares.end());
}

ChatClient::~ChatClient() {
    EndLife();  // subscriptions may outlive the client, and must notice that it is gone
}

// Chooses each address separately. If a custom server sets Host but leaves ChatAuthBaseUrl empty,
// the client logs in to that host but registers players at the platform's address.
std::string ChatClient::Address(std::string CustomServer::* own, const std::string& platforms) const {
    return options.CustomServer && !((*options.CustomServer).*own).empty() ? (*options.CustomServer).*own : platforms;
}

bool ChatClient::UpdateConnectionStatus(ChatConnectionStatus status) {
    // This reference turns false when a handler destroys the client. After Raise, only locals may
    // be used here, and a caller that gets false must not touch members either.
    const Engine::Ref<ChatClient> self = this;
    // Stored before the event is raised, so handlers that ask for ConnectionStatus already see the
    // new value. Setting the same status again raises nothing.
    const ChatConnectionStatus before = std::exchange(connectionStatus, status);
    if (before != status) OnConnectionStatusChanged.Raise(before, status);
    return bool(self);
}

/// Makes sure that a new player doesn't send messages or mute players in the name of the previous one.
bool ChatClient::AdoptPlayer() {
    const std::string now = networking.PlayerId();
    // An empty id doesn't count as a change of player: the previous account and its connection
    // stay in use.
    if (now.empty() || now == playerId) return true;
    // The account and its mute list change before the status event, so handlers already find the
    // new player's data. The old connection must go because it was logged in under the previous
    // username.
    playerId = now;
    mutedPlayers->SetAccount(playerId);
    connection.reset();
    return UpdateConnectionStatus(ChatConnectionStatus::Disconnected);
}

Task<Result<>> ChatClient::Connect(std::string username, std::string password, Token token) {
    if (!AdoptPlayer()) throw Engine::TaskCancelled();
    // Asks the connection itself, because connectionStatus can still be Connected after the
    // connection was lost.
    if (connection && connection->IsConnected()) {
        logger.LogInfo("Already connected");
        co_return Result<>::Success();
    }
    if (options.AutoRegistration) {
        logger.LogInfo("AutoRegistration is enabled, attempting to register user");
        const auto registering = AutoRegisterUser(username, password, token);
        // AdoptPlayer changes playerId when Connect is called for another account during the wait.
        // Going on with the old username would then log in the wrong player.
        const std::string account = playerId;
        const Result<> registered = co_await registering;
        if (playerId != account) {  // another player connects
            co_return Fail(ChatErrorType::OperationCancelled, "Register was cancelled", {},
                           {{"operation", "AutoRegisterUser"}});
        }
        if (!registered.IsSuccessful()) {
            logger.LogError("AutoRegistration failed - " + MessageOf(registered.Exception()));
            co_return registered;
        }
    }
    const auto connecting = options.Retry.Connection.Enabled ? ConnectWithRetry(username, password, token)
                                                             : ConnectInternal(username, password, token);
    co_return co_await connecting;
}

// Registers the player with a PUT request on each new connection, so an existing registration must
// count as success. The password isn't compared here: after status 409, a wrong one only shows
// when the broker refuses the login.
Task<Result<>> ChatClient::AutoRegisterUser(std::string player, std::string password, Token token) {
    const std::string operation = "AutoRegisterUser";
    const std::string base = Address(&CustomServer::ChatAuthBaseUrl, networking.Hosts().ChatAuthHost);
    if (base.empty()) {
        co_return Fail(ChatErrorType::InvalidConfiguration, "ChatAuthBaseUrl is not configured", {},
                       {{"operation", operation}});
    }
    const std::string url = ChatRequests::PlayerUrl(base, gameId, player, "register");
    const auto answering = UnlessCancelled(
        networking.Send({url, "PUT", {}, Engine::JsonText({{"password", password}}), {}}), std::move(token));
    PlatformResponse response;
    try {
        response = co_await answering;
    } catch (const Engine::TaskCancelled&) {
        co_return Fail(ChatErrorType::OperationCancelled, "Register was cancelled", {}, {{"operation", operation}});
    }
    // Shared by both failures below. The password is left out, since these facts travel with the
    // exception.
    ChatException::Facts facts{
        {"operation", operation}, {"playerId", player}, {"statusCode", response.StatusCode}, {"url", url}};
    // Status 0 means that no HTTP answer arrived. The error text may be missing or empty then, so
    // the log, the facts and the message each have their own replacement for it.
    if (response.StatusCode == 0) {
        const std::string why = response.Error.value_or("");
        logger.LogError("Network error during registration. URL: " + url +
                        ", Error: " + (why.empty() ? "Unknown" : why));
        facts["error"] = why.empty() ? "null" : why;
        co_return Fail(ChatErrorType::NetworkError,
                       "Network error during registration: " + (why.empty() ? "Server not responding" : why), {},
                       std::move(facts));
    }
    // Must come before the check of response.Error, or a 409 that also carries an error text would
    // make Connect fail for players who are already registered.
    if (response.StatusCode == 409) {
        logger.LogInfo("Player " + player + " already registered");
    } else if (response.Error) {
        logger.LogError("Registration failed with status " + std::to_string(response.StatusCode) + ": " +
                        *response.Error);
        co_return Fail(ChatErrorType::NetworkError, "Register failed: " + *response.Error, {}, std::move(facts));
    } else {
        logger.LogInfo("Player " + player + " successfully registered");
    }
    co_return Result<>::Success();
}

// Repeats ConnectInternal after any failure, whatever its cause. With 3 attempts and an interval
// of 500, it pauses after the first and the second, adds 2 to reconnectionAttempts and then gives
// up. The final error holds only the number of attempts; the causes are in the log.
Task<Result<>> ChatClient::ConnectWithRetry(std::string username, std::string password, Token token) {
    const auto [enabled, most, interval] = options.Retry.Connection;
    const std::string account = playerId;
    for (int attempt = 1; attempt <= most; ++attempt) {
        logger.LogInfo("Connection attempt " + std::to_string(attempt) + "/" + std::to_string(most));
        const Result<> connected = co_await ConnectInternal(username, password, token);
        if (connected.IsSuccessful()) co_return connected;
        // No pause and no count after the last attempt, because no other follows.
        if (attempt == most) break;
        reconnectionAttempts->Add(1);
        logger.LogWarning("Retrying in " + std::to_string(interval) + "ms...");
        co_await Engine::DelayScaled(Engine::TimeSpan::FromMilliseconds(interval), token);
        if (playerId != account) throw Engine::TaskCancelled();  // another player connects
    }
    const std::string problem = "Failed to connect after " + std::to_string(most) + " attempts";
    logger.LogError(problem);
    co_return Fail(ChatErrorType::NetworkError, problem, {}, {{"operation", "Connect"}, {"attempts", most}});
}

Task<Result<>> ChatClient::ConnectInternal(std::string username, std::string password, Token token) {
    if (connection && connection->IsConnected()) co_return Result<>::Success();  // another call has connected meanwhile
    std::exception_ptr failure;
    // Until the new connection exists, this is the old one or null. If an exception comes before
    // that, the cleanup at the end still recognises the connection as its own.
    const Engine::MqttConnection* mine = connection.get();
    const std::string account = playerId;
    // Thrown outside the try block on purpose: the code after the catch uses members, which no
    // longer exist once a handler has destroyed the client.
    if (!UpdateConnectionStatus(ChatConnectionStatus::Connecting)) throw Engine::TaskCancelled();
    try {
        const std::string host = Address(&CustomServer::Host, networking.Hosts().ChatBrokerHost);
        // Without a custom server, the port and the CA file are the defaults of CustomServer.
        const CustomServer server = options.CustomServer.value_or(CustomServer());
        const Engine::MqttLogin login{.host = Engine::HostOfUrl(ChatRequests::EnsureHttps(host)),
                                      .port = server.Port,
                                      .clientId = username,
                                      .userName = gameId + ":" + username,
                                      .password = password,
                                      .caFile = server.CaFile};
        // Replacing the connection may cost the client its rooms at the broker. The count lets a
        // Subscribe that is waiting at this moment notice it.
        ++roomsForgotten;
        connection = std::make_unique<Engine::MqttConnection>(
            login,
            [this](const std::string& topic, const std::string& payload) { HandleIncomingMessage(topic, payload); });
        mine = connection.get();
        const Engine::MqttConnectResult answer = co_await UnlessCancelled(connection->Connected(), token);
        // This lands in the catch below and becomes a failed result. The cleanup is skipped
        // because playerId differs, so the new player's connection and status stay untouched.
        if (playerId != account) throw Engine::TaskCancelled();  // another player has replaced this connection
        if (answer != Engine::MqttConnectResult::Success) {
            const std::string code(Engine::EnumName(answer));
            logger.LogError("Connection failed with result code: " + code);
            UpdateConnectionStatus(ChatConnectionStatus::Disconnected);
            co_return Fail(ChatErrorType::NetworkError, "MQTT connection failed: " + code, {},
                           {{"operation", "Connect"}, {"resultCode", code}});
        }
        logger.LogInfo("Successfully connected");
        // Set before the event, because a handler may call Disconnect at once, which computes the
        // duration from it.
        connectedSince = Engine::World::Current().Time().RealSinceStart();
        // The login did succeed, so the result is a success, but without the client there are no
        // rooms to rejoin.
        if (!UpdateConnectionStatus(ChatConnectionStatus::Connected)) co_return Result<>::Success();
        co_await JoinRoomsAgain();
        co_return Result<>::Success();
    } catch (...) {
        // A token cancelled during the wait for the broker arrives here too, and is returned as an
        // Unknown failure instead of being thrown.
        failure = std::current_exception();
    }
    logger.LogError("Connection error - " + MessageOf(failure));
    // Otherwise another call is already connecting. For another player, its connection may have the same address.
    if (connection.get() == mine && playerId == account) {
        connection.reset();
        UpdateConnectionStatus(ChatConnectionStatus::Disconnected);
    }
    co_return Fail(ChatErrorType::Unknown, "An unexpected error occurred during connection", failure,
                   {{"operation", "Connect"}});
}

/// The broker removes a client from its rooms when the connection is lost.
Task<> ChatClient::JoinRoomsAgain() {
    // A copy, because the loop erases rooms, and subscriptions may change the set during each
    // wait.
    const std::set<std::string> rooms = subscribedRooms;
    const Engine::MqttConnection* mine = connection.get();
    for (const std::string& room : rooms) {
        // The empty token means that cancelling Connect doesn't stop the rejoining halfway.
        const Result<> joined = co_await JoinChatRoom(room, {});
        // The connection was lost again; the next Connect rejoins the rooms.
        if (!connection || connection.get() != mine || !connection->IsConnected()) co_return;
        // If rooms a, b and c are rejoined and b is refused, a and c stay, while b is erased and
        // its observers are told. If b was already removed during the wait, erase returns 0 and
        // nobody is told here.
        if (joined.IsSuccessful() || !subscribedRooms.erase(room)) continue;
        TellObservers(room, "OnRoomLeft", [&](IChatRoomObserver& observer) { observer.OnRoomLeft(room); });
    }
}

Task<Result<>> ChatClient::Disconnect() {
    if (!connection || !connection->IsConnected()) {
        logger.LogInfo("Already disconnected");
        co_return Result<>::Success();
    }
    // Dropped before the status event, so that a handler that calls Connect starts a new
    // connection instead of finding this one. subscribedRooms stays filled for that next Connect.
    connection.reset();
    logger.LogInfo("Successfully disconnected");
    // Connected at second 120 and disconnected at 300 gives 180. Recorded before the status
    // changes, because a handler may destroy the client.
    connectionDuration->Observe(Engine::World::Current().Time().RealSinceStart() - connectedSince);
    UpdateConnectionStatus(ChatConnectionStatus::Disconnected);
    co_return Result<>::Success();
}

}  // namespace Harrowen::Platform
