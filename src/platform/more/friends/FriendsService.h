#pragma once

#include "platform/api/IAnalytics.h"
#include "platform/core/account/PlatformAccountManager.h"
#include "platform/more/friends/FriendsAPI.h"
#include "platform/services/deeplink/DeepLinkService.h"

namespace Harrowen::Platform {

/// Manages the player's friends, invitations and blocked players, and creates links that invite new friends. Requests
/// made before the login wait for it. May outlive the platform, but then creates no more links. Use it only on the main
/// thread.
class FriendsService : public Friends::FriendsAPI {
public:
    /// analytics may be null.
    FriendsService(std::shared_ptr<IAnalytics> analytics, const PlatformNetworking& networking,
                   PlatformAccountManager& accounts, std::shared_ptr<DeepLinkService> links,
                   const PlatformLogger& logger, FriendsOptions options);

    /// Returns an invitation link. Another player who opens it becomes a friend of the local player.
    Engine::Task<Result<std::string>> GenerateInviteLink(bool copyToClipboard) const;

private:
    // Games should use GenerateInviteLink instead.
    using FriendsAPI::ClaimToken;
    using FriendsAPI::CreateToken;

    Engine::Task<> ClaimInviteToken(Friends::InviteToken invite) const;
    void Count(const char* event) const;

    const std::shared_ptr<IAnalytics> analytics;
    const PlatformLogger logger;
    const FriendsOptions options;
    const std::shared_ptr<DeepLinkService> links;
    Engine::Subscription invitations;
};

}  // namespace Harrowen::Platform
