/*
 * Carries out clan operations as HTTP requests with JSON bodies. Request builds a request below
 * the game's path, and Change does so for changes to an existing clan; Ask sends it and turns
 * every failure into a ClanError; Convert or Confirm then reduces the answer to what the caller
 * needs. GetClanRecommendation uses another host and does these steps itself. Initialize should
 * come first, because it fetches gameClanConfig, from which later results take levels and member
 * limits.
 */
#include "platform/more/clans/ClansHandler.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/base/Uuid.h"
#include "platform/more/clans/ClanError.h"
#include "platform/more/clans/ClansEncoder.h"

namespace Harrowen::Platform::Clans {
namespace {

// Contains none of the phrases in TypeOfReason, so an error without a readable reason becomes a
// ServerError.
constexpr const char* UnknownReason = "Unknown reason";

std::exception_ptr Failure(ClanErrorType error, std::string reason) {
    return std::make_exception_ptr(ClanError(error, std::move(reason)));
}

// Wraps the failure in a task, so that Change and RetrieveClan, which aren't coroutines, can
// return it in place of a request.
template <class T>
Engine::Task<Result<T>> InvalidClan() {
    co_return Result<T>::Error(Failure(ClanErrorType::Forbidden, "Clan has invalid identifier"));
}
// The id becomes a segment of the URL's path. URL normalization resolves "." and "..", so
// clans/../leave would turn into leave and address something other than a clan.
bool IsClanId(const std::string& id) {
    return !id.empty() && id != "." && id != "..";
}

/// Returns a text field of the answer's JSON.
std::string ReasonIn(const PlatformResponse& response, const char* member) {
    // A body that isn't JSON, isn't an object or lacks the text must not hide the original error
    // behind a new one. A reason of "x" is returned as it is, a reason of 5 gives UnknownReason.
    try {
        const Engine::Json body = Engine::ParseJson(response.RawData);
        if (body.is_object() && body.contains(member) && body[member].is_string()) return body[member];
    } catch (const Engine::JsonError&) {
    }
    return UnknownReason;
}

// Finds the kind of error by searching the reason for known phrases, ignoring case. "Player
// reached max clans" gives MaxClansReached, and a reason without a known phrase gives ServerError.
// The first match wins, so put a phrase that contains another one before it.
ClanErrorType TypeOfReason(const std::string& reason, int status) {
    constexpr std::pair<std::string_view, ClanErrorType> known[] = {
        {"a search term was not provided to find a clan", ClanErrorType::InvalidInputData},
        {"doesn't own clan", ClanErrorType::Forbidden},
        {"game was not found", ClanErrorType::AppNotFound},
        {"player was not found", ClanErrorType::UserNotFound},
        {"clan was not found", ClanErrorType::ClanNotFound},
        {"membership was not found", ClanErrorType::MembershipNotFound},
        {"reached max clans", ClanErrorType::MaxClansReached},
        {"reached max members", ClanErrorType::MaxMembersReached},
        {"text index required", ClanErrorType::AppNotFound},
        {"cannot delete membership for player", ClanErrorType::Forbidden},
        {"cannot promote member that is already level", ClanErrorType::MaxLevelReached},
        {"cannot demote member that is already level", ClanErrorType::MinLevelReached},
        {"cannot deny membership that was already approved or denied", ClanErrorType::AlreadyProcessed},
        {"cannot approve membership that was already approved or denied", ClanErrorType::AlreadyProcessed},
        {"cannot deny membership for player", ClanErrorType::Forbidden},
        {"cannot approve membership for player", ClanErrorType::Forbidden},
    };
    for (const auto& [text, type] : known) {
        // Counts only with status 500. With 404, the same reason goes on to the remaining phrases
        // and, if none fits, becomes a ServerError.
        if (text == "text index required" && status != 500) continue;
        if (Engine::FindIgnoringCase(reason, text) != std::string::npos) return type;
    }
    return ClanErrorType::ServerError;
}

/// Returns errors that have nothing to do with clans, such as a refused login. Null for all others.
template <class T>
std::exception_ptr DefaultErrors(const PlatformNetworkResponse<T>& response) {
    // Callers come here only after rejecting the response. If Error isn't set, that was because of
    // missing data, a false Success or, for recommendations, the status; the reason isn't read
    // then.
    if (!response.Error) {
        return Failure(ClanErrorType::ServerError, "An unknown error happened when making a request");
    }
    // The order matters: a 401 is reported as such even if its body can't be decoded, whereas a
    // 400 with such a body ends at the next check and its reason isn't read.
    if (response.StatusCode == 401) return Failure(ClanErrorType::Forbidden, "Unauthorized request to Clans service");
    if (!response.Data && !response.RawData.empty()) {
        return Failure(ClanErrorType::ServerError, "Deserialization exception for request to Clans service");
    }
    if (response.StatusCode == 400) return Failure(ClanErrorType::InvalidInputData, ReasonIn(response, "reason"));
    return nullptr;
}

// T needs a Success member, and an answer in which it is false fails even with status 200. The
// parameters are taken by value because a coroutine doesn't extend the life of what a reference
// refers to, and callers pass temporaries.
template <class T>
Engine::Task<Result<T>> Ask(PlatformNetworking networking, PlatformRequest request) {
    const PlatformNetworkResponse<T> response = co_await networking.SendRequest<T>(std::move(request));
    if (!response.Error && response.Data && response.Data->Success) co_return Result<T>::Success(*response.Data);
    if (const auto failure = DefaultErrors(response)) co_return Result<T>::Error(failure);
    const std::string reason = ReasonIn(response, "reason");
    co_return Result<T>::Error(Failure(TypeOfReason(reason, response.StatusCode), reason));
}

/// Converts the value of a successful answer. Stops if the handler is destroyed, because the conversion may use it.
template <class T, class From>
Engine::Task<Result<T>> Convert(const ClansHandler&, Engine::Task<Result<From>> asked,
                                std::function<T(const From&)> convert) {
    const Result<From> answer = co_await asked;
    // The error is passed on unchanged and convert isn't called, so it can rely on a complete
    // answer.
    if (!answer.IsSuccessful()) co_return Result<T>::Error(answer.Exception());
    co_return Result<T>::Success(convert(answer.Value()));
}

// Drops the answer's fields. JoinClan needs Approved and therefore uses Convert.
Engine::Task<Result<>> Confirm(Engine::Task<Result<API::ChangeResponse>> asked) {
    const Result<API::ChangeResponse> answer = co_await asked;
    if (!answer.IsSuccessful()) co_return Result<>::Error(answer.Exception());
    co_return Result<>::Success();
}

// Shared by CreateClan and UpdateClan. Public sends true for both allowApplication and autoJoin,
// Private sends true and false, and ToPrivacySettings reads both back the same way.
Engine::Json BodyOf(const std::string& playerId, const Clan& clan) {
    return {{"name", clan.Name},
            {"metadata", Engine::ToJson(clan.Metadata)},
            {"ownerPublicID", playerId},
            {"allowApplication", true},
            {"autoJoin", clan.PrivacySettings == PrivacySettings::Public},
            {"region", clan.Region},
            {"description", clan.Description}};
}

Engine::Json MemberAndRequester(const std::string& memberId, const std::string& requesterId) {
    return {{"playerPublicID", memberId}, {"requestorPublicID", requesterId}};
}

}  // namespace

PlatformRequest ClansHandler::Request(std::initializer_list<std::string_view> path, const char* method,
                                      const Engine::Json& body) const {
    // The inner call adds what all requests to this host share, the outer one the rest: games, the
    // game's id, then for example clans and the clan's id.
    PlatformRequest request{ServiceUrl(ServiceUrl(networking.Hosts().ClansHost, {"games", gameId}), path), method};
    if (!body.is_null()) request.Body = Engine::JsonText(body);
    return request;
}

ClansHandler::Answer<API::ChangeResponse> ClansHandler::Change(const std::string& clanId,
                                                               std::initializer_list<std::string_view> path,
                                                               const Engine::Json& body, const char* method) const {
    // An unusable id fails here as Forbidden, before anything is sent.
    if (!IsClanId(clanId)) return InvalidClan<API::ChangeResponse>();
    PlatformRequest request = Request({"clans", clanId}, method, body);
    request.Url = ServiceUrl(request.Url, path);
    return Ask<API::ChangeResponse>(networking, std::move(request));
}

// If the rules can't be fetched, this ends at once and gameClanConfig keeps its former value.
// After that, only the final request for the player decides between success and failure.
ClansHandler::Answer<API::Player> ClansHandler::Initialize(std::string playerId) {
    const Result<API::GetGameConfigResponse> rules = co_await Ask<API::GetGameConfigResponse>(networking, Request({}));
    if (!rules.IsSuccessful()) co_return Result<API::Player>::Error(rules.Exception());
    gameClanConfig = rules.Value().Config;
    const Engine::Json described{{"name", playerId}, {"metadata", Engine::Json::object()}};
    // Continue even after a failure, because the service may already know the player.
    co_await Ask<API::ChangeResponse>(networking, Request({"players", playerId}, "PUT", described));
    co_return co_await RetrievePlayer(playerId);
}

ClansHandler::Answer<API::Player> ClansHandler::RetrievePlayer(std::string playerId) const {
    return Ask<API::Player>(networking, Request({"players", playerId}));
}

ClansHandler::Answer<Clan> ClansHandler::CreateClan(std::string playerId, Clan clan) const {
    // Made before the request because the answer contains no id. An id set by the caller, for
    // example through ClanBuilder, is replaced.
    clan.Id = Engine::NewUuid();
    Engine::Json body = BodyOf(playerId, clan);
    body["publicID"] = clan.Id;
    const Result<API::ChangeResponse> answer =
        co_await Ask<API::ChangeResponse>(networking, Request({"clans"}, "POST", body));
    if (!answer.IsSuccessful()) co_return Result<Clan>::Error(answer.Exception());
    // The answer holds no clan, so the caller's own is returned. Fields that the answer doesn't
    // confirm, such as the roster and the count, are emptied; GetClanById fetches them.
    clan.MaxMembers = gameClanConfig.MaxMembers;
    clan.OwnerID = playerId;
    clan.OwnerName.clear();
    clan.MembershipCount = 0;
    clan.Roster.clear();
    co_return Result<Clan>::Success(std::move(clan));
}

ClansHandler::Answer<> ClansHandler::UpdateClan(std::string playerId, Clan clan) const {
    return Confirm(Change(clan.Id, {}, BodyOf(playerId, clan), "PUT"));
}

ClansHandler::Answer<API::GetClanByIdResponse> ClansHandler::RetrieveClan(const std::string& clanId) const {
    if (!IsClanId(clanId)) return InvalidClan<API::GetClanByIdResponse>();
    return Ask<API::GetClanByIdResponse>(networking, Request({"clans", clanId}));
}

ClansHandler::Answer<Clan> ClansHandler::GetClanById(std::string clanId) const {
    // The lambda uses this after the wait, so the handler must be passed along for Convert to stop
    // in time.
    return Convert<Clan, API::GetClanByIdResponse>(
        *this, RetrieveClan(clanId), [this](const auto& clan) { return ClansEncoder::ToEntity(clan, gameClanConfig); });
}

ClansHandler::Answer<std::vector<ClanSummary>> ClansHandler::SearchClans(std::string name) const {
    PlatformRequest request = Request({"clans", "search"});
    request.QueryParameters = {{"term", name}};
    return Convert<std::vector<ClanSummary>, API::SearchClansResponse>(
        *this, Ask<API::SearchClansResponse>(networking, std::move(request)), [this](const auto& found) {
            std::vector<ClanSummary> clans;
            for (const API::FoundClan& one : found.Clans) {
                clans.push_back(ClansEncoder::ToEntity(one, gameClanConfig));
            }
            return clans;
        });
}

ClansHandler::Answer<JoinClanResult> ClansHandler::JoinClan(std::string playerId, std::string clanId,
                                                            std::string membershipLevel, std::string message) const {
    return Convert<JoinClanResult, API::ChangeResponse>(
        *this,
        Change(clanId, {"memberships", "application"},
               {{"level", membershipLevel}, {"playerPublicID", playerId}, {"message", message}}),
        [](const auto& answer) {
            return answer.Approved ? JoinClanResult::Approved : JoinClanResult::PendingApproval;
        });
}

// Owners and other members leave through different requests, so the player's clans are fetched
// first. The value is true if the player was the owner, which tells ClansCenter to report a change
// of ownership.
ClansHandler::Answer<bool> ClansHandler::LeaveClan(std::string playerId, std::string clanId) const {
    // Change checks this too, but only after the player would have been fetched for nothing.
    if (!IsClanId(clanId)) {
        co_return co_await InvalidClan<bool>();
    }
    const Result<API::Player> player = co_await RetrievePlayer(playerId);
    if (!player.IsSuccessful()) co_return Result<bool>::Error(player.Exception());
    const std::vector<PlayerClanInfo>& owned = player.Value().Clans.Owned;
    const bool isOwner = std::ranges::find(owned, clanId, &PlayerClanInfo::PublicID) != owned.end();
    // An owner's request names no player. Other members remove themselves, so their id is sent as
    // both member and requester.
    const auto left = isOwner ? Confirm(Change(clanId, {"leave"}, {}))
                              : ManageMember(MemberAction::Remove, playerId, clanId, playerId);
    const Result<> answer = co_await left;
    if (!answer.IsSuccessful()) co_return Result<bool>::Error(answer.Exception());
    co_return Result<bool>::Success(isOwner);
}

ClansHandler::Answer<> ClansHandler::ManageMember(MemberAction action, std::string playerId, std::string clanId,
                                                  std::string userId) const {
    const Engine::Json body = MemberAndRequester(userId, playerId);
    switch (action) {
        case MemberAction::Remove:
            return Confirm(Change(clanId, {"memberships", "delete"}, body));
        case MemberAction::Promote:
            return Confirm(Change(clanId, {"memberships", "promote"}, body));
        case MemberAction::Demote:
            return Confirm(Change(clanId, {"memberships", "demote"}, body));
        case MemberAction::Approve:
            return Confirm(Change(clanId, {"memberships", "application", "approve"}, body));
        // Deny is sent after the switch so that every path returns. A new action without its own
        // case would therefore be sent as a denial.
        case MemberAction::Deny:
            break;
    }
    return Confirm(Change(clanId, {"memberships", "application", "deny"}, body));
}

ClansHandler::Answer<> ClansHandler::TransferOwnership(std::string userId, std::string clanId) const {
    return Confirm(Change(clanId, {"transfer-ownership"}, {{"playerPublicID", userId}}));
}

ClansHandler::Answer<std::vector<ClanMembershipRequest>> ClansHandler::GetClanMembershipRequests(
    std::string clanId) const {
    // Applications are part of the clan's answer, so the whole clan is fetched. The lambda copies
    // clanId because the parameter is gone when it runs.
    return Convert<std::vector<ClanMembershipRequest>, API::GetClanByIdResponse>(
        *this, RetrieveClan(clanId), [clanId](const auto& clan) {
            std::vector<ClanMembershipRequest> requests;
            for (const API::RosterMembership& one : clan.Memberships.PendingApplications) {
                requests.push_back(
                    {one.PublicID.empty() ? clanId : one.PublicID, one.Message, one.Player.PublicID, one.Player.Name});
            }
            return requests;
        });
}

ClansHandler::Answer<std::vector<ClanMembershipRequest>> ClansHandler::GetPlayerMembershipRequests(
    std::string playerId) const {
    return Convert<std::vector<ClanMembershipRequest>, API::Player>(
        *this, RetrievePlayer(playerId), [](const auto& player) {
            std::vector<ClanMembershipRequest> requests;
            for (const API::Membership& one : player.Memberships) {
                // The memberships describe only the clan, so the player's id and name come from
                // the top of the answer.
                if (one.IsPending()) requests.push_back({one.Clan.PublicID, one.Message, player.PublicID, player.Name});
            }
            return requests;
        });
}

ClansHandler::Answer<std::vector<ClanSummary>> ClansHandler::GetClanRecommendation(
    ClanRecommendationFilter filter) const {
    constexpr int UsualResults = 20;
    using Clans = Result<std::vector<ClanSummary>>;
    Engine::Json body{{"clanMaxPlayers", gameClanConfig.MaxMembers}};
    if (!filter.Region.empty()) body["region"] = filter.Region;
    if (!filter.Description.empty()) body["description"] = filter.Description;
    // 5 stays 5, while 0 and negative numbers become 20.
    body["size"] = filter.MaxResults > 0 ? filter.MaxResults : UsualResults;
    // Doesn't use Request, because the host differs and the path has clans before games.
    PlatformRequest request{
        ServiceUrl(networking.Hosts().ClanRecommendationHost, {"clans", "games", gameId, "recommend"}), "POST"};
    request.QueryParameters = {{"type", "search"}, {"simulation", "false"}, {"sync", "true"}, {"force", "true"}};
    request.Body = Engine::JsonText(body);
    const PlatformNetworkResponse<API::ClanRecommendationResponse> response =
        co_await networking.SendRequest<API::ClanRecommendationResponse>(std::move(request));
    // The status stands for the Success that this answer lacks. DefaultErrors has priority, so the
    // 404 case applies only to errors it leaves open, and their reason is under "description".
    if (response.StatusCode != 200 || !response.Data) {
        if (const auto failure = DefaultErrors(response)) co_return Clans::Error(failure);
        co_return Clans::Error(
            Failure(response.StatusCode == 404 ? ClanErrorType::AppNotFound : ClanErrorType::ServerError,
                    ReasonIn(response, "description")));
    }
    std::vector<ClanSummary> clans;
    for (const API::RecommendedClan& one : response.Data->Clans) {
        clans.push_back(ClansEncoder::ToEntity(one, gameClanConfig));
    }
    co_return Clans::Success(std::move(clans));
}

}  // namespace Harrowen::Platform::Clans
