/*
 * Describes chat messages for JSON, decides which of them can be shown, and keeps a room's
 * messages sorted and free of duplicates. ChatManager checks a received message with IsReadable or
 * IsAuthorAndIsBlocked before it reaches ChatMessageList::Add, which doesn't check the contents
 * itself. The muted players are stored in EnvPlayerPrefs, so all ChatUtils functions work on that
 * one list.
 */
#include "metagame/chat/ChatMessage.h"

#include <algorithm>
#include <tuple>

#include "core/preferences/EnvPlayerPrefs.h"

namespace Stratolance {

void ChatMessage::UserInfo::Describe(Engine::Fields& fields) {
    fields("publicID", publicID)("clanId", clanId)("clanTag", clanTag)("name", name)("countryCode", countryCode);
    fields("roleKey", roleKey)("xp", xp)("partyID", partyID)("hasDivAduzPass", hasDivAduzPass);
}

// These names are the format exchanged with other players and the history server. Renaming one
// breaks the exchange with games that use the old name.
void ChatMessage::Describe(Engine::Fields& fields) {
    fields("blocked", blocked)("id", id)("timestamp", timestamp)("type", type)("player", player)("actor", actor);
    fields("target", target)("message", message)("gameID", gameID)("blockedReason", blockedReason);
}

// Checks that the optional parts a type needs are there. A kick, for example, needs both the actor
// and the target. Types that aren't listed are invalid.
bool ChatMessage::IsTypeValid() const {
    using enum ChatMessageType;
    switch (type) {
        case User:
        case PartyInvite:
            return player.has_value();
        case ClanMemberJoined:
        case ClanMemberLeft:
        case ClanMemberPromoted:
        case ClanMemberDemoted:
        case PlayerRankedUp:
        case PartyMemberJoined:
        case PartyMemberLeft:
            return actor.has_value();
        case ClanMemberKicked:
        case ClanMemberApproved:
        case PartyMemberKicked:
            return actor && target;
        case ClanPromoted:
        case ClanDemoted:
            return message && !message->empty();
        case Redacted:
            return blockedReason && !blockedReason->empty();
        default:
            return false;
    }
}

bool ChatMessage::IsReadable() const {
    return !blocked && IsTypeValid();
}

bool ChatMessage::IsFromMutedPlayer() const {
    return player && ChatUtils::IsMuted(player->publicID);
}

// Demands a reason because the redacted text is built from it.
bool ChatMessage::IsAuthorAndIsBlocked(const std::string& ownerId) const {
    return blocked && player && player->publicID == ownerId && blockedReason && !blockedReason->empty();
}

std::string ChatMessage::GetRedactedMessageWithSuffix() const {
    const std::string reason = blockedReason.value_or("");
    // Looks for lowercase parts of words: "hate speech" adds the sentence about the moderator,
    // "Hate speech" doesn't.
    const bool severe = reason.find("hate") != std::string::npos || reason.find("sexual") != std::string::npos;
    return reason + ". " + (severe ? "Message will be reviewed by a moderator. " : "") +
           "<color=#FFF6A7>Click to appeal.</color>";
}

bool ChatMessageList::Add(ChatMessage message) {
    // The chat history changes timestamps, so messages are compared by id. Only those without an id are compared by
    // time.
    const auto same = [&](const ChatMessage& one) {
        return one.id == message.id && (!one.id.empty() || one.timestamp == message.timestamp);
    };
    if (std::ranges::any_of(messages, same)) return false;
    const auto earlier = [](const ChatMessage& a, const ChatMessage& b) {
        return std::tie(a.timestamp, a.id) < std::tie(b.timestamp, b.id);
    };
    // Relies on the list being sorted already. With messages from 5 and 8, one from 6 goes between
    // them; at equal times the id decides.
    const auto place = std::upper_bound(messages.begin(), messages.end(), message, earlier);
    messages.insert(place, std::move(message));
    return true;
}

void ChatMessageList::Trim(size_t most) {
    // With 103 messages and a limit of 100, the first 3 are erased, which are the oldest.
    if (messages.size() > most) messages.erase(messages.begin(), messages.end() - ptrdiff_t(most));
}

void ChatUtils::MutePlayer(const std::string& playerId, const std::string& playerName) {
    auto muted = EnvPlayerPrefs::GetMutedPlayers();
    // Muting someone again just updates the name.
    muted[playerId] = playerName;
    EnvPlayerPrefs::SetMutedPlayers(muted);
}

void ChatUtils::UnmutePlayer(const std::string& playerId) {
    auto muted = EnvPlayerPrefs::GetMutedPlayers();
    if (muted.erase(playerId)) EnvPlayerPrefs::SetMutedPlayers(muted);
}

void ChatUtils::UnmuteAll() {
    EnvPlayerPrefs::SetMutedPlayers({});
}

bool ChatUtils::IsMuted(const std::string& playerId) {
    // An empty id never counts as muted.
    return !playerId.empty() && EnvPlayerPrefs::GetMutedPlayers().contains(playerId);
}

}  // namespace Stratolance
