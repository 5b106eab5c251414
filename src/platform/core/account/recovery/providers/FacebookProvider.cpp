#include "platform/core/account/recovery/providers/FacebookProvider.h"

#include <algorithm>

#include "engine/base/Text.h"

namespace Harrowen::Platform {
namespace {
constexpr const char* PublicProfilePermission = "public_profile";
}

FacebookProvider::FacebookProvider(const PlatformLogger& parent, const TrackingTransparencyService& tracking,
                                   UserAcquisition::Facebook library, std::vector<std::string> wanted,
                                   std::function<void()> initialized)
    : ILoginProvider(ProviderType::Facebook),
      logger(parent.Extend("[Facebook]")),
      tracking(tracking),
      facebook(std::move(library)),
      permissions(std::move(wanted)),
      initialized(std::move(initialized)) {
    if (permissions.empty()) permissions = {PublicProfilePermission, "email", "user_friends"};
    if (std::ranges::count(permissions, PublicProfilePermission) == 0) permissions.push_back(PublicProfilePermission);
    if (!facebook.IsAvailable()) return;
    logger.LogDebug("Initialize Facebook SDK");
    if (facebook.IsInitialized()) UpdateLoginStatus();
    facebook.Init([this, end = std::weak_ptr(alive)] {
        if (!end.expired()) OnInitialized();
    });
}

void FacebookProvider::OnInitialized() {
    logger.LogDebug("Init callback called");
    facebook.ActivateApp();
    UpdateLoginStatus();
    trackingResolved = tracking.OnStatusResolved([this](TrackingTransparencyStatus status) {
        if (facebook.IsInitialized()) {
            facebook.SetAdvertiserTrackingEnabled(status == TrackingTransparencyStatus::Granted);
        }
    });
    if (initialized) initialized();
}

bool FacebookProvider::UpdateLoginStatus() {
    logger.LogDebug("Updating login status");
    const auto token = facebook.GetCurrentAccessToken();
    if (!token || !facebook.IsLoggedIn()) return false;
    playerInfo = {token->UserId, token->TokenString, {}};
    return true;
}

Engine::Task<ProviderLogin> FacebookProvider::Login() {
    if (UpdateLoginStatus()) co_return ProviderLogin{playerInfo, {}};
    isWaitingLoginResponse = true;
    const Engine::TaskSource<UserAcquisition::FacebookLoginResult> answered;
    facebook.LogInWithReadPermissions(permissions, [answered](const auto& result) { answered.Complete(result); });
    const UserAcquisition::FacebookLoginResult result = co_await answered.GetTask();
    isWaitingLoginResponse = false;
    co_return Read(result);
}

ProviderLogin FacebookProvider::Read(const UserAcquisition::FacebookLoginResult& result) {
    auto fail = [this](const std::string& logged, const std::string& told) {
        logger.LogError("FacebookProvider" + logged);
        return ProviderLogin{{}, told};
    };
    if (!result.Error.empty()) {
        return fail(": Failed to login on Facebook. Error message: " + result.Error, result.Error);
    }
    if (result.Cancelled) {
        logger.LogDebug("FacebookProvider: Login process was cancelled");
        return {{}, "Login process was cancelled"};
    }
    const auto token = result.AccessToken ? result.AccessToken : facebook.GetCurrentAccessToken();
    if (!token || Engine::Trim(token->TokenString).empty()) {
        return fail(": Failed to login on Facebook, token was null.", "Token was null");
    }
    if (Engine::Trim(token->UserId).empty()) {
        return fail(": Failed to login on Facebook, UserID was null.", "UserID was null");
    }
    if (!facebook.IsLoggedIn()) return fail(": Nobody is logged in on Facebook after the login.", "User not logged in");
    logger.LogDebug("FacebookProvider: Successfully logged in to Facebook");
    playerInfo = {token->UserId, token->TokenString, {}};
    return {playerInfo, {}};
}

bool FacebookProvider::Logout() {
    facebook.LogOut();
    return true;
}

}  // namespace Harrowen::Platform
