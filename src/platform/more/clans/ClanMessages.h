/*
 * Binds the JSON keys of the service's answers to C++ members through one Describe per type, so
 * the key texts here must match the service exactly. Small types nest in larger ones: a player
 * holds memberships, each with its clan, while a clan holds its roster and pending applications.
 * ClansHandler receives the answers and checks Success where there is one; ClansEncoder then turns
 * them into the types that games use, which lack flags such as Denied.
 */
#pragma once

#include "engine/base/Json.h"
#include "platform/more/clans/ClansPlayer.h"

/// Answers of the clans service, reduced to the fields that are used. Success is false if a request was refused,
/// whatever the HTTP status is.
namespace Harrowen::Platform::Clans::API {

struct MembershipPlayer {
    std::string Name, PublicID;
    void Describe(Engine::Fields& f) { f("name", Name)("publicID", PublicID); }
};

struct MembershipClan {
    ClanMetadata Metadata;
    std::string Name, PublicID;
    int MembershipCount = 0;
    void Describe(Engine::Fields& f) {
        f("metadata", Metadata)("name", Name)("publicID", PublicID)("membershipCount", MembershipCount);
    }
};

/// A membership is pending if it isn't approved, denied or banned.
struct Membership {
    bool Approved = false, Denied = false, Banned = false;
    MembershipClan Clan;
    std::string Level, Message;

    // This isn't the opposite of IsPending: a player with both Approved and Banned set is neither
    // active nor pending.
    bool IsActive() const { return Approved && !Denied && !Banned; }
    bool IsPending() const { return !Approved && !Denied && !Banned; }
    void Describe(Engine::Fields& f) {
        f("approved", Approved)("denied", Denied)("banned", Banned)("clan", Clan)("level", Level)("message", Message);
    }
};

struct PlayerClans {
    std::vector<PlayerClanInfo> Owned, Approved, Banned, Denied, PendingApplications, PendingInvites;
    void Describe(Engine::Fields& f) {
        f("owned", Owned)("approved", Approved)("banned", Banned)("denied", Denied);
        f("pendingApplications", PendingApplications)("pendingInvites", PendingInvites);
    }
};

struct Player {
    bool Success = false;
    std::string PublicID, Name;
    ClanMetadata Metadata;
    PlayerClans Clans;
    std::vector<Membership> Memberships;
    void Describe(Engine::Fields& f) {
        f("success", Success)("publicID", PublicID)("name", Name)("metadata", Metadata)("clans", Clans);
        f("memberships", Memberships);
    }
};

struct RosterMembershipPlayer : MembershipPlayer {
    MembershipPlayer Approver;
    void Describe(Engine::Fields& f) {
        // Hides the base's Describe rather than overriding it, so it must call it; otherwise name
        // and publicID wouldn't be read. GetClanByIdResponse and RecommendedClan do the same with
        // FoundClan.
        MembershipPlayer::Describe(f);
        f("approver", Approver);
    }
};

struct RosterMembership {
    // PublicID isn't the player's id, which is in Player. GetClanMembershipRequests takes it as
    // the clan's id unless it is empty.
    std::string Level, Message, PublicID;
    RosterMembershipPlayer Player;
    void Describe(Engine::Fields& f) { f("level", Level)("message", Message)("publicID", PublicID)("player", Player); }
};

struct ClanMemberships {
    std::vector<RosterMembership> PendingApplications;
    void Describe(Engine::Fields& f) { f("pendingApplications", PendingApplications); }
};

/// A clan in search results.
struct FoundClan {
    std::string Name, PublicID;
    ClanMetadata Metadata;
    int MembershipCount = 0;
    // A clan is public only if both are true, see ToPrivacySettings; the defaults therefore mean
    // private.
    bool AllowApplication = false, AutoJoin = false;
    void Describe(Engine::Fields& f) {
        f("name", Name)("metadata", Metadata)("membershipCount", MembershipCount)("publicID", PublicID);
        f("allowApplication", AllowApplication)("autoJoin", AutoJoin);
    }
};

struct GetClanByIdResponse : FoundClan {
    bool Success = false;
    MembershipPlayer Owner;
    std::vector<RosterMembership> Roster;
    ClanMemberships Memberships;
    std::string Region, Description;
    void Describe(Engine::Fields& f) {
        FoundClan::Describe(f);
        f("success", Success)("owner", Owner)("roster", Roster)("memberships", Memberships)("region", Region);
        f("description", Description);
    }
};

struct SearchClansResponse {
    bool Success = false;
    std::vector<FoundClan> Clans;
    void Describe(Engine::Fields& f) { f("success", Success)("clans", Clans); }
};

struct GetGameConfigResponse {
    bool Success = false;
    GameClanConfig Config;
    void Describe(Engine::Fields& f) {
        f("success", Success);
        // Passes on the same Fields, so the rules are read from the object that also holds
        // success, not from a nested one.
        Config.Describe(f);
    }
};

/// Answer to all requests that change something.
struct ChangeResponse {
    bool Success = false;
    /// Set only in answers to an application: true if the player became a member immediately.
    bool Approved = false;
    void Describe(Engine::Fields& f) { f("success", Success)("approved", Approved); }
};

struct OptionalField {
    bool Valid = false;
    std::string String;
    // These two keys are capitalized, unlike all others here. String counts only if Valid is true.
    void Describe(Engine::Fields& f) { f("Valid", Valid)("String", String); }
};
struct RecommendedClan : FoundClan {
    OptionalField Region, Description;
    void Describe(Engine::Fields& f) {
        FoundClan::Describe(f);
        f("region", Region)("description", Description);
    }
};
// Has no Success, so it can't go through Ask, which reads that field; GetClanRecommendation checks
// the HTTP status instead.
struct ClanRecommendationResponse {
    std::vector<RecommendedClan> Clans;
    void Describe(Engine::Fields& f) { f("clans", Clans); }
};

}  // namespace Harrowen::Platform::Clans::API
