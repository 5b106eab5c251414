#pragma once

#include "platform/core/account/recovery/providers/ILoginProvider.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"
#include "platform/core/useracquisition/Facebook.h"

namespace Harrowen::Platform {

/// Login with Facebook. Also informs the Facebook library whether the player may be tracked.
class FacebookProvider final : public ILoginProvider {
public:
    /// If `permissions` is empty, requests the default ones. Calls `initialized` when the library is ready.
    FacebookProvider(const PlatformLogger& logger, const TrackingTransparencyService& tracking,
                     UserAcquisition::Facebook facebook, std::vector<std::string> permissions = {},
                     std::function<void()> initialized = {});

    bool IsEnabled() const override { return facebook.IsAvailable(); }
    Engine::Task<ProviderLogin> Login() override;
    bool Logout() override;
    bool IsLogged() const override { return facebook.IsLoggedIn(); }
    bool IsWaitingLoginResponse() const override { return isWaitingLoginResponse; }
    const PlayerInfoFromProvider* Player() const override { return playerInfo ? &*playerInfo : nullptr; }

private:
    void OnInitialized();
    /// Reads the library's current login, which may be from an earlier run. Returns false if nobody is logged in.
    bool UpdateLoginStatus();
    ProviderLogin Read(const UserAcquisition::FacebookLoginResult& result);

    const PlatformLogger logger;
    const TrackingTransparencyService tracking;
    UserAcquisition::Facebook facebook;
    std::vector<std::string> permissions;
    const std::function<void()> initialized;
    std::optional<PlayerInfoFromProvider> playerInfo;
    bool isWaitingLoginResponse = false;
    Engine::Subscription trackingResolved;
    /// Expires with this object. Callbacks of the library check it, because they may come later.
    const std::shared_ptr<void> alive = std::make_shared<int>();
};

}  // namespace Harrowen::Platform
