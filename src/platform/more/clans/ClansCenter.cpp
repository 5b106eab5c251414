#include "platform/more/clans/ClansCenter.h"

#include "platform/more/clans/ClanError.h"
#include "platform/more/clans/ClansEncoder.h"

namespace Harrowen::Platform {

using namespace Clans;

/// Stays until all answers are there.
struct ClansCenter::State {
    /// Null once the centre has ended; then nothing more is asked.
    ClansCenter* center;
    const PlatformAccountManager& accounts;
    const PlatformIdentification& identification;
    const std::string gameId;
    const PlatformLogger logger;
    const ClansOptions options;
    const ClansAnalytics analytics;
    ClansHandler handler;
    ClansPlayer player;
    /// Initialize was asked for and hasn't failed since.
    bool isWanted = false;
    bool isSynchronizing = false;

    const std::string& PlayerId() const { return identification.Player().AccountId(); }
};

namespace {

/// Counts how it ended, then lets the caller hear. The state holds what the request needs.
template <class T, class State>
Engine::Task<Result<T>> Reported(std::shared_ptr<State> state, Engine::Task<Result<T>> asked, const char* event,
                                 AnalyticsParameters parameters) {
    const Result<T> result = co_await asked;
    const Result<> outcome = result.IsSuccessful() ? Result<>::Success() : Result<>::Error(result.Exception());
    state->analytics.Report(event, std::move(parameters), outcome);
    co_return result;
}

/// The same for what isn't counted.
template <class T, class State>
Engine::Task<Result<T>> Kept(std::shared_ptr<State> state, Engine::Task<Result<T>> asked) {
    const std::shared_ptr<State> kept = std::move(state);
    co_return co_await asked;
}

AnalyticsParameters ParametersOf(const std::string& gameId, const std::string& playerId, const std::string& clanId,
                                 const Clan& clan) {
    return {{"tenantId", gameId},
            {"clanId", clanId},
            {"clanName", clan.Name},
            {"ownerId", playerId},
            {"privacySettings", std::string(Engine::EnumName(clan.PrivacySettings))},
            {"placement", ""}};
}

template <class State>
Engine::Task<Result<Clan>> Create(std::shared_ptr<State> state, Clan clan) {
    const std::string playerId = state->PlayerId();
    const auto asked = state->handler.CreateClan(playerId, clan);
    const Result<Clan> created = co_await asked;
    const Result<> outcome = created.IsSuccessful() ? Result<>::Success() : Result<>::Error(created.Exception());
    state->analytics.Report("ClanCreated", ParametersOf(state->gameId, playerId, created.Value().Id, clan), outcome);
    co_return created;
}

template <class State>
Engine::Task<Result<>> Leave(std::shared_ptr<State> state, std::string clanId) {
    const std::string playerId = state->PlayerId();
    const auto asked = state->handler.LeaveClan(playerId, clanId);
    const Result<bool> left = co_await asked;
    const Result<> outcome = left.IsSuccessful() ? Result<>::Success() : Result<>::Error(left.Exception());
    const AnalyticsParameters clan{{"tenantId", state->gameId}, {"clanId", clanId}, {"clanName", ""}};
    AnalyticsParameters parameters = clan;
    parameters["playerId"] = playerId;
    state->analytics.Report("MemberLeftClan", parameters, outcome);
    if (left.Value()) {
        parameters = clan;
        parameters["currentOwnerId"] = "";  // the service chooses him
        parameters["previousOwnerId"] = playerId;
        state->analytics.Report("ClanOwnershipTransferred", parameters, outcome);
    }
    co_return outcome;
}

template <class State>
Engine::Task<Result<std::vector<ClanMembership>>> Memberships(std::shared_ptr<State> state, std::string userId) {
    using Found = Result<std::vector<ClanMembership>>;
    const auto asked = state->handler.RetrievePlayer(userId);
    const Result<API::Player> player = co_await asked;
    if (!player.IsSuccessful()) co_return Found::Error(player.Exception());
    std::vector<ClanMembership> memberships;
    for (const API::Membership& one : player.Value().Memberships) {
        if (one.IsActive()) memberships.push_back(ClansEncoder::ToEntity(one));
    }
    co_return Found::Success(std::move(memberships));
}

/// Of all clans that he is in, each once.
AnalyticsParameters ParametersOf(const std::string& gameId, const std::string& playerId, const API::PlayerClans& in) {
    Engine::OrderedMap<std::string, std::string> names;
    for (const auto* clans : {&in.Approved, &in.Owned}) {
        for (const PlayerClanInfo& clan : *clans) {
            if (!names.contains(clan.PublicID)) names[clan.PublicID] = clan.Name;
        }
    }
    std::string clanIds, clanNames;
    for (const auto& [id, name] : names) {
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

/// Says what the game can't do without it.
ClanError InitializationError(const ClanError& error) {
    return {error.Error,
            "failed initializing clans from backend service. Please, check your internet connection, required for "
            "initializing Clans: " +
                error.Reason};
}

}  // namespace

ClansCenter::ClansCenter(std::shared_ptr<IAnalytics> analytics, const PlatformNetworking& networking,
                         PlatformAccountManager& accounts, const PlatformIdentification& identification,
                         const PlatformLogger& logger, ClansOptions options)
    : state(new State{.center = this,
                      .accounts = accounts,
                      .identification = identification,
                      .gameId = identification.TenantId(),
                      .logger = logger.Extend("[Clans]"),
                      .options = std::move(options),
                      .analytics = ClansAnalytics(std::move(analytics)),
                      .handler = ClansHandler(networking, identification.TenantId()),
                      .player = {}}) {
    logins = accounts.OnAuthenticated().Subscribe([this] { Synchronize(state); });
    Initialize();
}

ClansCenter::~ClansCenter() {
    state->center = nullptr;
}

bool ClansCenter::IsInitialized() const {
    return !state->player.PublicID.empty();
}
const ClansPlayer& ClansCenter::Player() const {
    return state->player;
}
const GameClanConfig& ClansCenter::Config() const {
    return state->handler.Config();
}

Result<> ClansCenter::Initialize() {
    if (state->isWanted) {
        state->logger.LogError("Ignoring request to initialize Clans because it was already requested before");
        return Result<>::Error(std::make_exception_ptr(ClanError(ClanErrorType::InitializationAlreadyTriggered,
                                                                 "Clans SDK initialization can only be triggered "
                                                                 "once.")));
    }
    state->isWanted = true;
    if (state->accounts.Status() == AuthenticationStatus::Authenticated) Synchronize(state);
    return Result<>::Success();
}

Engine::Task<> ClansCenter::Synchronize(std::shared_ptr<State> state) {
    if (state->isSynchronizing) co_return;
    state->isSynchronizing = true;
    while (state->center && state->player.PublicID != state->PlayerId()) {
        const std::string playerId = state->PlayerId();
        state->player = {};  // nobody may take him for the new one
        state->isWanted = true;
        const auto asked = state->handler.Initialize(playerId);
        const Result<API::Player> found = co_await asked;
        if (!state->center) co_return;
        if (state->PlayerId() != playerId) continue;

        const Result<> outcome = found.IsSuccessful() ? Result<>::Success() : Result<>::Error(found.Exception());
        state->analytics.Report("PlayerSync", ParametersOf(state->gameId, playerId, found.Value().Clans), outcome);
        if (!found.IsSuccessful()) {
            state->isWanted = state->isSynchronizing = false;
            const ClanError error = InitializationError(ErrorOf(found.Exception()));
            state->logger.LogError(
                "Failed to initialize the Clans service because the clans service could not create/retrieve player: " +
                std::string(error.what()));
            if (state->options.Initialized) state->options.Initialized(nullptr, std::make_exception_ptr(error));
            co_return;
        }
        state->player = ClansEncoder::ToEntity(found.Value());
        state->player.PublicID = playerId;
        state->logger.LogInfo("Clans service was successfully initialized");
        state->isSynchronizing = false;  // before the game, which may throw or change the player
        if (state->options.Initialized) state->options.Initialized(state->center, nullptr);
        co_return;
    }
    state->isSynchronizing = false;
}

ClansCenter::Answer<Clan> ClansCenter::CreateClan(Clan clan) const {
    return Create(state, std::move(clan));
}

ClansCenter::Answer<> ClansCenter::UpdateClan(Clan clan) const {
    const std::string& playerId = state->PlayerId();
    return Reported(state, state->handler.UpdateClan(playerId, clan), "ClanUpdated",
                    ParametersOf(state->gameId, clan.OwnerID, clan.Id, clan));
}

ClansCenter::Answer<Clan> ClansCenter::GetClanById(std::string clanId) const {
    return Kept(state, state->handler.GetClanById(std::move(clanId)));
}

ClansCenter::Answer<std::vector<ClanSummary>> ClansCenter::SearchClans(ClanQuery query) const {
    return Kept(state, state->handler.SearchClans(std::move(query.Name)));
}

ClansCenter::Answer<JoinClanResult> ClansCenter::JoinClan(std::string clanId, std::string membershipLevel,
                                                          std::string message) const {
    const std::string& playerId = state->PlayerId();
    return Reported(state, state->handler.JoinClan(playerId, clanId, membershipLevel, message), "MembershipRequested",
                    {{"tenantId", state->gameId},
                     {"clanId", clanId},
                     {"clanName", ""},
                     {"playerId", playerId},
                     {"membershipLevel", membershipLevel},
                     {"message", message}});
}

ClansCenter::Answer<> ClansCenter::LeaveClan(std::string clanId) const {
    return Leave(state, std::move(clanId));
}

ClansCenter::Answer<> ClansCenter::Manage(MemberAction action, const char* event, std::string clanId,
                                          std::string userId) const {
    const std::string& playerId = state->PlayerId();
    AnalyticsParameters parameters{{"tenantId", state->gameId},
                                   {"clanId", clanId},
                                   {"clanName", ""},
                                   {"playerId", userId},
                                   {"requesterId", playerId}};
    if (action == MemberAction::Promote || action == MemberAction::Demote) {
        parameters["currentLevel"] = parameters["previousLevel"] = "";  // the service doesn't tell
    }
    return Reported(state, state->handler.ManageMember(action, playerId, clanId, userId), event, std::move(parameters));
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
    return Reported(state, state->handler.TransferOwnership(userId, clanId), "ClanOwnershipTransferred",
                    {{"tenantId", state->gameId},
                     {"clanId", clanId},
                     {"clanName", ""},
                     {"currentOwnerId", userId},
                     {"previousOwnerId", state->PlayerId()}});
}

ClansCenter::Answer<std::vector<ClanMembershipRequest>> ClansCenter::GetClanMembershipRequests(
    std::string clanId) const {
    return Kept(state, state->handler.GetClanMembershipRequests(std::move(clanId)));
}
ClansCenter::Answer<std::vector<ClanMembership>> ClansCenter::GetPlayerMemberships(std::string userId) const {
    return Memberships(state, std::move(userId));
}
ClansCenter::Answer<std::vector<ClanMembershipRequest>> ClansCenter::GetPlayerMembershipRequests(
    std::string userId) const {
    return Kept(state, state->handler.GetPlayerMembershipRequests(std::move(userId)));
}
ClansCenter::Answer<std::vector<ClanSummary>> ClansCenter::GetClanRecommendation(
    ClanRecommendationFilter filter) const {
    return Kept(state, state->handler.GetClanRecommendation(std::move(filter)));
}

}  // namespace Harrowen::Platform
