/*
 * Turns leaderboard queries and score uploads into HTTP requests, and the answers into Results.
 * The public methods build the whole request at once and hand it to the Read or Write coroutine,
 * which waits for the login, sends it and checks the status. Any status but 200 becomes a
 * LeaderboardException inside the Result. Both coroutines take their parameters by value, so a
 * waiting request doesn't refer to the caller's query or strings.
 */
#include "platform/more/leaderboards/OstrelApi.h"

#include "platform/more/leaderboards/LeaderboardException.h"

namespace Harrowen::Platform::Leaderboards {
namespace {

struct OstrelUpsertScoreResponse {
    EntityUpdate entityUpdate;
    void Describe(Engine::Fields& fields) { fields("entityUpdate", entityUpdate); }
};

// Wraps the exception instead of throwing it, so that it can be carried by a Result. For status
// 400, the deserialization error is left out.
template <class T>
std::exception_ptr FailureOf(const PlatformNetworkResponse<T>& response, const std::string& reason = {}) {
    const std::string cause = response.StatusCode == 400 ? "" : response.DeserializationError;
    return std::make_exception_ptr(
        LeaderboardException(response.StatusCode, reason + response.Error.value_or(""), cause));
}

Engine::Task<Result<std::vector<StoredEntity>>> Read(PlatformNetworking networking, Engine::Task<> authenticated,
                                                     PlatformRequest request) {
    using Found = Result<std::vector<StoredEntity>>;
    co_await authenticated;
    const PlatformNetworkResponse<OstrelResponse> response =
        co_await networking.SendRequest<OstrelResponse>(std::move(request));
    // Without readable data, an empty answer takes its place, so the reason can be used below
    // without another check.
    const OstrelResponse answer = response.Data.value_or(OstrelResponse());
    if (response.StatusCode != 200) co_return Found::Error(FailureOf(response, answer.reason + "\n"));
    co_return Found::Success(answer.members);
}

Engine::Task<Result<EntityUpdate>> Write(PlatformNetworking networking, Engine::Task<> authenticated,
                                         PlatformRequest request) {
    co_await authenticated;
    const PlatformNetworkResponse<OstrelUpsertScoreResponse> response =
        co_await networking.SendRequest<OstrelUpsertScoreResponse>(std::move(request));
    if (response.StatusCode != 200) co_return Result<EntityUpdate>::Error(FailureOf(response));
    co_return Result<EntityUpdate>::Success(response.Data.value_or(OstrelUpsertScoreResponse()).entityUpdate);
}

// The ids "a" and "b" become "a,b". An empty list gives an empty text.
std::string Joined(const std::vector<std::string>& ids) {
    std::string text;
    for (const std::string& id : ids) text += (text.empty() ? "" : ",") + id;
    return text;
}

}  // namespace

// Uses the message only for a status without a case of its own, such as 503. The others get a
// fixed text.
std::string LeaderboardException::MessageOf(int statusCode, const std::string& message) {
    switch (statusCode) {
        case 400:
            return "bad request";
        case 401:
            return "unauthorized access";
        case NotFound:
            return "success on communication, but no entity was found";
        case 500:
            return "internal server error";
    }
    return "unknown error\n" + message;
}

// MembersAroundMember needs at least one entity id, since at(0) throws std::out_of_range for an
// empty list. Further ids are ignored there.
PlatformRequest OstrelApi::RequestFor(const LeaderboardQuery& query) const {
    const std::string& host = networking.Hosts().LeaderboardsHost;
    const std::string& id = query.leaderboardId;
    const std::string pageSize = std::to_string(query.pageSize);
    switch (query.kind) {
        case QueryKind::TopNMembers:
            return {ServiceUrl(host, {"l", id, "top", "1"}), "GET", {{"pageSize", pageSize}}};
        case QueryKind::MembersAroundMember:
            return {ServiceUrl(host, {"l", id, "members", query.entityIds.at(0), "around"}),
                    "GET",
                    {{"pageSize", pageSize}}};
        case QueryKind::MemberScoreAndRank:
        case QueryKind::MultipleMembersScoreAndRank:
            break;
    }
    // One member is requested like several, as a list with a single id. pageSize has no effect on
    // these two kinds.
    return {ServiceUrl(host, {"l", id, "members"}), "GET", {{"ids", Joined(query.entityIds)}}};
}

Engine::Task<Result<std::vector<StoredEntity>>> OstrelApi::Fetch(const LeaderboardQuery& query) const {
    return Read(networking, authenticated, RequestFor(query));
}

Engine::Task<Result<EntityUpdate>> OstrelApi::UpsertScore(const std::string& leaderboardId, const std::string& entityId,
                                                          int64_t score, int32_t scoreTtlInSeconds) const {
    PlatformRequest request{
        ServiceUrl(networking.Hosts().LeaderboardsHost, {"l", leaderboardId, "members", entityId, "score"}), "PUT"};
    request.Body = Engine::JsonText({{"score", score}});
    // A lifetime of 3600 is sent as scoreTTL=3600. For -1 the parameter is left out.
    if (scoreTtlInSeconds != -1) request.QueryParameters = {{"scoreTTL", std::to_string(scoreTtlInSeconds)}};
    return Write(networking, authenticated, std::move(request));
}

}  // namespace Harrowen::Platform::Leaderboards
