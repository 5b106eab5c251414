#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/social/ChatMessageType.h"
#include "engine/base/Describe.h"

namespace Stratolance {

/// The rooms of the chat.
enum class ChatTopic { Global = 0, Regional = 1, Clan = 2, Party = 3 };
inline constexpr ChatTopic ChatTopics[] = {ChatTopic::Global, ChatTopic::Regional, ChatTopic::Clan, ChatTopic::Party};

/// As it travels, as JSON.
struct ChatMessage {
    struct UserInfo {
        std::string publicID, clanId, clanTag, name, countryCode;
        /// The localization key of his role in the clan.
        std::optional<std::string> roleKey;
        int64_t xp = 0;
        std::string partyID;
        bool hasDivAduzPass = false;

        void Describe(Engine::Fields& fields);
    };

    /// By the moderators.
    bool blocked = false;
    std::string id;
    int64_t timestamp = 0;  // Unix seconds
    ChatMessageType type = ChatMessageType::User;
    /// Who wrote it; for events who did it, and to whom.
    std::optional<UserInfo> player, actor, target;
    std::optional<std::string> message;
    std::string gameID;
    std::optional<std::string> blockedReason;

    void Describe(Engine::Fields& fields);

    /// Whether it has what its type needs.
    bool IsTypeValid() const;
    /// Whether there is something to read that no moderator has blocked.
    bool IsReadable() const;
    bool IsFromMutedPlayer() const;
    /// Whether the player sees it.
    bool IsValid() const { return IsReadable() && !IsFromMutedPlayer(); }
    bool IsAuthorAndIsBlocked(const std::string& ownerId) const;
    /// What its author reads in place of a blocked message, with markup.
    std::string GetRedactedMessageWithSuffix() const;
};

/// The messages of one room, the oldest first.
class ChatMessageList {
public:
    /// False when it is there already.
    bool Add(ChatMessage message);
    /// Forgets the oldest until there are at most so many.
    void Trim(size_t most);
    const std::vector<ChatMessage>& Messages() const { return messages; }

private:
    std::vector<ChatMessage> messages;
};

/// Whose messages the player doesn't want to see. Kept between runs.
namespace ChatUtils {
void MutePlayer(const std::string& playerId, const std::string& playerName);
void UnmutePlayer(const std::string& playerId);
void UnmuteAll();
bool IsMuted(const std::string& playerId);
}  // namespace ChatUtils

}  // namespace Stratolance
