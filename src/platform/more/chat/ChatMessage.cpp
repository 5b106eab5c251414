/*
 * Converts messages between the formats of the game, the client and the broker, and maps room ids
 * to topics and back. An outgoing message becomes a ChatMessage and then JSON text, while a
 * received record becomes a ChatMessage whose room is derived from its topic. The JSON text
 * therefore doesn't name the room.
 */
#include "platform/more/chat/ChatMessage.h"

#include "engine/base/Text.h"
#include "engine/base/Uuid.h"

namespace Harrowen::Platform {

ChatMessage::ChatMessage(const OutgoingChatMessage& message, const std::string& playerId)
    : Id(Engine::NewUuid()),
      Type(message.Type),
      SentAt(Engine::DateTime::SystemNow().ToUnixSeconds()),
      RoomId(message.RoomId),
      PlayerId(playerId),
      Message(message.Message),
      Metadata(message.Metadata),
      ShouldModerate(message.ShouldModerate) {}

// The type is fixed because the received record has no field for it.
ChatMessage::ChatMessage(const MessageV2Response& response)
    : Id(response.id),
      Type("text"),
      SentAt(response.timestamp),
      RoomId(ChatUtils::GetRoomIdFromTopic(response.topic)),
      PlayerId(response.player_id),
      Message(response.message),
      IsBlocked(response.blocked),
      Metadata(response.metadata),
      ShouldModerate(response.should_moderate) {}

std::string ChatMessage::Document() const {
    return Engine::JsonText({{"id", Id},
                             {"type", Type},
                             {"timestamp", SentAt},
                             {"player_id", PlayerId},
                             {"message", Message},
                             {"should_moderate", ShouldModerate},
                             {"metadata", Engine::ToJson(Metadata)}});
}

std::string ChatUtils::GetTopicFromRoomId(const std::string& gameId, const std::string& roomId) {
    return "chat/" + gameId + "/room/" + roomId;
}

std::string ChatUtils::GetRoomIdFromTopic(const std::string& topic) {
    const std::vector<std::string> parts = Engine::Split(topic, "/");
    if (parts.size() <= 3 || parts[0] != "chat" || parts[2] != "room") return topic;
    // For "chat/g1/room/a/b", 4 + 2 + 4 characters and 3 slashes make 13, which leaves "a/b".
    // Cutting by length keeps slashes inside the room id, while parts[3] alone would give just
    // "a".
    return topic.substr(parts[0].size() + parts[1].size() + parts[2].size() + 3);
}

}  // namespace Harrowen::Platform
