#pragma once

#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace Harrowen::Platform::Clans {

using ClanMetadata = Engine::OrderedMap<std::string, std::string>;

enum class PrivacySettings {
    /// Players can join without approval.
    Public,
    /// A member must approve new players.
    Private,
};

struct ClanMember {
    /// 0 for the owner and for levels that the game's rules don't define.
    int MembershipLevel = 0;
    /// "Owner", or the level's name in the game's rules.
    std::string MembershipLevelTitle;
    /// Always empty. Deprecated: use MembershipLevelTitle.
    std::string MembershipLevelString;
    std::string MemberID, MemberName;
    /// The member who approved this one. Empty if no approval was needed.
    std::string ApproverID, ApproverName;
    friend bool operator==(const ClanMember&, const ClanMember&) = default;
};

struct Clan {
    /// Ignored by CreateClan, which generates a new id.
    std::string Id;
    std::string Name;
    Clans::PrivacySettings PrivacySettings = Clans::PrivacySettings::Public;
    int MembershipCount = 0;
    std::string OwnerID, OwnerName;
    /// The owner is first.
    std::vector<ClanMember> Roster;
    /// Additional data for the game's own use.
    ClanMetadata Metadata;
    std::string Region, Description;
    int MaxMembers = 0;
};

enum class OrderSettings { SlotsAvailable };

struct ClanQuery {
    std::string Name;
    // The service ignores these for now
    int Limit = 0;
    OrderSettings OrderBy = OrderSettings::SlotsAvailable;
    friend bool operator==(const ClanQuery&, const ClanQuery&) = default;
};

struct ClanRecommendationFilter {
    /// Empty if any region or description will do.
    std::string Region, Description;
    /// 0 for the default number.
    int MaxResults = 0;
    friend bool operator==(const ClanRecommendationFilter&, const ClanRecommendationFilter&) = default;
};

/// A clan in the results of a search or recommendation.
struct ClanSummary {
    std::string ClanID, ClanName;
    int MembershipCount = 0;
    /// Set only for recommended clans.
    std::string Region, Description;
    Clans::PrivacySettings PrivacySettings = Clans::PrivacySettings::Public;
    ClanMetadata Metadata;
    int MaxMembers = 0;
};

enum class JoinClanResult { Approved, PendingApproval };

/// A player's membership in a clan.
struct ClanMembership {
    std::string ClanID, ClanName;
    int ClanMemberCount = 0;
    Clans::ClanMetadata ClanMetadata;
    std::string MembershipLevel;
};

/// A player's request to join a clan.
struct ClanMembershipRequest {
    std::string ClanID, Message, MemberID, MemberName;
    friend bool operator==(const ClanMembershipRequest&, const ClanMembershipRequest&) = default;
};

}  // namespace Harrowen::Platform::Clans
