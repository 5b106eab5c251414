#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/social/ChatMessageType.h"
#include "engine/base/Describe.h"

namespace Stratolance {

/// Rooms of the chat.
enum class ChatTopic { Global = 0, Regional = 1, Clan = 2, Party = 3 };
inline constexpr ChatTopic ChatTopics[] = {ChatTopic::Global, ChatTopic::Regional, ChatTopic::Clan, ChatTopic::Party};

/// A chat message as it is sent and received, in JSON.
struct ChatMessage {
    struct UserInfo {
        std::string publicID, clanId;
        /// Includes the brackets.
        std::string clanTag;
        std::string name, countryCode;
        /// Localization key of the player's role in their clan.
        std::optional<std::string> roleKey;
        int64_t xp = 0;
        std::string partyID;
        bool hasDivAduzPass = false;

        void Describe(Engine::Fields& fields);
    };

    /// True if a moderator has blocked the message.
    bool blocked = false;
    std::string id;
    int64_t timestamp = 0;  // Unix seconds
    ChatMessageType type = ChatMessageType::User;
    /// Author of the message. For events, such as a kicked clan member, `actor` did it and `target` is the player it
    /// was done to.
    std::optional<UserInfo> player, actor, target;
    std::optional<std::string> message;
    std::string gameID;
    std::optional<std::string> blockedReason;

    void Describe(Engine::Fields& fields);

    /// Returns whether the message has the fields that its type requires.
    bool IsTypeValid() const;
    /// Returns whether the message is complete and not blocked.
    bool IsReadable() const;
    bool IsFromMutedPlayer() const;
    /// Returns whether to show the message to the player.
    bool IsValid() const { return IsReadable() && !IsFromMutedPlayer(); }
    /// Returns whether this player wrote the message and a moderator has blocked it and given a reason.
    bool IsAuthorAndIsBlocked(const std::string& ownerId) const;
    /// Returns the text that the author sees in place of their blocked message, with markup.
    std::string GetRedactedMessageWithSuffix() const;
};

/// Messages of one room, oldest first.
class ChatMessageList {
public:
    /// Inserts the message by its time. Returns false if it is already in the list.
    bool Add(ChatMessage message);
    /// Deletes the oldest messages until at most this many are left.
    void Trim(size_t most);
    const std::vector<ChatMessage>& Messages() const { return messages; }

private:
    std::vector<ChatMessage> messages;
};

/// Players whose messages are hidden. Saved in the preferences.
namespace ChatUtils {
void MutePlayer(const std::string& playerId, const std::string& playerName);
void UnmutePlayer(const std::string& playerId);
void UnmuteAll();
bool IsMuted(const std::string& playerId);
}  // namespace ChatUtils

}  // namespace Stratolance
