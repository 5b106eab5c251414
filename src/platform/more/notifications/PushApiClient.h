#pragma once

#include "platform/api/Result.h"
#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform::Notifications {

/// A request to register a device for push notifications. The service expects exactly these fields.
struct RegisterTokenRequest {
    std::string UserId, Token, Locale, Region, Timezone, BuildNumber, Adid;
    void Describe(Engine::Fields& f) {
        f("user_id", UserId)("token", Token)("locale", Locale)("region", Region)("tz", Timezone);
        f("build_n", BuildNumber)("adid", Adid);
    }
};

/// Client of the studio's service for push notifications.
class PushApiClient {
public:
    explicit PushApiClient(const PlatformNetworking& networking) : networking(networking) {}
    /// gameId is the game's tenant id.
    Engine::Task<Result<>> RegisterDeviceToken(PlatformType platform, const std::string& gameId,
                                               const RegisterTokenRequest& request) const;

private:
    static Engine::Task<Result<>> Check(Engine::Task<PlatformResponse> sent);

    const PlatformNetworking networking;
};

}  // namespace Harrowen::Platform::Notifications
