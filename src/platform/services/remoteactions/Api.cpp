/*
 * Fetches the rules over the network and hands the outcome to one of two callbacks. GetRules
 * starts the coroutine Fetch, which repeats Send until the status is final and then passes the
 * response to Receive. The flag isDownloading admits one download at a time, while resumed is the
 * gate that Pause closes and Resume opens between attempts.
 */
#include "platform/services/remoteactions/Api.h"

namespace Harrowen::Platform::RemoteActions {
namespace {

constexpr int LongestRetryTimeout = 30;  // milliseconds; the network client has already waited between its own attempts

// Status 503 is worth another attempt, but 404 is final. Refused is excluded first, so it ends the
// loop whatever its number is.
bool MaySucceedLater(int status) {
    return status != PlatformResponse::Refused && (status < 200 || status >= 500);
}

}  // namespace

Api::Api(const PlatformNetworking& networking, PlatformLogger logger, Player player, OnSuccess onSuccess,
         OnFailure onFailure)
    : networking(networking),
      logger(std::move(logger)),
      player(std::move(player)),
      onSuccess(std::move(onSuccess)),
      onFailure(std::move(onFailure)) {
    // The gate starts open, so retries work without a prior call of Resume.
    resumed.Complete();
}

void Api::GetRules() {
    if (isDownloading || networking.Hosts().RemoteActionsHost.empty()) return;
    // Set before Fetch runs, because Receive clears it at the end of a successful download.
    isDownloading = true;
    Fetch();
}

void Api::Pause() {
    // A source that is still incomplete is kept, since Fetch may already be waiting for it and
    // would not notice a new one.
    if (resumed.Done()) resumed = {};
}

void Api::Resume() {
    resumed.Complete();
}

Engine::Task<PlatformNetworkResponse<ApiConfig>> Api::Send() const {
    PlatformRequest request;
    request.Url = ServiceUrl(networking.Hosts().RemoteActionsHost, {"api", "v1", "tenants", player.TenantId, "rules"});
    request.QueryParameters = {{"player_id", player.PlayerId}};
    return networking.SendRequest<ApiConfig>(std::move(request));
}

Engine::Task<> Api::Fetch() {
    // The delay doubles up to the limit: 1, 2, 4, 8, 16, 30, 30.
    for (int timeout = 1;; timeout = std::min(timeout * 2, LongestRetryTimeout)) {
        const PlatformNetworkResponse<ApiConfig> response = co_await Send();
        if (!MaySucceedLater(response.StatusCode)) co_return Receive(response);
        logger.LogWarning("failed to get liveops remote action rules will retry; status code: " +
                          std::to_string(response.StatusCode));
        co_await resumed.GetTask();
        co_await Engine::DelayScaled(Engine::TimeSpan::FromMilliseconds(timeout));
    }
}

void Api::Receive(const PlatformNetworkResponse<ApiConfig>& response) {
    const bool isSent = response.StatusCode != PlatformResponse::Refused;
    if (!isSent || response.StatusCode >= 300) {
        const std::string problem = "failed to get liveops remote action rules; " +
                                    (isSent ? "status code: " + std::to_string(response.StatusCode)
                                            : "RemoteActionsHost: " + response.Error.value_or(""));
        logger.LogWarning(problem);
        // This return leaves isDownloading set, which makes later calls of GetRules do nothing.
        return onFailure({response.StatusCode, problem, {}});
    }
    // Cleared before the callback, so that onSuccess may call GetRules again.
    isDownloading = false;
    std::string problem = response.DeserializationError;
    if (response.Data) {
        try {
            return onSuccess(*response.Data);
        } catch (const std::exception& error) {
            // An exception from onSuccess itself also ends up here and is reported through
            // onFailure.
            problem = error.what();
        }
    }
    onFailure({response.StatusCode, "exception occurred when parsing and processing response data", problem});
}

}  // namespace Harrowen::Platform::RemoteActions
