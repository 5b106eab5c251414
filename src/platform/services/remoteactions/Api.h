#pragma once

#include "platform/core/networking/PlatformNetworking.h"
#include "platform/services/remoteactions/ApiConfig.h"

namespace Harrowen::Platform::RemoteActions {

/// Error of a request for the rules.
struct RemoteActionsApiError {
    int StatusCode = 0;
    std::string Description;
    /// What is wrong with the answer, if it couldn't be read.
    std::string Exception;
};

/// Downloads the rules, one request at a time, and retries temporary failures. After the service has refused a request,
/// no more are sent. Main thread only.
class Api : public Engine::Object {
public:
    struct Player {
        std::string TenantId, PlayerId;
    };
    using OnSuccess = std::function<void(const ApiConfig& rules)>;
    using OnFailure = std::function<void(const RemoteActionsApiError& error)>;

    Api(const PlatformNetworking& networking, PlatformLogger logger, Player player, OnSuccess onSuccess,
        OnFailure onFailure);

    /// Does nothing if a request is still running, or if the service has no address.
    void GetRules();
    /// Suspends retries. A first attempt is still made.
    void Pause();
    void Resume();

private:
    Engine::Task<> Fetch();
    Engine::Task<PlatformNetworkResponse<ApiConfig>> Send() const;
    void Receive(const PlatformNetworkResponse<ApiConfig>& response);

    const PlatformNetworking networking;
    const PlatformLogger logger;
    const Player player;
    const OnSuccess onSuccess;
    const OnFailure onFailure;
    bool isDownloading = false;
    /// Incomplete while retries are suspended. Each retry waits for it.
    Engine::TaskSource<> resumed;
};

}  // namespace Harrowen::Platform::RemoteActions
