#pragma once

#include "platform/core/account/recovery/providers/ILoginProvider.h"
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"
#include "platform/core/useracquisition/Facebook.h"

namespace Harrowen::Platform {

/// The social network. It also tells the network's library whether the player may be tracked.
class FacebookProvider final : public ILoginProvider {
public:
    /// Without permissions it asks for the usual ones. initialized: the library is ready.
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
    /// Takes over who is logged in already, perhaps since an earlier start.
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
    /// Ends with this, for what the library answers later.
    const std::shared_ptr<void> alive = std::make_shared<int>();
};

}  // namespace Harrowen::Platform
