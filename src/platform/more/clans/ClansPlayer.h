#pragma once

#include <map>

#include "engine/base/Describe.h"
#include "platform/more/clans/Clan.h"

namespace Harrowen::Platform::Clans {

enum class ClanType { Owned, Approved, Banned, Denied, PendingApplications, PendingInvites };

struct PlayerClanInfo {
    std::string Name, PublicID;
    void Describe(Engine::Fields& fields) { fields("name", Name)("publicID", PublicID); }
    friend bool operator==(const PlayerClanInfo&, const PlayerClanInfo&) = default;
};

/// The player's clans, as the service last described them.
struct ClansPlayer {
    /// Empty until the player is registered.
    std::string PublicID;
    std::string Name;
    std::map<ClanType, std::vector<PlayerClanInfo>> Clans;
    /// Memberships by clan id, including pending, denied and banned ones.
    Engine::OrderedMap<std::string, ClanMembership> Memberships;
    ClanMetadata Metadata;

    std::vector<ClanMembership> GetOwnedClans() const { return MembershipsOf(ClanType::Owned); }
    std::vector<ClanMembership> GetClans() const { return MembershipsOf(ClanType::Approved); }
    /// Returns false if the player has only applied, or was invited, refused or banned.
    bool IsMember(const std::string& clanId) const { return IsOwner(clanId) || Has(ClanType::Approved, clanId); }
    bool IsOwner(const std::string& clanId) const { return Has(ClanType::Owned, clanId); }
    /// Empty if the player has no membership in that clan.
    std::string GetLevel(const std::string& clanId) const;

private:
    bool Has(ClanType type, const std::string& clanId) const;
    std::vector<ClanMembership> MembershipsOf(ClanType type) const;
};

/// The game's rules for clans. The service defines them.
struct GameClanConfig {
    int CooldownAfterDeleteInSeconds = 0, CooldownAfterDenyInSeconds = 0, CooldownBeforeApply = 0,
        CooldownBeforeInviteInSeconds = 0;
    int MaxClansPerPlayer = 0, MaxMembers = 0, MaxPendingInvites = 0;
    /// Level numbers by level name.
    Engine::OrderedMap<std::string, int> MembershipLevels;
    ClanMetadata Metadata;
    int MinLevelOffsetToDemoteMember = 0, MinLevelOffsetToPromoteMember = 0, MinLevelOffsetToRemoveMember = 0;
    int MinLevelToAcceptApplication = 0, MinLevelToCreateInvitation = 0, MinLevelToRemoveMember = 0;
    std::string Name, PublicID;

    void Describe(Engine::Fields& fields);
};

}  // namespace Harrowen::Platform::Clans
