/*
 * Registers a device's token for push notifications at the push service and reduces the HTTP
 * response to success or an error with a short text. RegisterDeviceToken builds and sends the
 * request; Check waits for the answer.
 */
#include "platform/services/notifications/PushApiClient.h"

#include "engine/base/Text.h"

namespace Harrowen::Platform::Notifications {
namespace {

const char* NotifierOf(PlatformType platform) {
    if (platform == PlatformType::Android) return "gcm";
    return platform == PlatformType::iOS ? "apns" : "unknown";
}

std::string MeaningOf(int status) {
    switch (status) {
        case 400:
            return "bad request";
        case 401:
            return "unauthorized";
        case 404:
            return "not found";
        case 500:
            return "internal server error";
    }
    return "unexpected error: " + std::to_string(status);
}

}  // namespace

Engine::Task<Result<>> PushApiClient::RegisterDeviceToken(PlatformType platform, const std::string& gameId,
                                                          const RegisterTokenRequest& request) const {
    // The game id becomes one segment of the path: "a:b" is sent as "a_b".
    const std::string game = Engine::Replace(gameId, ":", "_");
    PlatformRequest post{
        ServiceUrl(networking.Hosts().PushApiHost, {"apps", game, "notifiers", NotifierOf(platform), "device"}),
        "POST"};
    // Written out before this method returns, so the caller needn't keep the request alive during
    // the sending.
    post.Body = Engine::ToJsonText(request);
    return Check(networking.Send(std::move(post)));
}

Engine::Task<Result<>> PushApiClient::Check(Engine::Task<PlatformResponse> sent) {
    const PlatformResponse response = co_await sent;
    // Any other status fails, even 204, which gives "unexpected error: 204".
    if (!response.Error && response.StatusCode == 200) co_return Result<>::Success();
    co_return Result<>::Error(std::make_exception_ptr(std::runtime_error(MeaningOf(response.StatusCode))));
}

}  // namespace Harrowen::Platform::Notifications
