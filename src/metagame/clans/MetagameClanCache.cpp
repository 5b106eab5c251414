/*
 * Holds the local copy of the player's clan, which is replaced as a whole by server data or
 * changed in single places by leaders' requests. Changes to the player's clan end by notifying
 * observers, while suggestions are stored silently.
 */
#include "metagame/clans/MetagameClanCache.h"

namespace Stratolance {

void MetagameClanCache::UpdateCache(const protos::Clan& message) {
    // While this is false, ClanId() and Tag() return empty strings whatever the stored clan
    // contains.
    hasClan = message.has_clan();
    playerClan = MetagameClan(message);
    NotifyObservers();
}
void MetagameClanCache::UpdateCache(const std::string& name, const std::string& description,
                                    const std::string& language, bool autoJoin, bool allowApplication,
                                    const protos::ClanBadge& badge) {
    // Members, applications, tag and score keep their values, because an edit doesn't touch them.
    playerClan.name = name;
    playerClan.description = description;
    playerClan.language = language;
    playerClan.autoJoin = autoJoin;
    playerClan.allowApplication = allowApplication;
    playerClan.badge = badge;
    NotifyObservers();
}
void MetagameClanCache::ClearCache() {
    hasClan = false;
    playerClan = {};
    NotifyObservers();
}

void MetagameClanCache::UpdateSuggestionsCache(const MessageList<protos::Clan>& messages) {
    clanSuggestions.clear();
    for (auto& message : messages) {
        // Leaves out the player's own clan. Without a clan ClanId() is empty, so each suggestion
        // that has an id is kept.
        if (message.id() != ClanId()) clanSuggestions.emplace_back(message);
    }
}

void MetagameClanCache::UpdatePlayerName(std::string_view playerId, const std::string& newName) {
    for (MetagameClanMember& member : playerClan.members) {
        if (member.playerId == playerId) member.name = newName;
    }
    NotifyObservers();
}
void MetagameClanCache::UpdateCacheByDenyApplication(std::string_view applicantPlayerId) {
    std::erase_if(playerClan.membersApplications, [&](auto& one) { return one.playerId == applicantPlayerId; });
    NotifyObservers();
}
void MetagameClanCache::UpdateCacheByKickMember(std::string_view kickedPlayerId) {
    std::erase_if(playerClan.members, [&](auto& member) { return member.playerId == kickedPlayerId; });
    NotifyObservers();
}
void MetagameClanCache::ChangeRole(std::string_view memberPlayerId, int steps) {
    for (MetagameClanMember& member : playerClan.members) {
        // Promotion passes 1 and demotion -1, so role 2 becomes 3 or 1.
        if (member.playerId == memberPlayerId) member.roleIndex += steps;
    }
    NotifyObservers();
}

}  // namespace Stratolance
