/*
 * Ties clan requests to the logged-in player and reports their outcome to analytics. Synchronize
 * registers the player through the handler and fills `player`; it is started by Initialize and by
 * account changes, and isSynchronizing keeps two runs from overlapping. The other methods pass
 * their request to the handler, adding the current player's id where the service needs to know who
 * asks. Those that change a clan or its members also send an event, mostly through Reported,
 * whereas pure lookups send none. Failures come back in the Result.
 */
#include "platform/more/clans/ClansCenter.h"

#include "platform/core/account/WhenAuthenticated.h"
#include "platform/more/clans/ClanError.h"
#include "platform/more/clans/ClansEncoder.h"

namespace Harrowen::Platform {

using namespace Clans;

namespace {

// clanId is separate from clan because the handler gives a new clan its id, so the id in the
// caller's clan isn't the one in use.
AnalyticsParameters ParametersOf(const std::string& gameId, const std::string& playerId, const std::string& clanId,
                                 const Clan& clan) {
    return {{"tenantId", gameId},
            {"clanId", clanId},
            {"clanName", clan.Name},
            {"ownerId", playerId},
            {"privacySettings", std::string(Engine::EnumName(clan.PrivacySettings))},
            {"placement", ""}};
}

// Drops the value but keeps the exception, so that ClansAnalytics can report requests of any
// result type.
template <class T>
Result<> OutcomeOf(const Result<T>& result) {
    return result.IsSuccessful() ? Result<>::Success() : Result<>::Error(result.Exception());
}

/// Lists all clans of the player, each only once.
AnalyticsParameters ParametersOf(const std::string& gameId, const std::string& playerId, const API::PlayerClans& in) {
    // A clan that is both approved and owned keeps its first entry. Approved a and b with owned b
    // and c give the ids "a,b,c".
    Engine::OrderedMap<std::string, std::string> names;
    for (const auto* clans : {&in.Approved, &in.Owned}) {
        for (const PlayerClanInfo& clan : *clans) {
            if (!names.contains(clan.PublicID)) names[clan.PublicID] = clan.Name;
        }
    }
    std::string clanIds, clanNames;
    for (const auto& [id, name] : names) {
        // Decided once, by the ids, for both lists. If the first clan has an empty name, the names
        // still become ",B", so each name stays at the position of its id.
        const char* separator = clanIds.empty() ? "" : ",";
        clanIds += separator + id;
        clanNames += separator + name;
    }
    return {{"tenantId", gameId},
            {"playerId", playerId},
            {"placement", ""},
            {"clanIds", clanIds},
            {"clanNames", clanNames}};
}

/// Adds a hint for the game's developers to the error.
ClanError InitializationError(const ClanError& error) {
    return {error.Error,
            "failed initializing clans from backend service. Please, check your internet connection, required for "
            "initializing Clans: " +
                error.Reason};
}

}  // namespace

// The handler gets this->gameId because the parameter of the same name has already been moved
// from.
ClansCenter::ClansCenter(std::shared_ptr<IAnalytics> analytics, const PlatformNetworking& networking,
                         PlatformAccountManager& accounts, std::string gameId, const PlatformLogger& logger,
                         ClansOptions options)
    : networking(networking),
      gameId(std::move(gameId)),
      logger(logger.Extend("[Clans]")),
      options(std::move(options)),
      analytics(std::move(analytics)),
      handler(networking, this->gameId),
      firstLogin(WhenAuthenticated(accounts)) {
    // Covers later logins and account changes, while Initialize covers a player who is already
    // logged in. If both start Synchronize, the second run returns at once.
    AtEachPlayer(accounts, logins, [this] { Synchronize(); });
    Initialize();
}

Result<> ClansCenter::Initialize() {
    if (isWanted) {
        logger.LogError("Ignoring request to initialize Clans because it was already requested before");
        return Result<>::Error(std::make_exception_ptr(ClanError(ClanErrorType::InitializationAlreadyTriggered,
                                                                 "Clans SDK initialization can only be triggered "
                                                                 "once.")));
    }
    isWanted = true;
    // Without a login, the request is only noted in isWanted and the subscription above starts the
    // work later. Success therefore means that the request was accepted, not that the player is
    // registered.
    if (firstLogin.Done()) Synchronize();
    return Result<>::Success();
}

Engine::Task<> ClansCenter::Synchronize() {
    if (isSynchronizing) co_return;
    isSynchronizing = true;
    // Repeats because the account may change during the request, and the call for the new account
    // was then turned away by isSynchronizing. If B replaces A meanwhile, A's answer is dropped
    // and the next round registers B. If nobody is logged in any more, both ids are empty and the
    // loop ends.
    while (player.PublicID != PlayerId()) {
        const std::string playerId = PlayerId();
        player = {};  // the new player must not be mistaken for the previous one
        // A run started by a login counts as requested too, so Initialize is refused while it
        // lasts.
        isWanted = true;
        const Result<API::Player> found = co_await handler.Initialize(playerId);
        if (PlayerId() != playerId) continue;

        analytics.Report("PlayerSync", ParametersOf(gameId, playerId, found.Value().Clans), OutcomeOf(found));
        if (!found.IsSuccessful()) {
            // Both are reset before the callback, so that it can call Initialize to try again;
            // with either still set, that call would do nothing.
            isWanted = isSynchronizing = false;
            const ClanError error = InitializationError(ErrorOf(found.Exception()));
            logger.LogError(
                "Failed to initialize the Clans service because the clans service could not create/retrieve player: " +
                std::string(error.what()));
            Engine::Log(Engine::LogLevel::Error, std::string("Clans initialization failed. Error=") + error.what());
            if (options.Initialized) options.Initialized(nullptr, std::make_exception_ptr(error));
            co_return;
        }
        player = ClansEncoder::ToEntity(found.Value());
        // The loop compares this id with the platform's. If the service returned another spelling
        // or none, every later login would register the same player again.
        player.PublicID = playerId;
        logger.LogInfo("Clans service was successfully initialized");
        Engine::Log(Engine::LogLevel::Info, "Clans initialization succeeded.");
        isSynchronizing = false;  // reset before the callback, which may throw or change the player
        if (options.Initialized) options.Initialized(this, nullptr);
        co_return;
    }
    isSynchronizing = false;
}

template <class T>
ClansCenter::Answer<T> ClansCenter::Reported(Answer<T> asked, const char* event, AnalyticsParameters parameters) const {
    // The parameters were built before this wait, so the event names the player who asked even if
    // the account has changed since. `event` is kept as a bare pointer across the wait, so pass
    // only string literals.
    const Result<T> result = co_await asked;
    analytics.Report(event, std::move(parameters), OutcomeOf(result));
    co_return result;
}

ClansCenter::Answer<Clan> ClansCenter::CreateClan(Clan clan) const {
    // Copied before the wait, so that the request and its event name the same player.
    const std::string playerId = PlayerId();
    const Result<Clan> created = co_await handler.CreateClan(playerId, clan);
    analytics.Report("ClanCreated", ParametersOf(gameId, playerId, created.Value().Id, clan), OutcomeOf(created));
    co_return created;
}

ClansCenter::Answer<> ClansCenter::UpdateClan(Clan clan) const {
    const std::string playerId = PlayerId();
    return Reported(handler.UpdateClan(playerId, clan), "ClanUpdated",
                    ParametersOf(gameId, clan.OwnerID, clan.Id, clan));
}

ClansCenter::Answer<Clan> ClansCenter::GetClanById(std::string clanId) const {
    return handler.GetClanById(std::move(clanId));
}

ClansCenter::Answer<std::vector<ClanSummary>> ClansCenter::SearchClans(ClanQuery query) const {
    return handler.SearchClans(std::move(query.Name));
}

ClansCenter::Answer<JoinClanResult> ClansCenter::JoinClan(std::string clanId, std::string membershipLevel,
                                                          std::string message) const {
    const std::string playerId = PlayerId();
    // The event succeeds once the application is accepted, even if approval is still pending. Its
    // name is then "Clans:MembershipRequestedSucceeded".
    return Reported(handler.JoinClan(playerId, clanId, membershipLevel, message), "MembershipRequested",
                    {{"tenantId", gameId},
                     {"clanId", clanId},
                     {"clanName", ""},
                     {"playerId", playerId},
                     {"membershipLevel", membershipLevel},
                     {"message", message}});
}

ClansCenter::Answer<> ClansCenter::LeaveClan(std::string clanId) const {
    const std::string playerId = PlayerId();
    const Result<bool> left = co_await handler.LeaveClan(playerId, clanId);
    const Result<> outcome = OutcomeOf(left);
    // Holds what both events share. The second one starts from it again, so that it doesn't
    // inherit playerId from the first.
    const AnalyticsParameters clan{{"tenantId", gameId}, {"clanId", clanId}, {"clanName", ""}};
    AnalyticsParameters parameters = clan;
    parameters["playerId"] = playerId;
    analytics.Report("MemberLeftClan", parameters, outcome);
    if (left.Value()) {
        parameters = clan;
        parameters["currentOwnerId"] = "";  // the service chooses the new owner and doesn't return their id
        parameters["previousOwnerId"] = playerId;
        analytics.Report("ClanOwnershipTransferred", parameters, outcome);
    }
    co_return outcome;
}

ClansCenter::Answer<> ClansCenter::Manage(MemberAction action, const char* event, std::string clanId,
                                          std::string userId) const {
    const std::string playerId = PlayerId();
    // "playerId" is the member acted upon; the logged-in player is "requesterId".
    AnalyticsParameters parameters{
        {"tenantId", gameId}, {"clanId", clanId}, {"clanName", ""}, {"playerId", userId}, {"requesterId", playerId}};
    if (action == MemberAction::Promote || action == MemberAction::Demote) {
        parameters["currentLevel"] = "";  // the service doesn't return the levels
        parameters["previousLevel"] = "";
    }
    // The handler takes the requester before the clan and the member. All three are strings, so
    // the compiler wouldn't notice a mix-up.
    return Reported(handler.ManageMember(action, playerId, clanId, userId), event, std::move(parameters));
}

ClansCenter::Answer<> ClansCenter::PromoteMember(std::string clanId, std::string userId) const {
    return Manage(MemberAction::Promote, "MemberPromoted", std::move(clanId), std::move(userId));
}
ClansCenter::Answer<> ClansCenter::DemoteMember(std::string clanId, std::string userId) const {
    return Manage(MemberAction::Demote, "MemberDemoted", std::move(clanId), std::move(userId));
}
ClansCenter::Answer<> ClansCenter::RemoveMember(std::string clanId, std::string userId) const {
    return Manage(MemberAction::Remove, "MemberRemoved", std::move(clanId), std::move(userId));
}
ClansCenter::Answer<> ClansCenter::ApproveMembership(std::string clanId, std::string userId) const {
    return Manage(MemberAction::Approve, "MembershipApproved", std::move(clanId), std::move(userId));
}
ClansCenter::Answer<> ClansCenter::DenyMembership(std::string clanId, std::string userId) const {
    return Manage(MemberAction::Deny, "MembershipDenied", std::move(clanId), std::move(userId));
}

ClansCenter::Answer<> ClansCenter::TransferOwnership(std::string clanId, std::string userId) const {
    // The handler takes the new owner first and the clan second, the reverse of this method.
    // Unlike in LeaveClan, the new owner is known and can be reported.
    return Reported(handler.TransferOwnership(userId, clanId), "ClanOwnershipTransferred",
                    {{"tenantId", gameId},
                     {"clanId", clanId},
                     {"clanName", ""},
                     {"currentOwnerId", userId},
                     {"previousOwnerId", PlayerId()}});
}

ClansCenter::Answer<std::vector<ClanMembershipRequest>> ClansCenter::GetClanMembershipRequests(
    std::string clanId) const {
    return handler.GetClanMembershipRequests(std::move(clanId));
}
ClansCenter::Answer<std::vector<ClanMembership>> ClansCenter::GetPlayerMemberships(std::string userId) const {
    using Found = Result<std::vector<ClanMembership>>;
    // Asks the service each time instead of using `player`, which describes only the logged-in
    // player at registration.
    const Result<API::Player> found = co_await handler.RetrievePlayer(userId);
    if (!found.IsSuccessful()) co_return Found::Error(found.Exception());
    std::vector<ClanMembership> memberships;
    for (const API::Membership& one : found.Value().Memberships) {
        // Filtered before the conversion, because ClanMembership no longer shows whether the
        // player was approved, denied or banned.
        if (one.IsActive()) memberships.push_back(ClansEncoder::ToEntity(one));
    }
    co_return Found::Success(std::move(memberships));
}
ClansCenter::Answer<std::vector<ClanMembershipRequest>> ClansCenter::GetPlayerMembershipRequests(
    std::string userId) const {
    return handler.GetPlayerMembershipRequests(std::move(userId));
}
ClansCenter::Answer<std::vector<ClanSummary>> ClansCenter::GetClanRecommendation(
    ClanRecommendationFilter filter) const {
    return handler.GetClanRecommendation(std::move(filter));
}

}  // namespace Harrowen::Platform
