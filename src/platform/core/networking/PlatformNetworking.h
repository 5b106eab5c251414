#pragma once

#include <optional>

#include "engine/base/Event.h"
#include "engine/net/WebRequest.h"
#include "platform/core/networking/PlatformServiceHosts.h"
#include "platform/core/telemetry/PlatformMetrics.h"

namespace Harrowen::Platform {

namespace PlatformHeaders {
constexpr const char* SDKVersion = "Harrowen-Platform-SDK-Version";
constexpr const char* BundleId = "Harrowen-Platform-Bundle-Id";
constexpr const char* TenantId = "Harrowen-Platform-Tenant-Id";
constexpr const char* PlayerId = "Harrowen-Platform-Player-Id";
constexpr const char* RuntimePlatform = "Harrowen-Platform-Runtime-Platform";
constexpr const char* PlayerToken = "Harrowen-Platform-Player-Token";
}  // namespace PlatformHeaders

struct PlatformNetworkingOptions {
    int RequestTimeoutInSeconds = 30;
    /// The first retry waits twice as long as this, and the wait doubles with each further retry.
    int ExponentialBackoffRetryIntervalInSeconds = 1;
    int ExponentialBackoffMaxAttempts = 5;
    /// Maximum wait before a retry; 0 for no limit.
    int MaxRetryIntervalInSeconds = 0;
    /// Lets headers of the request replace platform headers, for example to send it on behalf of another account.
    bool OverridePlatformHeaders = false;
    /// Sends the platform headers, including the player's token, even to hosts that don't belong to the platform.
    bool EnablePlatformHeaders = false;
};

struct PlatformRequest {
    std::string Url;
    std::string Method = "GET";
    /// Names and values. They are escaped automatically, and values of the same name are joined by ", ".
    std::vector<std::pair<std::string, std::string>> QueryParameters;
    /// JSON text, or data of the content type given in Headers.
    std::optional<std::string> Body;
    Engine::WebHeaders Headers;
};

/// Answer to a request after its last attempt. StatusCode is an HTTP status, TimedOut, or Refused if the request was
/// invalid and never sent.
struct PlatformResponse {
    static constexpr int Refused = -1, TimedOut = -2;
    int StatusCode = 0;
    /// Empty if the request succeeded.
    std::optional<std::string> Error;
    std::string RawData;
};

/// An answer whose body was read as JSON. If that failed, Data is empty and DeserializationError holds the reason.
template <class T>
struct PlatformNetworkResponse : PlatformResponse {
    std::optional<T> Data;
    std::string DeserializationError;
};

/// Sends requests to the platform's services. Adds headers that identify the player, and retries failures that may be
/// temporary. Any thread may send requests; use everything else only on the main thread.
class PlatformNetworking {
public:
    PlatformNetworking(PlatformServiceHosts hosts, PlatformLogger logger, PlatformNetworkingOptions defaults = {});
    /// Running requests still get their answer, but aren't retried.
    ~PlatformNetworking();
    /// Copies share the headers and options of the original. They can still send after the original was destroyed, but
    /// then don't retry.
    PlatformNetworking(const PlatformNetworking& other) : state(other.state), isOriginal(false) {}
    PlatformNetworking& operator=(const PlatformNetworking&) = delete;

    const PlatformServiceHosts& Hosts() const { return state->hosts; }
    void SetPlatformHeader(const std::string& name, const std::string& value);
    /// Returns the account id of the player for whom requests are sent.
    std::string PlayerId() const { return PlayerOf(*state); }
    /// Records the duration of every attempt from now on.
    void MeasureWith(PlatformMetrics& metrics);

    /// On the main thread, starts the first attempt before it returns, with the current headers. Doesn't retry if the
    /// player has changed in the meantime.
    Engine::Task<PlatformResponse> Send(PlatformRequest request,
                                        std::optional<PlatformNetworkingOptions> options = {}) const;
    /// See PlatformThreading::UseWorld.
    Engine::World::Use UseWorld() const { return state->threading.UseWorld(); }
    /// Use this instead of Send() while the game quits. Blocks until the service has answered, but no longer than
    /// `patience`. Ignores the game's networking options.
    void SendLast(const PlatformRequest& request, Engine::TimeSpan patience) const;
    /// Sends a request and reads the answer's body as JSON.
    template <class T>
    Engine::Task<PlatformNetworkResponse<T>> SendRequest(PlatformRequest request,
                                                         std::optional<PlatformNetworkingOptions> options = {}) const {
        const Engine::World::Use here = UseWorld();
        return Read<T>(Send(std::move(request), options));
    }

private:
    /// Shared with running requests, which still get their answer after this object was destroyed.
    struct State {
        PlatformServiceHosts hosts;
        PlatformLogger logger;
        PlatformNetworkingOptions defaults;
        Engine::OrderedMap<std::string, std::string> headers;
        std::shared_ptr<Histogram> durations;
        Engine::CancelSource end;
        PlatformThreading threading = PlatformThreading();
    };

    template <class T>
    static Engine::Task<PlatformNetworkResponse<T>> Read(Engine::Task<PlatformResponse> sent) {
        PlatformNetworkResponse<T> response;
        static_cast<PlatformResponse&>(response) = co_await sent;
        try {
            response.Data = Engine::FromJson<T>(response.RawData);
        } catch (const Engine::JsonError& error) {
            response.DeserializationError = error.what();
        }
        co_return response;
    }
    static Engine::Task<PlatformResponse> SendAttempts(std::shared_ptr<State> state, PlatformRequest request,
                                                       PlatformNetworkingOptions options);
    static std::string PlayerOf(const State& state);
    static Engine::WebRequest BuildRequest(const State& state, const PlatformRequest& request,
                                           const PlatformNetworkingOptions& options);

    std::shared_ptr<State> state;
    const bool isOriginal = true;
};

}  // namespace Harrowen::Platform
