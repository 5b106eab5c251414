/*
 * Logs in to an MQTT broker, joins the player's rooms and collects their messages by topic. When
 * the server confirms a subscription, the room's history is fetched over HTTP and goes through the
 * same AddMessage as live messages, which drops duplicates. `accepted` is true between a
 * successful login and the loss of the connection; outside that time SetRooms only stores names
 * and PublishMessage refuses. Most news reaches the listeners through Announce, with a delay.
 */
#include "metagame/chat/ChatManager.h"

#include <algorithm>

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/base/Crypto.h"
#include "engine/base/Json.h"
#include "engine/net/WebRequest.h"
#include "libs/clock/AppDateTime.h"
#include "libs/logging/Logger.h"
#include "metagame/player/MetagamePlayerCache.h"

namespace Stratolance {
namespace {

constexpr int MaxRetryAttempts = 3;
// Applies to each room, with history and live messages counted together. The oldest go first.
constexpr size_t MessageMaxStorageCount = 100;
/// Maximum size in bytes. Texts that players can write are far shorter.
constexpr size_t LongestMessage = 16 * 1024;

struct ChatHistoryMessage {
    /// The chat message as JSON.
    std::string payload;
    // The time here replaces the one inside the payload when the history is loaded.
    std::string topic, timestamp;
    void Describe(Engine::Fields& fields) { fields("payload", payload)("topic", topic)("timestamp", timestamp); }
};

// Returns nothing both for text that is too long and for text that isn't valid JSON, so callers
// just skip the message. The size is checked first to avoid parsing huge input.
std::optional<ChatMessage> ParseChatMessage(const std::string& json) {
    if (json.size() > LongestMessage) return std::nullopt;
    try {
        return Engine::FromJson<ChatMessage>(json);
    } catch (const Engine::JsonError&) {
        return std::nullopt;
    }
}

}  // namespace

// The client has to be set up from `configuration`, since `chosen` has been moved from by then.
// This works because `configuration` is declared before `client`.
ChatManager::ChatManager(ChatConfiguration chosen, ChatEvents& events, const MetagamePlayerCache& player)
    : configuration(std::move(chosen)),
      events(events),
      player(player),
      client({.clientId = configuration.playerId, .username = configuration.chatId, .password = configuration.password},
             configuration.tls) {
    subscriptions += client.Connected.Subscribe([this] { OnClientConnected(); });
    subscriptions +=
        client.ConnectionLost.Subscribe([this](const MqttLib::MqttConnectionResponse*) { OnClientConnectionLost(); });
    subscriptions +=
        client.PublishArrived.Subscribe([this](MqttLib::PublishArrivedArgs& arrived) { OnMessageReceived(arrived); });
    subscriptions += client.Subscribed.Subscribe([this](int id) {
        // Taking the entry out means that a confirmation is handled once, and unknown ids are
        // ignored. Waiting for it before loading the history leaves no gap: messages sent
        // meanwhile arrive live. If the player has left the room since, no name matches and
        // nothing is loaded. Players banned from the chat stay subscribed but get no history.
        const auto confirmed = pendingSubscriptions.extract(id);
        if (!confirmed || this->player.IsPlayerBannedFromChat()) return;
        for (auto& [topic, name] : rooms) {
            if (name == confirmed.mapped()) GetChatHistory(topic, name);
        }
    });
}

ChatManager::~ChatManager() {
    client.Disconnect();
}

// The connection

void ChatManager::ConnectToEmqServer() {
    client.InitClient(configuration.serverHost, configuration.serverPort, configuration.useSsl,
                      [this](MqttLib::NetWorkState state) {
                          // Success is reported by the client's Connected event.
                          if (state != MqttLib::NetWorkState::CONNECTING) TryAgain();
                      });
}

Engine::Task<> ChatManager::TryAgain() {
    constexpr double InitialTimeout = 1;  // seconds
    // The wait doubles with each failure: 1, 2, then 4 seconds. The third failure still waits its
    // 4 seconds before giving up. The limit of 5 doublings would matter only with a higher
    // MaxRetryAttempts.
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(InitialTimeout * (1 << std::min(failedAttempts, 5))));
    if (++failedAttempts < MaxRetryAttempts) {
        ConnectToEmqServer();
    } else {
        Logger::LogError("Exceeded max amount of retries ({0}) to connect to EMQ broker. Could not connect",
                         MaxRetryAttempts);
    }
}

// Also runs after a reconnection. Subscribing again then reloads the histories, as the messages
// were dropped when the connection was lost.
void ChatManager::OnClientConnected() {
    accepted = true;
    failedAttempts = 0;
    for (auto& [topic, name] : rooms) Subscribe(name);
    events.ChatConnected();
}

void ChatManager::OnClientConnectionLost() {
    client.Disconnect();
    // These packet ids belong to the lost connection and must not be matched with confirmations on
    // the next one.
    pendingSubscriptions.clear();
    contents = {};
    // Listeners hear of a loss only if they were told of a connection before. The flag is cleared
    // first, so IsConnected is already false for them.
    if (std::exchange(accepted, false)) events.ChatDisconnected();
    TryAgain();
}

// Rooms

void ChatManager::Subscribe(const std::string& name) {
    pendingSubscriptions[client.Subscribe(name, MqttLib::QoS::BestEfforts)] = name;
}

void ChatManager::SetRooms(Rooms newRooms) {
    const Rooms before = std::exchange(rooms, std::move(newRooms));
    // Without a connection, storing the list is enough, because OnClientConnected subscribes to
    // everything in it.
    if (!accepted) return;
    for (ChatTopic topic : ChatTopics) {
        const auto nameIn = [topic](const Rooms& all) {
            const auto room = all.find(topic);
            return room == all.end() ? std::string() : room->second;
        };
        // An empty name stands for a topic without a room. Going from "a" to "b" leaves "a",
        // clears the messages and joins "b"; from "a" to nothing only leaves and clears; from
        // nothing to "b" only joins.
        const std::string old = nameIn(before), now = nameIn(rooms);
        if (old == now) continue;
        if (!old.empty()) {
            client.Unsubscribe({old});
            ClearMessages(topic);
        }
        if (!now.empty()) Subscribe(now);
    }
}

// Takes the name by value, because SetRooms may replace the string in `rooms` while the request is
// under way.
Engine::Task<> ChatManager::GetChatHistory(ChatTopic topic, std::string name) {
    constexpr size_t LongestHistory = 4 << 20;
    const Engine::WebRequest request{
        .url = configuration.historyServerHost + "/history/" + name + "?userid=" + configuration.chatId + "&limit=40",
        .headers = {{"Authorization", "Basic " + Engine::Base64(configuration.chatId + ":" + configuration.password)}},
        .timeout = Engine::TimeSpan::FromSeconds(20),
        .tls = configuration.tls};
    const Engine::WebResponse reply = co_await request.Send();
    // The player may have left the room meanwhile.
    const auto room = rooms.find(topic);
    // Compares the name too, not just the topic. Otherwise the history of a former clan could end
    // up in the new clan's room.
    if (room == rooms.end() || room->second != name) co_return;
    if (!reply.Ok()) {
        Logger::LogError("Failed to get chat history. Code: {0} url: {1}", reply.status, request.url);
        co_return;
    }
    std::vector<ChatHistoryMessage> history;
    try {
        // Uses the same path as broken JSON: the error is logged and the room keeps the messages
        // it has. The limit is 4 MiB.
        if (reply.body.size() > LongestHistory) throw Engine::JsonError("too long");
        Engine::ReadJson(reply.body, history);
    } catch (const Engine::JsonError& error) {
        Logger::LogError(error, "The chat's history can't be read");
        co_return;
    }
    for (const ChatHistoryMessage& entry : history) {
        auto message = ParseChatMessage(entry.payload);
        const auto time = Engine::DateTime::Parse(entry.timestamp);
        // One bad entry is skipped without losing the rest.
        if (!message || !time) continue;
        message->timestamp = time->ToUnixSeconds();
        if (message->IsReadable()) AddMessage(topic, std::move(*message), false);
    }
    Announce(topic);
    events.UpdatedChatMessageList(topic);
}

// Messages

void ChatManager::OnMessageReceived(MqttLib::PublishArrivedArgs& arrived) {
    const auto room = std::ranges::find(rooms, arrived.topic, [](auto& one) { return one.second; });
    auto message = ParseChatMessage(arrived.payload);
    if (room == rooms.end() || !message) return;
    // Has to come before IsReadable, which rejects blocked messages. Authors thus see their own
    // blocked message as redacted, while for other players it is dropped.
    if (message->IsAuthorAndIsBlocked(configuration.playerId)) {
        message->type = ChatMessageType::Redacted;
    } else if (!message->IsReadable()) {
        return;
    }
    arrived.accepted = true;
    // A wrong clock of the sender must not keep their message at the end of the room.
    message->timestamp = std::clamp<int64_t>(message->timestamp, 0, AppDateTime::UtcNow().ToUnixSeconds());
    AddMessage(room->first, std::move(*message), true);
}

void ChatManager::AddMessage(ChatTopic topic, ChatMessage message, bool isLive) {
    Room& room = RoomOf(topic);
    // A message that is already in the room, for example both live and in the history, is neither
    // counted nor announced again.
    if (!room.messages.Add(message)) return;
    room.messages.Trim(MessageMaxStorageCount);
    // Muted players' messages are stored, so that they can reappear later, but they don't raise
    // the unread count.
    if (message.IsFromMutedPlayer()) return;
    const int64_t seen = EnvPlayerPrefs::LastSeenChatMessageTimestamp;
    // The later of the two times decides. With 100 stored in the preferences and `readAt` at 120,
    // a message from 120 counts as read and one from 121 as unread.
    if (std::max(seen, room.readAt) < message.timestamp) ++room.unread;
    if (isLive) Announce(topic, std::move(message));
}

void ChatManager::ClearMessages(ChatTopic topic) {
    // Resets the messages and the unread count, but carries over the time of the last reading, so
    // that reloaded old messages don't count as unread again.
    RoomOf(topic) = {.readAt = RoomOf(topic).readAt};
    Announce(topic);
    events.UpdatedChatMessageList(topic);
}

void ChatManager::MarkAllAsRead(ChatTopic topic) {
    RoomOf(topic).unread = 0;
    RoomOf(topic).readAt = AppDateTime::UtcNow().ToUnixSeconds();
    Announce(topic);
}

void ChatManager::Announce(ChatTopic topic, std::optional<ChatMessage> message) {
    AnnounceLater(topic, std::move(message));
}
Engine::Task<> ChatManager::AnnounceLater(ChatTopic topic, std::optional<ChatMessage> message) {
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(0.5));
    if (message) events.AddMessage(topic, *message);  // first, because listeners mark the message as read at once
    // Read after the wait, so changes made during the half second are included. Three quick
    // messages still raise three events, but with the count current at that time.
    events.UnreadCountChanged(topic, RoomOf(topic).unread);
}

bool ChatManager::PublishMessage(ChatTopic topic, const ChatMessage& message) {
    const auto room = rooms.find(topic);
    if (!accepted || room == rooms.end()) {
        Logger::LogError(accepted ? "topic can't be null" : "Client is null or not connected");
        return false;
    }
    // The message isn't added to the room here; the list grows only through OnMessageReceived and
    // the history.
    client.Publish(room->second, Engine::ToJsonText(message), MqttLib::QoS::BestEfforts, false);
    return true;
}

}  // namespace Stratolance
