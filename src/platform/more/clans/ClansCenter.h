#pragma once

#include "platform/api/ServiceOptions.h"
#include "platform/core/account/PlatformAccountManager.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/more/clans/ClansAnalytics.h"
#include "platform/more/clans/ClansHandler.h"

namespace Harrowen::Platform {

/// The clans of the game's players: finds, founds and changes them, and manages who is in. After the login it tells the
/// service of the player, and again when he turns out to be another. Failures carry a ClanError. Main thread only.
class ClansCenter : public Engine::Object {
public:
    /// Without analytics nothing is counted; the accounts and the identification outlive it. Initializes.
    ClansCenter(std::shared_ptr<IAnalytics> analytics, const PlatformNetworking& networking,
                PlatformAccountManager& accounts, const PlatformIdentification& identification,
                const PlatformLogger& logger, ClansOptions options);

    /// Begins again after a failure; refused otherwise. The options hear how it ends.
    Result<> Initialize();
    /// The service knows the player.
    bool IsInitialized() const { return !player.PublicID.empty(); }
    /// As he was then.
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
    /// Of any player; only the clans that he is in.
    Answer<std::vector<Clans::ClanMembership>> GetPlayerMemberships(std::string userId) const;
    Answer<std::vector<Clans::ClanMembershipRequest>> GetPlayerMembershipRequests(std::string userId) const;
    Answer<std::vector<Clans::ClanSummary>> GetClanRecommendation(Clans::ClanRecommendationFilter filter) const;

private:
    Engine::Task<> Synchronize();
    Answer<> Manage(Clans::MemberAction action, const char* event, std::string clanId, std::string userId) const;
    /// Counts how it ended, then lets the caller hear.
    template <class T>
    Answer<T> Reported(Answer<T> asked, const char* event, AnalyticsParameters parameters) const;
    const std::string& PlayerId() const { return identification.Player().AccountId(); }

    const PlatformAccountManager& accounts;
    const PlatformIdentification& identification;
    const std::string gameId;
    const PlatformLogger logger;
    const ClansOptions options;
    const Clans::ClansAnalytics analytics;
    Clans::ClansHandler handler;
    Clans::ClansPlayer player;
    /// Initialize was asked for and hasn't failed since.
    bool isWanted = false;
    bool isSynchronizing = false;
    Engine::Subscription logins;
};

}  // namespace Harrowen::Platform
