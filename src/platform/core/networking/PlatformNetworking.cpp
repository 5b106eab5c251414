#include "platform/core/networking/PlatformNetworking.h"

#include <algorithm>
#include <cstring>
#include <thread>

#include "engine/base/EnumNames.h"
#include "engine/base/Format.h"
#include "engine/net/WebAddress.h"

namespace Harrowen::Platform {
namespace {

bool SameHeader(const std::string& a, const std::string& b) {
    return strcasecmp(a.c_str(), b.c_str()) == 0;
}

/// Returns the seconds to wait after the given attempt, counted from 1.
int RetryDelay(const PlatformNetworkingOptions& options, int attempt) {
    int64_t delay = int64_t(std::max(options.ExponentialBackoffRetryIntervalInSeconds, 0)) << std::min(attempt, 31);
    int64_t longest = options.MaxRetryIntervalInSeconds > 0 ? options.MaxRetryIntervalInSeconds : INT32_MAX / 1000;
    return int(std::min(delay, longest));
}

PlatformResponse ResponseOf(const Engine::WebResponse& answer) {
    PlatformResponse response{answer.timedOut ? PlatformResponse::TimedOut : answer.status, std::nullopt, answer.body};
    if (!answer.Ok()) {
        response.Error = answer.timedOut ? "Request timeout" : Engine::EnumName(answer.result);
    } else if (answer.status < 200 || answer.status >= 300) {
        response.Error = Engine::EnumName(Engine::WebResult::ProtocolError);
    }
    return response;
}

bool IsKnownMethod(const std::string& method) {
    constexpr std::string_view Methods[] = {"GET", "POST", "PATCH", "PUT", "DELETE"};
    return std::ranges::count(Methods, method) > 0;
}

/// Returns the reason not to retry the request. Null if a retry may succeed.
const char* WhyNotToRetry(const PlatformResponse& response, bool wasLastAttempt) {
    if (!response.Error) return "Request succeeded.";
    if (response.StatusCode == PlatformResponse::TimedOut) return "Request timed out.";
    if (response.StatusCode >= 400 && response.StatusCode < 500) {
        return "Request failed with status code in the 400 range.";
    }
    if (response.StatusCode >= 300 && response.StatusCode < 400) return "Request was redirected.";
    return wasLastAttempt ? "Reached maximum number of retry attempts." : nullptr;
}

}  // namespace

PlatformNetworking::PlatformNetworking(PlatformServiceHosts hosts, PlatformLogger logger,
                                       PlatformNetworkingOptions defaults)
    : state(new State{std::move(hosts), std::move(logger), defaults, {}, {}, {}}) {}

PlatformNetworking::~PlatformNetworking() {
    if (isOriginal) state->end.Cancel();
}

void PlatformNetworking::SetPlatformHeader(const std::string& name, const std::string& value) {
    state->headers[name] = value;
}

void PlatformNetworking::MeasureWith(PlatformMetrics& metrics) {
    state->durations = metrics.CreateHistogram("harrowen.platform.sdk.networking.request_duration",
                                               "the duration of the networking requests in milliseconds", "ms");
}

Engine::Task<PlatformResponse> PlatformNetworking::Send(PlatformRequest request,
                                                        std::optional<PlatformNetworkingOptions> options) const {
    const Engine::World::Use here = UseWorld();
    return state->threading.StartOnMainThread(
        [state = state, request = std::move(request), chosen = options.value_or(state->defaults)]() mutable {
            return SendAttempts(std::move(state), std::move(request), chosen);
        });
}

void PlatformNetworking::SendLast(const PlatformRequest& request, Engine::TimeSpan patience) const {
    if (Engine::HostOfUrl(request.Url).empty()) return;
    Engine::WebRequest web = BuildRequest(*state, request, PlatformNetworkingOptions());
    web.timeout = patience;
    const auto sent = web.Send();
    const auto end =
        std::chrono::steady_clock::now() + std::chrono::milliseconds(int64_t(patience.TotalMilliseconds()));
    while (!sent.Done() && std::chrono::steady_clock::now() < end) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
}

Engine::Task<PlatformResponse> PlatformNetworking::SendAttempts(std::shared_ptr<State> state, PlatformRequest request,
                                                                PlatformNetworkingOptions options) {
    if (request.Method == "GET" && request.Body) {
        co_return PlatformResponse{PlatformResponse::Refused, "GET method does not allow payload", {}};
    }
    if (!IsKnownMethod(request.Method)) {
        co_return PlatformResponse{PlatformResponse::Refused, "Invalid HTTP method", {}};
    }
    if (Engine::HostOfUrl(request.Url).empty()) {
        co_return PlatformResponse{PlatformResponse::Refused, "The service has no address", {}};
    }
    // The bodies of these requests contain account tokens, so they may only go to a trusted address.
    const bool isForAccounts = Engine::HostOfUrl(request.Url) == Engine::HostOfUrl(state->hosts.AuthenticationHost);
    if (isForAccounts && !state->hosts.MayKnowPlayer(request.Url)) {
        co_return PlatformResponse{
            PlatformResponse::Refused, "The service needs an https address, because the request contains tokens", {}};
    }
    const Engine::CancelToken end = state->end.Token();
    const std::string player = PlayerOf(*state);
    for (int attempt = 1;; ++attempt) {
        Engine::WebRequest web = BuildRequest(*state, request, options);
        const std::string place = web.url.substr(0, web.url.find('?'));  // without the query, which may contain tokens
        state->logger.LogDebug("Performing web request", {{"method", web.method},
                                                          {"url", place},
                                                          {"current_attempt", attempt},
                                                          {"max_attempts", options.ExponentialBackoffMaxAttempts}});
        const double start = Engine::World::Current().Time().RealSinceStart();
        const Engine::WebResponse answer = co_await web.Send();
        const double milliseconds = (Engine::World::Current().Time().RealSinceStart() - start) * 1000;
        const PlatformResponse response = ResponseOf(answer);
        MetricTags outcome{{"method", web.method},
                           {"status_code", std::to_string(answer.status)},
                           {"success", response.Error ? "False" : "True"}};
        LogFields fields(outcome.begin(), outcome.end());
        fields["url"] = place;
        state->logger.LogDebug(Engine::Format("Request took {0}ms", milliseconds), fields);
        const std::string host = Engine::HostOfUrl(web.url);
        if (state->durations && host != Engine::HostOfUrl(state->hosts.TelemetryHost)) {
            outcome["service_host"] = host;
            state->durations->Observe(milliseconds, outcome);
        }

        if (response.Error) {
            LogFields details = fields;
            details["error"] = answer.error;
            state->logger.LogDebug("Request failed", details);
        }
        if (const char* reason = WhyNotToRetry(response, attempt >= options.ExponentialBackoffMaxAttempts)) {
            state->logger.LogDebug(std::string(reason) + " Will not retry.", fields);
            co_return response;
        }
        if (end.Cancelled()) co_return response;
        const int delay = RetryDelay(options, attempt);
        state->logger.LogDebug("Will retry request after " + std::to_string(delay) + " seconds", fields);
        try {
            co_await Engine::DelayScaled(Engine::TimeSpan::FromSeconds(delay), end);
        } catch (const Engine::TaskCancelled&) {
            co_return response;
        }
        if (!player.empty() && PlayerOf(*state) != player) co_return response;
        state->logger.LogDebug("Retrying request", fields);
    }
}

std::string PlatformNetworking::PlayerOf(const State& state) {
    const std::string* player = state.headers.Find(PlatformHeaders::PlayerId);
    return player ? *player : "";
}

Engine::WebRequest PlatformNetworking::BuildRequest(const State& state, const PlatformRequest& request,
                                                    const PlatformNetworkingOptions& options) {
    Engine::WebRequest web{.url = request.Url,
                           .method = request.Method,
                           .headers = {{"Content-Type", "application/json; charset=UTF-8"}},
                           .body = request.Body.value_or(""),
                           .timeout = Engine::TimeSpan::FromSeconds(options.RequestTimeoutInSeconds)};
    Engine::OrderedMap<std::string, std::string> query;
    for (const auto& [name, value] : request.QueryParameters) {
        query[name] = query.contains(name) ? query[name] + ", " + value : value;
    }
    char separator = request.Url.find('?') == request.Url.npos ? '?' : '&';
    for (auto parameter = query.end(); parameter != query.begin(); separator = '&') {
        --parameter;
        web.url += separator + Engine::EscapeUrl(parameter->first) + "=" + Engine::EscapeUrl(parameter->second);
    }
    const bool isPlatformHost = options.EnablePlatformHeaders || state.hosts.MayKnowPlayer(request.Url);
    if (isPlatformHost) {
        for (const auto& [name, value] : state.headers) web.headers.emplace_back(name, value);
    }
    for (const auto& [name, value] : request.Headers) {
        bool isPlatformHeader = false;
        for (const char* own :
             {PlatformHeaders::SDKVersion, PlatformHeaders::BundleId, PlatformHeaders::TenantId,
              PlatformHeaders::PlayerId, PlatformHeaders::RuntimePlatform, PlatformHeaders::PlayerToken}) {
            isPlatformHeader = isPlatformHeader || SameHeader(name, own);
        }
        if (!isPlatformHeader || (isPlatformHost && options.OverridePlatformHeaders)) {
            web.headers.emplace_back(name, value);  // replaces an earlier header of the same name
        } else {
            state.logger.LogWarning("Platform default header '" + name + "' cannot be overwritten.");
        }
    }
    return web;
}

}  // namespace Harrowen::Platform
