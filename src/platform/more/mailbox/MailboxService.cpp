/*
 * Requests news and rewards from the mailbox service and turns the answers into Results. Each
 * public method checks its input where needed, builds a request and passes the sending task to a
 * Receive coroutine, which awaits it and converts the answer. Problems found before sending take
 * the same way out through Refuse, so callers handle a single kind of failure. The only state that
 * changes is the table of unanswered claims, which MarkAsClaimed and ReceiveClaimed use together
 * to repeat a claim with its first key.
 */
#include "platform/more/mailbox/MailboxService.h"

#include "engine/base/Text.h"
#include "engine/base/Uuid.h"
#include "platform/core/networking/ServiceAnswer.h"
#include "platform/more/mailbox/MailboxException.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* NoPlayer = "PlayerId is required";
constexpr const char* NoProject =
    "MailboxProjectIdOverride is required. Either provide it in MailboxOptions or ensure tenantId is configured.";

// Text of nothing but whitespace counts as blank, so an id of two spaces is refused like an empty
// one.
bool IsBlank(const std::string& text) {
    return Engine::Trim(text).empty();
}

// All failures pass through here, which logs each one and wraps it in a MailboxException. The
// status stays empty for problems that are found without a request.
template <class T>
Result<T> Fail(const PlatformLogger& logger, const std::string& message, std::optional<int> status = {}) {
    logger.LogError("Mailbox error: " + message);
    return Result<T>::Error(std::make_exception_ptr(MailboxException(message, status)));
}
// Call this only if response.Error is set, because it is dereferenced unchecked.
template <class T>
Result<T> Fail(const PlatformLogger& logger, const PlatformResponse& response) {
    return Fail<T>(logger, "HTTP " + std::to_string(response.StatusCode) + ", Error: " + *response.Error,
                   response.StatusCode);
}
// Gives a refusal the same task type as a real request. Logger and message are taken by value, so
// the coroutine doesn't depend on the caller's variables.
template <class T>
Engine::Task<Result<T>> Refuse(PlatformLogger logger, std::string message) {
    co_return Fail<T>(logger, message);
}

/// Removes the null entries that the service's lists may contain.
template <class T>
std::vector<T> WithoutGaps(const std::vector<std::optional<T>>& list) {
    std::vector<T> whole;
    for (const std::optional<T>& one : list) {
        if (one) whole.push_back(*one);
    }
    return whole;
}

using MailList = std::vector<std::optional<Mail>>;

/// Answer with the player's rewards, or with those that were added.
struct ClaimList {
    std::vector<std::optional<Claim>> claims;
    // Both names fill the same list, so ReceiveClaims can serve GetClaims and AddClaim alike.
    void Describe(Engine::Fields& fields) { fields("claims", claims)("successfulClaims", claims); }
};

struct ClaimResponse {
    std::optional<std::string> message;
    bool success = false;
    void Describe(Engine::Fields& fields) { fields("message", message)("success", success); }
};

Engine::Task<Result<MailsResponse>> ReceiveMails(PlatformLogger logger,
                                                 Engine::Task<PlatformNetworkResponse<MailList>> sent) {
    const PlatformNetworkResponse<MailList> response = co_await sent;
    if (response.Error) co_return Fail<MailsResponse>(logger, response);
    // An answer without data counts as an empty list, not as a failure.
    co_return Result<MailsResponse>::Success({WithoutGaps(response.Data.value_or(MailList()))});
}

Engine::Task<Result<ClaimsResponse>> ReceiveClaims(PlatformLogger logger,
                                                   Engine::Task<PlatformNetworkResponse<ClaimList>> sent) {
    const PlatformNetworkResponse<ClaimList> response = co_await sent;
    if (response.Error) co_return Fail<ClaimsResponse>(logger, response);
    co_return Result<ClaimsResponse>::Success({WithoutGaps(response.Data.value_or(ClaimList()).claims)});
}

/// Returns true if the service has decided against the request. Busy services and expired logins say nothing about it.
bool IsFinalRefusal(int status) {
    constexpr int Unauthorized = 401, RequestTimeout = 408, TooManyRequests = 429;
    return status >= 400 && status < 500 && status != Unauthorized && status != RequestTimeout &&
           status != TooManyRequests;
}

// Finishes a claim and decides whether its key must be kept. The table is a shared pointer, so it
// still exists if the MailboxService is gone when the answer arrives.
Engine::Task<Result<>> ReceiveClaimed(PlatformLogger logger, Engine::Task<PlatformNetworkResponse<ClaimResponse>> sent,
                                      std::shared_ptr<std::map<std::string, std::string>> unanswered,
                                      std::string claimId, std::string key) {
    const PlatformNetworkResponse<ClaimResponse> response = co_await sent;
    const bool hasAnswer = !response.Error && response.Data;
    // This must come before the returns below, as each of them ends the coroutine. A 503 or a 200
    // without data keeps the key for the next attempt, while a 404 drops it. An answer with
    // success set to false also drops it. If another call has stored a key for this claim
    // meanwhile, emplace leaves that one in place.
    if (!hasAnswer && !IsFinalRefusal(response.StatusCode)) unanswered->emplace(claimId, key);
    if (response.Error) co_return Fail<void>(logger, response);
    if (!response.Data) co_return Fail<void>(logger, "Claim response data is null");
    if (!response.Data->success) {
        co_return Fail<void>(logger, response.Data->message.value_or("Claim was not successful"));
    }
    co_return Result<>::Success();
}

}  // namespace

// The override wins over the tenant id if it isn't empty. If both are empty, so is project, and
// MarkAsClaimed and AddClaim refuse with NoProject. Build number, platform and region are read
// once here, whereas the methods ask for the player id at each call.
MailboxService::MailboxService(const PlatformNetworking& networking, const PlatformLogger& logger,
                               const PlatformIdentification& identification, const PlatformDeviceInfo& deviceInfo,
                               MailboxOptions options)
    : networking(networking),
      logger(logger.Extend("[Mailbox]")),
      project(options.MailboxProjectIdOverride.empty() ? identification.TenantId() : options.MailboxProjectIdOverride),
      buildNumber(identification.GameBuildNumber()),
      isAndroid(deviceInfo.System().Platform == PlatformType::Android),
      region(deviceInfo.Region()) {}

// Leaves query, headers and body empty for the caller to fill in. The path's views are needed only
// during this call, since the URL is built at once.
PlatformRequest MailboxService::RequestFor(std::string method, std::initializer_list<std::string_view> path) const {
    return {ServiceUrl(networking.Hosts().MailboxHost, path), std::move(method), {}, {}, {}};
}

// News doesn't require a player, so unlike in the other methods the player id is sent without a
// check.
Engine::Task<Result<MailsResponse>> MailboxService::GetMails() const {
    PlatformRequest request = RequestFor("GET", {"public", project, "news"});
    // The service knows only these two platforms.
    request.QueryParameters = {{"player", networking.PlayerId()},
                               {"platform", isAndroid ? "android" : "ios"},
                               {"region", region.CountryCode},
                               {"language", region.LanguageCode},
                               {"build_number", buildNumber}};
    return ReceiveMails(logger, networking.SendRequest<MailList>(std::move(request)));
}

Engine::Task<Result<ClaimsResponse>> MailboxService::GetClaims() const {
    const std::string player = networking.PlayerId();
    if (IsBlank(player)) return Refuse<ClaimsResponse>(logger, NoPlayer);
    return ReceiveClaims(
        logger, networking.SendRequest<ClaimList>(RequestFor("GET", {"games", project, "players", player, "claims"})));
}

// The checks come before the key is taken out of the table, so a refused call can't lose the key
// of an earlier attempt.
Engine::Task<Result<>> MailboxService::MarkAsClaimed(const std::string& claimId) const {
    const std::string player = networking.PlayerId();
    if (IsBlank(claimId)) return Refuse<void>(logger, "Claim ID cannot be null or empty");
    if (IsBlank(player)) return Refuse<void>(logger, NoPlayer);
    if (IsBlank(project)) return Refuse<void>(logger, NoProject);
    // Only a claim that got no answer is repeated with its key. Any other is a new one, which the service may refuse.
    const auto repeated = unanswered->extract(claimId);
    // The key is out of the table while the request runs, and ReceiveClaimed puts it back if again
    // no answer comes. Without a stored key, the claim starts with a new one.
    const std::string key = repeated ? repeated.mapped() : Engine::NewUuid();
    PlatformRequest request = RequestFor("PUT", {"games", project, "players", player, "claims", claimId, "claim"});
    request.Headers = {{"Idempotency-Key", key}};
    return ReceiveClaimed(logger, networking.SendRequest<ClaimResponse>(std::move(request)), unanswered, claimId, key);
}

Engine::Task<Result<ClaimsResponse>> MailboxService::AddClaim(const std::string& message, const Resources& resources,
                                                              const std::string& sourceName,
                                                              const std::string& sourceId) const {
    const std::string player = networking.PlayerId();
    // Reports the first blank value in this order, so a call without message and source name gets
    // only "Message is required".
    for (const auto& [value, problem] : {std::pair(message, "Message is required"),
                                         {sourceName, "Source name is required"},
                                         {sourceId, "Source ID is required"},
                                         {player, NoPlayer},
                                         {project, NoProject}}) {
        if (IsBlank(value)) return Refuse<ClaimsResponse>(logger, problem);
    }
    const Engine::Json body{{"claim", {{"message", message}, {"resources", Engine::ToJson(resources)}}},
                            {"source", {{"name", sourceName}, {"id", sourceId}}}};
    const std::string url =
        ServiceUrl(networking.Hosts().MailboxHost, {"v2", "games", project, "players", player, "claims"});
    return ReceiveClaims(logger, networking.SendRequest<ClaimList>(CountedOnce(url, body)));
}

}  // namespace Harrowen::Platform
