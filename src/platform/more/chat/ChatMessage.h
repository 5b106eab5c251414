#pragma once

#include "engine/base/Json.h"

namespace Harrowen::Platform {

using ChatMetadata = Engine::OrderedMap<std::string, Engine::Json>;

/// A message that the game wants to send.
struct OutgoingChatMessage {
    std::string RoomId;
    std::string Message;
    std::string Type = "text";
    /// True if the service should check whether the message breaks its rules.
    bool ShouldModerate = true;
    /// Additional data for the game's own use.
    ChatMetadata Metadata;
};

/// A message in the format of the broker and the history.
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
    /// Creates an outgoing message with a new id and the current time.
    ChatMessage(const OutgoingChatMessage& message, const std::string& playerId);
    explicit ChatMessage(const MessageV2Response& response);

    /// Returns the JSON text that is sent to the broker.
    std::string Document() const;

    std::string Id, Type;
    /// Unix time in seconds if this client sent the message; otherwise the service's timestamp.
    int64_t SentAt = 0;
    std::string RoomId, PlayerId, Message;
    bool IsBlocked = false;
    ChatMetadata Metadata;
    bool ShouldModerate = false;
};

namespace ChatUtils {
std::string GetTopicFromRoomId(const std::string& gameId, const std::string& roomId);
/// Returns the whole topic if it doesn't belong to a room.
std::string GetRoomIdFromTopic(const std::string& topic);
}  // namespace ChatUtils

}  // namespace Harrowen::Platform
