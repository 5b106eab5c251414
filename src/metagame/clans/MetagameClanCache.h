#pragma once

#include "metagame/cache/MetagameCache.h"
#include "metagame/clans/MetagameClan.h"

namespace Stratolance {

/// The local player's clan, and the clans that the server last suggested to them.
class MetagameClanCache final : public MetagameCache<MetagameClanCache> {
public:
    bool HasClan() const { return hasClan; }
    /// Has no id if the player has no clan.
    const MetagameClan& PlayerClan() const { return playerClan; }
    std::string ClanId() const { return hasClan ? playerClan.id : ""; }
    std::string Tag() const { return hasClan ? playerClan.tag : ""; }
    const std::vector<MetagameClan>& ClanSuggestions() const { return clanSuggestions; }

    void UpdateCache(const protos::Clan& message);
    /// Updates what the clan's leaders can edit.
    void UpdateCache(const std::string& name, const std::string& description, const std::string& language,
                     bool autoJoin, bool allowApplication, const protos::ClanBadge& badge);
    void ClearCache();
    /// Doesn't notify observers.
    void UpdateSuggestionsCache(const MessageList<protos::Clan>& messages);

    void UpdatePlayerName(std::string_view playerId, const std::string& newName);
    void UpdateCacheByDenyApplication(std::string_view applicantPlayerId);
    void UpdateCacheByKickMember(std::string_view kickedPlayerId);
    void UpdateCacheByPromoteMember(std::string_view memberPlayerId) { ChangeRole(memberPlayerId, 1); }
    void UpdateCacheByDemoteMember(std::string_view memberPlayerId) { ChangeRole(memberPlayerId, -1); }

private:
    void ChangeRole(std::string_view memberPlayerId, int steps);

    bool hasClan = false;
    MetagameClan playerClan;
    std::vector<MetagameClan> clanSuggestions;
};

}  // namespace Stratolance
