#pragma once

#include "platform/api/ServiceOptions.h"
#include "platform/core/account/PlatformAccountManager.h"
#include "platform/more/clans/ClansAnalytics.h"
#include "platform/more/clans/ClansHandler.h"

namespace Harrowen::Platform {

/// Finds, creates and changes clans and manages their members. Registers the player with the service after each login,
/// and when they have recovered another account. All failures are ClanErrors. May outlive the platform. Use it only on
/// the main thread.
class ClansCenter : public Engine::Object {
public:
    /// analytics may be null. gameId is the game's tenant id. Calls Initialize.
    ClansCenter(std::shared_ptr<IAnalytics> analytics, const PlatformNetworking& networking,
                PlatformAccountManager& accounts, std::string gameId, const PlatformLogger& logger,
                ClansOptions options);

    /// Registers the player with the service, now or after the next login, and then calls ClansOptions::Initialized.
    /// Call it again only after a failure; otherwise it returns an error.
    Result<> Initialize();
    /// True once the player is registered with the service.
    bool IsInitialized() const { return !player.PublicID.empty(); }
    /// The player's clans at the time of registration. Later changes aren't included.
    const Clans::ClansPlayer& Player() const { return player; }
    const Clans::GameClanConfig& Config() const { return handler.Config(); }

    template <class T = void>
    using Answer = Engine::Task<Result<T>>;
    Answer<Clans::Clan> CreateClan(Clans::Clan clan) const;
    Answer<> UpdateClan(Clans::Clan clan) const;
    Answer<Clans::Clan> GetClanById(std::string clanId) const;
    Answer<std::vector<Clans::ClanSummary>> SearchClans(Clans::ClanQuery query) const;
    Answer<Clans::JoinClanResult> JoinClan(std::string clanId, std::string membershipLevel, std::string message) const;
    Answer<> LeaveClan(std::string clanId) const;
    Answer<> PromoteMember(std::string clanId, std::string userId) const;
    Answer<> DemoteMember(std::string clanId, std::string userId) const;
    Answer<> RemoveMember(std::string clanId, std::string userId) const;
    Answer<> ApproveMembership(std::string clanId, std::string userId) const;
    Answer<> DenyMembership(std::string clanId, std::string userId) const;
    Answer<> TransferOwnership(std::string clanId, std::string userId) const;
    Answer<std::vector<Clans::ClanMembershipRequest>> GetClanMembershipRequests(std::string clanId) const;
    /// userId may be any player. Only clans in which they are a member are returned.
    Answer<std::vector<Clans::ClanMembership>> GetPlayerMemberships(std::string userId) const;
    Answer<std::vector<Clans::ClanMembershipRequest>> GetPlayerMembershipRequests(std::string userId) const;
    Answer<std::vector<Clans::ClanSummary>> GetClanRecommendation(Clans::ClanRecommendationFilter filter) const;

private:
    Engine::Task<> Synchronize();
    Answer<> Manage(Clans::MemberAction action, const char* event, std::string clanId, std::string userId) const;
    /// Sends an analytics event about the outcome, then returns it.
    template <class T>
    Answer<T> Reported(Answer<T> asked, const char* event, AnalyticsParameters parameters) const;
    std::string PlayerId() const { return networking.PlayerId(); }

    const PlatformNetworking networking;
    const std::string gameId;
    const PlatformLogger logger;
    const ClansOptions options;
    const Clans::ClansAnalytics analytics;
    Clans::ClansHandler handler;
    Clans::ClansPlayer player;
    /// True if Initialize has been called and hasn't failed since.
    bool isWanted = false;
    bool isSynchronizing = false;
    const Engine::Task<> firstLogin;
    Engine::Subscriptions logins;
};

}  // namespace Harrowen::Platform
