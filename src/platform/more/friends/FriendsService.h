#pragma once

#include "platform/api/IAnalytics.h"
#include "platform/core/account/PlatformAccountManager.h"
#include "platform/more/friends/FriendsAPI.h"
#include "platform/services/deeplink/DeepLinkService.h"

namespace Harrowen::Platform {

/// The player's friends, invitations and blocks, and links by which others become his friends. What the player asks
/// before the login waits for it. Main thread only.
class FriendsService : public Friends::FriendsAPI {
public:
    /// Without analytics nothing is counted. The links outlive it.
    FriendsService(std::shared_ptr<IAnalytics> analytics, const PlatformNetworking& networking,
                   PlatformAccountManager& accounts, DeepLinkService& links, const PlatformLogger& logger,
                   FriendsOptions options);

    /// An address that makes whoever opens it a friend.
    Engine::Task<Result<std::string>> GenerateInviteLink(bool copyToClipboard) const;

private:
    // Games have links for these.
    using FriendsAPI::ClaimToken;
    using FriendsAPI::CreateToken;

    Engine::Task<> ClaimInviteToken(Friends::InviteToken invite) const;
    void Count(const char* event) const;

    const std::shared_ptr<IAnalytics> analytics;
    const PlatformLogger logger;
    const FriendsOptions options;
    DeepLinkService& links;
    Engine::Subscription invitations;
};

}  // namespace Harrowen::Platform
