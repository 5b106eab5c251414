#pragma once

#include "platform/core/networking/PlatformNetworking.h"
#include "platform/services/remoteactions/ApiConfig.h"

namespace Harrowen::Platform::RemoteActions {

/// Why there are no rules.
struct RemoteActionsApiError {
    int StatusCode = 0;
    std::string Description;
    /// What was wrong with the answer, if it was that.
    std::string Exception;
};

/// Gets the rules, one request at a time, and tries again while that may still help. Once the service refuses, it asks
/// no more. Main thread only.
class Api : public Engine::Object {
public:
    struct Player {
        std::string TenantId, PlayerId;
    };
    using OnSuccess = std::function<void(const ApiConfig& rules)>;
    using OnFailure = std::function<void(const RemoteActionsApiError& error)>;

    Api(const PlatformNetworking& networking, PlatformLogger logger, Player player, OnSuccess onSuccess,
        OnFailure onFailure);

    /// Does nothing while it is still asking, and where there is no such service.
    void GetRules();
    /// From now on it doesn't try again; a first attempt is still made.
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
    /// Complete while it may try again.
    Engine::TaskSource<> resumed;
};

}  // namespace Harrowen::Platform::RemoteActions
