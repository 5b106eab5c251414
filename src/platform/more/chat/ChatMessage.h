#pragma once

#include "engine/base/Json.h"

namespace Harrowen::Platform {

using ChatMetadata = Engine::OrderedMap<std::string, Engine::Json>;

/// What a game sends.
struct OutgoingChatMessage {
    std::string RoomId;
    std::string Message;
    std::string Type = "text";
    /// Whether the service is to look for what breaks the rules.
    bool ShouldModerate = true;
    /// For the game itself.
    ChatMetadata Metadata;
};

/// A message as the broker and the history have it.
struct MessageV2Response {
    std::string id;
    int64_t timestamp = 0;
    std::string topic, player_id, message;
    bool blocked = false, should_moderate = false;
    ChatMetadata metadata;

    void Describe(Engine::Fields& fields) {
        fields("id", id)("timestamp", timestamp)("topic", topic)("player_id", player_id)("message", message);
        fields("blocked", blocked)("should_moderate", should_moderate)("metadata", metadata);
    }
};

struct ChatMessage {
    /// On its way out, with an id of its own and the time of now.
    ChatMessage(const OutgoingChatMessage& message, const std::string& playerId);
    explicit ChatMessage(const MessageV2Response& response);

    /// What the broker gets.
    std::string Document() const;

    std::string Id, Type;
    /// In seconds when this client sent it; else as the service says.
    int64_t SentAt = 0;
    std::string RoomId, PlayerId, Message;
    bool IsBlocked = false;
    ChatMetadata Metadata;
    bool ShouldModerate = false;
};

namespace ChatUtils {
std::string GetTopicFromRoomId(const std::string& gameId, const std::string& roomId);
/// The whole topic when it is no room's.
std::string GetRoomIdFromTopic(const std::string& topic);
}  // namespace ChatUtils

}  // namespace Harrowen::Platform
