#include "platform/more/notifications/PushApiClient.h"

#include "engine/base/Text.h"
#include "platform/core/networking/ServiceAnswer.h"

namespace Harrowen::Platform::Notifications {
namespace {

const char* NotifierOf(PlatformType platform) {
    if (platform == PlatformType::Android) return "gcm";
    return platform == PlatformType::iOS ? "apns" : "unknown";
}

}  // namespace

Engine::Task<Result<>> PushApiClient::RegisterDeviceToken(PlatformType platform, const std::string& gameId,
                                                          const RegisterTokenRequest& request) const {
    const std::string game = Engine::Replace(gameId, ":", "_");
    PlatformRequest post{
        ServiceUrl(networking.Hosts().PushApiHost, {"apps", game, "notifiers", NotifierOf(platform), "device"}),
        "POST"};
    post.Body = Engine::ToJsonText(request);
    return Check(networking.Send(std::move(post)));
}

Engine::Task<Result<>> PushApiClient::Check(Engine::Task<PlatformResponse> sent) {
    const PlatformResponse response = co_await sent;
    if (!response.Error && response.StatusCode == 200) co_return Result<>::Success();
    co_return Result<>::Error(std::make_exception_ptr(std::runtime_error(MeaningOfStatus(response.StatusCode))));
}

}  // namespace Harrowen::Platform::Notifications
