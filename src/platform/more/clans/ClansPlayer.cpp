/*
 * Answers which clans the player owns or belongs to, and at which level, from two containers that
 * are read side by side. Clans groups the clans by type and alone decides ownership and
 * membership, while Memberships supplies the details by clan id. The game's rules are mapped to
 * their serialized names separately.
 */
#include "platform/more/clans/ClansPlayer.h"

#include <algorithm>

#include "engine/base/Json.h"

namespace Harrowen::Platform::Clans {

// Keeps the order of the list for that type. A clan without an entry in Memberships is left out,
// so the result can be shorter than the list.
std::vector<ClanMembership> ClansPlayer::MembershipsOf(ClanType type) const {
    std::vector<ClanMembership> memberships;
    const auto clans = Clans.find(type);
    if (clans == Clans.end()) return memberships;
    for (const PlayerClanInfo& clan : clans->second) {
        if (const ClanMembership* membership = Memberships.Find(clan.PublicID)) memberships.push_back(*membership);
    }
    return memberships;
}

bool ClansPlayer::Has(ClanType type, const std::string& clanId) const {
    const auto clans = Clans.find(type);
    return clans != Clans.end() &&
           std::ranges::find(clans->second, clanId, &PlayerClanInfo::PublicID) != clans->second.end();
}

// A level alone doesn't prove membership, because pending and banned players have entries here
// too.
std::string ClansPlayer::GetLevel(const std::string& clanId) const {
    const ClanMembership* membership = Memberships.Find(clanId);
    return membership ? membership->MembershipLevel : "";
}

// Some keys drop the unit: CooldownAfterDeleteInSeconds is stored as cooldownAfterDelete.
void GameClanConfig::Describe(Engine::Fields& f) {
    f("cooldownAfterDelete", CooldownAfterDeleteInSeconds)("cooldownAfterDeny", CooldownAfterDenyInSeconds);
    f("cooldownBeforeApply", CooldownBeforeApply)("cooldownBeforeInvite", CooldownBeforeInviteInSeconds);
    f("maxClansPerPlayer", MaxClansPerPlayer)("maxMembers", MaxMembers)("maxPendingInvites", MaxPendingInvites);
    f("membershipLevels", MembershipLevels)("metadata", Metadata);
    f("minLevelOffsetToDemoteMember", MinLevelOffsetToDemoteMember);
    f("minLevelOffsetToPromoteMember", MinLevelOffsetToPromoteMember);
    f("minLevelOffsetToRemoveMember", MinLevelOffsetToRemoveMember);
    f("minLevelToAcceptApplication", MinLevelToAcceptApplication);
    f("minLevelToCreateInvitation", MinLevelToCreateInvitation);
    f("minLevelToRemoveMember", MinLevelToRemoveMember)("name", Name)("publicID", PublicID);
}

}  // namespace Harrowen::Platform::Clans
