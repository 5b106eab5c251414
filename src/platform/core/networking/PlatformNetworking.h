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
    /// The first wait is twice as long, every further one twice the one before.
    int ExponentialBackoffRetryIntervalInSeconds = 1;
    int ExponentialBackoffMaxAttempts = 5;
    /// The longest wait; 0 means no limit.
    int MaxRetryIntervalInSeconds = 0;
    /// The request's own headers may replace platform headers, as when it speaks for another account.
    bool OverridePlatformHeaders = false;
    /// Sends the platform headers also to hosts that are none of the services.
    bool EnablePlatformHeaders = false;
};

struct PlatformRequest {
    std::string Url;
    std::string Method = "GET";
    /// Names and values, escaped on the way; the last one goes out first. Several values of one name go out as one,
    /// joined by ", ".
    std::vector<std::pair<std::string, std::string>> QueryParameters;
    /// JSON text, or bytes of the content type that the headers name.
    std::optional<std::string> Body;
    Engine::WebHeaders Headers;
};

/// The answer to a request that is not tried again.
struct PlatformResponse {
    static constexpr int Refused = -1, TimedOut = -2;
    int StatusCode = 0;
    /// None after success.
    std::optional<std::string> Error;
    std::string RawData;
};

/// The same with the body read; Data is none when it can't be, and DeserializationError says why.
template <class T>
struct PlatformNetworkResponse : PlatformResponse {
    std::optional<T> Data;
    std::string DeserializationError;
};

/// The way to the maker's services: adds who the player is, and tries again what may still succeed. Main thread only.
class PlatformNetworking {
public:
    PlatformNetworking(PlatformServiceHosts hosts, PlatformLogger logger, PlatformNetworkingOptions defaults = {});
    /// Requests under way are answered, but not tried again.
    ~PlatformNetworking();
    /// Speaks for the same player, also when the first one has ended; what it sends then isn't tried again.
    PlatformNetworking(const PlatformNetworking& other) : state(other.state), isFirst(false) {}
    PlatformNetworking& operator=(const PlatformNetworking&) = delete;

    const PlatformServiceHosts& Hosts() const { return state->hosts; }
    void SetPlatformHeader(const std::string& name, const std::string& value);
    /// For whom requests speak now.
    std::string PlayerId() const { return PlayerOf(*state); }
    /// From now on the duration of every attempt is measured.
    void MeasureWith(PlatformMetrics& metrics);

    /// The first attempt is on its way, with the headers of this moment, when it returns. It isn't tried again for
    /// another player.
    Engine::Task<PlatformResponse> Send(PlatformRequest request,
                                        std::optional<PlatformNetworkingOptions> options = {}) const;
    /// For the end of the game, after which nothing is sent any more: blocks until the service has it, or patience
    /// ends.
    void SendLast(const PlatformRequest& request, Engine::TimeSpan patience) const;
    /// Reads the answer's body as JSON.
    template <class T>
    Engine::Task<PlatformNetworkResponse<T>> SendRequest(PlatformRequest request,
                                                         std::optional<PlatformNetworkingOptions> options = {}) const {
        return Read<T>(Send(std::move(request), options));
    }

private:
    /// Requests under way keep it: they are answered also after the end, but then not tried again.
    struct State {
        PlatformServiceHosts hosts;
        PlatformLogger logger;
        PlatformNetworkingOptions defaults;
        Engine::OrderedMap<std::string, std::string> headers;
        std::shared_ptr<Histogram> durations;
        Engine::CancelSource end;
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
    const bool isFirst = true;
};

}  // namespace Harrowen::Platform
