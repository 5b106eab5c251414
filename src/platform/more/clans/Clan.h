#pragma once

#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace Harrowen::Platform::Clans {

using ClanMetadata = Engine::OrderedMap<std::string, std::string>;

enum class PrivacySettings {
    /// Whoever wants to is in at once.
    Public,
    /// A member has to let him in.
    Private,
};

struct ClanMember {
    /// 0 for the owner and for what the game's rules don't know.
    int MembershipLevel = 0;
    /// "Owner", or the level's name in the game's rules.
    std::string MembershipLevelTitle;
    std::string MemberID, MemberName;
    /// Who let him in; empty when nobody had to.
    std::string ApproverID, ApproverName;
};

struct Clan {
    /// The service gives a new clan another one.
    std::string Id;
    std::string Name;
    Clans::PrivacySettings PrivacySettings = Clans::PrivacySettings::Public;
    int MembershipCount = 0;
    std::string OwnerID, OwnerName;
    /// The owner first.
    std::vector<ClanMember> Roster;
    /// What the game keeps with it.
    ClanMetadata Metadata;
    std::string Region, Description;
    int MaxMembers = 0;
};

enum class OrderSettings { SlotsAvailable };

struct ClanQuery {
    std::string Name;
    // The service ignores these so far
    int Limit = 0;
    OrderSettings OrderBy = OrderSettings::SlotsAvailable;
};

struct ClanRecommendationFilter {
    /// Empty for any.
    std::string Region, Description;
    /// 0 for as many as are usual.
    int MaxResults = 0;
};

/// What is known of a clan that was searched for or recommended.
struct ClanSummary {
    std::string ClanID, ClanName;
    int MembershipCount = 0;
    /// Only of recommended ones.
    std::string Region, Description;
    Clans::PrivacySettings PrivacySettings = Clans::PrivacySettings::Public;
    ClanMetadata Metadata;
    int MaxMembers = 0;
};

enum class JoinClanResult { Approved, PendingApproval };

/// A clan that a player is in.
struct ClanMembership {
    std::string ClanID, ClanName;
    int ClanMemberCount = 0;
    Clans::ClanMetadata ClanMetadata;
    std::string MembershipLevel;
};

/// A player who waits to be let in.
struct ClanMembershipRequest {
    std::string ClanID, Message, MemberID, MemberName;
};

}  // namespace Harrowen::Platform::Clans
