/*
 * Publishes chat messages to the broker, handles those that arrive and fetches older ones from the
 * history service. Sending ends in SendMessageInternal, which runs once or repeatedly depending on
 * the retry option. Arriving and historical messages both go through ProcessThroughMiddlewares,
 * which decides whether they are delivered. Middlewares, event handlers and observers are foreign
 * code that runs in the middle of these methods, so exceptions are caught around them and the
 * client's existence is checked again after events.
 */
#include "engine/base/Text.h"
#include "engine/mqtt/MqttConnection.h"
#include "platform/more/chat/ChatClient.h"

/// The part of ChatClient that sends, receives and fetches messages.
namespace Harrowen::Platform {

using ChatRequests::Fail;
using Engine::Task;

Task<Result<>> ChatClient::SendMessage(OutgoingChatMessage message, Token token) {
    if (options.Retry.Message.Enabled) return SendMessageWithRetry(std::move(message), std::move(token));
    // Without retries, the single attempt runs before this method returns, so the task is already
    // complete.
    const Engine::TaskSource<Result<>> sent;
    sent.Complete(SendMessageInternal(message, token));
    return sent.GetTask();
}

Task<Result<>> ChatClient::SendMessageWithRetry(OutgoingChatMessage message, Token token) {
    // The second value counts all attempts, including the first. With 3 attempts and an interval
    // of 500, the method tries, waits 500 ms, tries, waits 500 ms, tries and gives up. With 0 it
    // sends nothing and returns the failure below.
    const auto [enabled, most, interval] = options.Retry.Message;
    const std::string sender = playerId;
    for (int attempt = 1; attempt <= most; ++attempt) {
        // Any failed result leads to another attempt, even a missing connection, which may be back
        // after the delay. Each attempt that gets as far as publishing builds a new ChatMessage,
        // with its own id and time.
        const Result<> sent = SendMessageInternal(message, token);
        if (sent.IsSuccessful()) co_return sent;
        if (attempt == most) break;
        logger.LogWarning("Message send failed (attempt " + std::to_string(attempt) + "/" + std::to_string(most) +
                          "), retrying in " + std::to_string(interval) + "ms...");
        co_await Engine::DelayScaled(Engine::TimeSpan::FromMilliseconds(interval), token);
        if (playerId != sender) throw Engine::TaskCancelled();  // would be sent in the name of the next player
    }
    const std::string problem = "Failed to send message after " + std::to_string(most) + " attempts";
    logger.LogError(problem);
    co_return Fail(ChatErrorType::NetworkError, problem, {},
                   {{"operation", "SendMessage"}, {"attempts", most}, {"roomId", message.RoomId}});
}

// Reports problems as a failed Result, so that the retry loop can simply try again. Success means
// that Publish returned without an exception; no answer from the service is awaited here.
Result<> ChatClient::SendMessageInternal(const OutgoingChatMessage& message, const Token& token) {
    const ChatException::Facts facts{{"operation", "SendMessage"}, {"roomId", message.RoomId}};
    // An attempt without a connection is not counted in messagesFailed, unlike a cancelled one or
    // an error while publishing.
    if (!IsConnected() || !connection) return Fail(ChatErrorType::NotConnected, "Not connected", {}, facts);
    if (token.Cancelled()) {
        messagesFailed->Add(1);
        return Fail(ChatErrorType::OperationCancelled, "Send message was cancelled", {}, facts);
    }
    const std::string topic = TopicOf(message.RoomId);
    logger.LogDebug("Sending message to topic: " + topic);
    try {
        connection->Publish(topic, ChatMessage(message, playerId).Document());
    } catch (const std::exception& error) {
        messagesFailed->Add(1);
        logger.LogError(std::string("Failed to send message - ") + error.what());
        return Fail(ChatErrorType::NetworkError, "Failed to send message", std::current_exception(), facts);
    }
    messagesSent->Add(1);
    return Result<>::Success();
}

// Returns the reason for withholding the message, or nullopt if it may be delivered. The order of
// the checks decides the reason: a message that is both empty and blocked by the service yields
// CustomFilter. Middlewares get a mutable reference, so changes by one are seen by the next and by
// the receivers, and the first that returns false ends the chain.
std::optional<BlockReason> ChatClient::ProcessThroughMiddlewares(ChatMessage& message) const {
    if (message.Message.empty()) return BlockReason::CustomFilter;
    if (message.IsBlocked) {
        logger.LogDebug("Message " + message.Id + " was blocked by backend moderation");
        return BlockReason::Moderation;
    }
    for (const auto& middleware : middlewares) {
        if (middleware->Process(message)) continue;
        logger.LogDebug("Message " + message.Id + " from player " + message.PlayerId +
                        " was filtered out by middleware");
        return BlockReason::CustomFilter;
    }
    return std::nullopt;
}

void ChatClient::HandleIncomingMessage(const std::string& topic, const std::string& payload) {
    // Handlers called below may destroy this client. The reference then tests as false, and the
    // method must return without touching another member.
    const Engine::Ref<ChatClient> self = this;
    try {
        // An empty payload is treated like a JSON null, so both end in the log message below and
        // not in a parse error.
        const Engine::Json document = payload.empty() ? Engine::Json() : Engine::ParseJson(Engine::ValidUtf8(payload));
        if (document.is_null()) {
            logger.LogError("Failed to deserialize message from topic: " + topic);
            return;
        }
        auto response = Engine::FromJson<MessageV2Response>(document);
        // Must happen before the ChatMessage is built, because its constructor derives the room id
        // from this topic.
        response.topic = topic;  // ignores the topic that the sender wrote into the message
        ChatMessage message(response);
        const std::optional<BlockReason> blocked = ProcessThroughMiddlewares(message);
        if (!blocked) {
            messagesReceived->Add(1);
            OnNewMessage.Raise(message);
            if (!self) return;
            TellObservers(message.RoomId, "OnMessageReceived",
                          [&](IChatRoomObserver& observer) { observer.OnMessageReceived(message); });
        } else if (message.PlayerId == playerId) {
            // Only the sender learns that a message was blocked. Blocked messages of other players
            // are dropped without raising an event.
            OnMessageBlocked.Raise(message, *blocked);
            if (!self) return;
            TellObservers(message.RoomId, "OnMessageBlocked",
                          [&](IChatRoomObserver& observer) { observer.OnMessageBlocked(message, *blocked); });
        }
    } catch (const std::exception& error) {
        logger.LogError(std::string("Error handling incoming message - ") + error.what());
    }
}

namespace {

/// Room ids may contain slashes, which must not be escaped. So each part is escaped separately.
std::string HistoryUrl(const std::string& base, const std::string& topic) {
    std::string url = ServiceUrl(ChatRequests::EnsureHttps(base), {"v2", "history"});
    for (const std::string& part : Engine::Split(topic, "/")) {
        // Each part is escaped with "host" as a base, which is cut off again at the first slash.
        // For the topic "chat/g1/room/a/b" the loop appends "/chat", "/g1", "/room", "/a" and
        // "/b".
        const std::string escaped = ServiceUrl("host", {part});
        // One part without a valid result empties the whole URL. Skipping the part would address a
        // different topic.
        if (escaped.empty()) return {};
        url += escaped.substr(escaped.find('/'));
    }
    return url;
}

}  // namespace

Task<Result<std::vector<ChatMessage>>> ChatClient::GetMessageHistory(std::string roomId, std::string username,
                                                                     int limit, std::optional<int64_t> from,
                                                                     Token token) {
    using Messages = std::vector<ChatMessage>;
    const std::string base = Address(&CustomServer::HistoryBaseUrl, networking.Hosts().ChatHistoryHost);
    if (base.empty()) {
        co_return Fail<Messages>(ChatErrorType::InvalidConfiguration, "HistoryBaseUrl is not configured", {},
                                 {{"operation", "GetMessageHistory"}});
    }
    PlatformRequest request;
    request.Url = HistoryUrl(base, TopicOf(roomId));
    request.QueryParameters = {{"limit", std::to_string(limit)}, {"userid", username}};
    if (from) request.QueryParameters.emplace_back("from", std::to_string(*from));
    ChatException::Facts facts{{"roomId", roomId}};
    PlatformNetworkResponse<std::vector<MessageV2Response>> response;
    try {
        response = co_await ChatRequests::UnlessCancelled(
            networking.SendRequest<std::vector<MessageV2Response>>(request), std::move(token));
    } catch (const Engine::TaskCancelled&) {
        co_return Fail<Messages>(ChatErrorType::OperationCancelled, "History request was cancelled", {}, facts);
    }
    if (response.Error) {
        logger.LogError("Failed to retrieve message history: " + *response.Error +
                        " | StatusCode: " + std::to_string(response.StatusCode) + " | Items: " +
                        std::to_string(response.Data ? response.Data->size() : 0) + " | URL: " + request.Url);
        facts["statusCode"] = response.StatusCode;
        facts["url"] = request.Url;
        co_return Fail<Messages>(ChatErrorType::NetworkError, "Failed to retrieve message history: " + *response.Error,
                                 {}, facts);
    }
    // Raw data without parsed data means that the answer couldn't be read. If both are missing,
    // this check is passed and the exception below reports the empty answer.
    if (!response.Data && !response.RawData.empty()) {
        logger.LogError("Failed to deserialize history response: " + response.DeserializationError);
        co_return Fail<Messages>(ChatErrorType::SerializationFailed, "Failed to deserialize message history response",
                                 std::make_exception_ptr(std::runtime_error(response.DeserializationError)), facts);
    }
    try {
        Messages messages;
        // Thrown so that the handler at the end turns it into a failed Result of type Unknown.
        if (!response.Data) throw std::runtime_error("The answer is empty");
        for (const MessageV2Response& record : *response.Data) {
            ChatMessage message(record);
            // Filtering happens after the fetch, so the caller may get fewer messages than the
            // service returned: of 50 records with 3 filtered out, 47 remain.
            if (!ProcessThroughMiddlewares(message)) {
                messages.push_back(std::move(message));
            } else {
                logger.LogDebug("Historical message from '" + message.PlayerId + "' was filtered out");
            }
        }
        co_return Result<Messages>::Success(std::move(messages));
    } catch (const std::exception& error) {  // the game's middlewares may throw
        logger.LogError(std::string("Unexpected error processing message history - ") + error.what());
        co_return Fail<Messages>(
            ChatErrorType::Unknown, "An unexpected error occurred while processing message history",
            std::current_exception(), {{"operation", "GetMessageHistory.Callback"}, {"roomId", roomId}});
    }
}

}  // namespace Harrowen::Platform
