/*
 * Copies service answers into the public clan types and settles what they leave open: the privacy
 * setting, the number of a level, and which of several memberships in one clan counts. Levels and
 * limits come from the game's rules in config. Results are filled by position, so reordering
 * fields in Clan.h can silently swap texts here.
 */
#include "platform/more/clans/ClansEncoder.h"

namespace Harrowen::Platform::Clans::ClansEncoder {
namespace {

ClanMember ToMember(const API::RosterMembership& one, const GameClanConfig& config) {
    // Find gives null for an unknown level. If the rules define only Elder as 2, "Elder" becomes 2
    // and "Guest" becomes 0, but both keep their title.
    const int* level = config.MembershipLevels.Find(one.Level);
    return {level ? *level : 0,      one.Level, {}, one.Player.PublicID, one.Player.Name, one.Player.Approver.PublicID,
            one.Player.Approver.Name};
}

}  // namespace

PrivacySettings ToPrivacySettings(const API::FoundClan& clan) {
    // BodyOf allows applications for both settings, so autoJoin alone tells them apart for clans
    // created here.
    return clan.AllowApplication && clan.AutoJoin ? PrivacySettings::Public : PrivacySettings::Private;
}

ClansPlayer ToEntity(const API::Player& player) {
    ClansPlayer entity{player.PublicID, player.Name, {}, {}, player.Metadata};
    entity.Clans = {{ClanType::Owned, player.Clans.Owned},
                    {ClanType::Approved, player.Clans.Approved},
                    {ClanType::Banned, player.Clans.Banned},
                    {ClanType::Denied, player.Clans.Denied},
                    {ClanType::PendingApplications, player.Clans.PendingApplications},
                    {ClanType::PendingInvites, player.Clans.PendingInvites}};
    // For one clan, denied then approved ends with the approved entry, and approved then denied
    // keeps it. If none is active the first stays, so an entry doesn't prove membership.
    for (const API::Membership& one : player.Memberships) {
        // The player may have been denied before they were approved.
        if (one.IsActive() || !entity.Memberships.contains(one.Clan.PublicID)) {
            entity.Memberships[one.Clan.PublicID] = ToEntity(one);
        }
    }
    return entity;
}

ClanMembership ToEntity(const API::Membership& membership) {
    const API::MembershipClan& clan = membership.Clan;
    return {clan.PublicID, clan.Name, clan.MembershipCount, clan.Metadata, membership.Level};
}

Clan ToEntity(const API::GetClanByIdResponse& clan, const GameClanConfig& config) {
    Clan entity{clan.PublicID,    clan.Name, ToPrivacySettings(clan), clan.MembershipCount, clan.Owner.PublicID,
                clan.Owner.Name,  {},        clan.Metadata,           clan.Region,          clan.Description,
                config.MaxMembers};
    // The answer names the owner apart from the roster, so they get an entry of their own.
    entity.Roster.push_back({0, "Owner", {}, clan.Owner.PublicID, clan.Owner.Name, {}, {}});
    for (const API::RosterMembership& one : clan.Roster) entity.Roster.push_back(ToMember(one, config));
    return entity;
}

ClanSummary ToEntity(const API::FoundClan& clan, const GameClanConfig& config) {
    return {clan.PublicID,           clan.Name,     clan.MembershipCount, {}, {},
            ToPrivacySettings(clan), clan.Metadata, config.MaxMembers};
}

ClanSummary ToEntity(const API::RecommendedClan& clan, const GameClanConfig& config) {
    // The cast selects the FoundClan overload; without it, this function would call itself
    // endlessly.
    ClanSummary entity = ToEntity(static_cast<const API::FoundClan&>(clan), config);
    if (clan.Region.Valid) entity.Region = clan.Region.String;
    if (clan.Description.Valid) entity.Description = clan.Description.String;
    return entity;
}

}  // namespace Harrowen::Platform::Clans::ClansEncoder
