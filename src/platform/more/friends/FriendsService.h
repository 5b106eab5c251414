#pragma once

#include "platform/api/IAnalytics.h"
#include "platform/core/account/PlatformAccountManager.h"
#include "platform/more/friends/FriendsAPI.h"
#include "platform/services/deeplink/DeepLinkService.h"

namespace Harrowen::Platform {

/// The player's friends, invitations and blocks, and links by which others become his friends. What the player asks
/// before the login waits for it. Main thread only.
class FriendsService : private Friends::FriendsAPI {
public:
    /// Without analytics nothing is counted. The links outlive it.
    FriendsService(std::shared_ptr<IAnalytics> analytics, const PlatformNetworking& networking,
                   PlatformAccountManager& accounts, DeepLinkService& links, const PlatformLogger& logger,
                   FriendsOptions options);

    /// An address that makes whoever opens it a friend.
    Engine::Task<Result<std::string>> GenerateInviteLink(bool copyToClipboard) const;

    using FriendsAPI::AcceptRelationshipInvite;
    using FriendsAPI::CancelRelationshipInvite;
    using FriendsAPI::CreateBlockRelationship;
    using FriendsAPI::CreateRelationshipInvite;
    using FriendsAPI::DestroyBlockRelationship;
    using FriendsAPI::DestroyFriendRelationship;
    using FriendsAPI::ListAllRelationships;
    using FriendsAPI::RejectRelationshipInvite;

private:
    /// What goes on when the service has ended.
    struct Context {
        std::shared_ptr<IAnalytics> analytics;
        PlatformLogger logger;
        FriendsOptions options;

        void Count(const char* event) const {
            if (analytics) analytics->SendEvent(event, {}, false);
        }
    };
    static Engine::Task<Result<std::string>> MakeLink(Context context, std::weak_ptr<DeepLinkService*> links,
                                                      Engine::Task<Result<Friends::InviteToken>> asked,
                                                      bool copyToClipboard);
    void ClaimInviteToken(const Friends::InviteToken& invite) const;
    static Engine::Task<> TellClaimed(Context context, Engine::Task<Result<FriendshipStarted>> asked);

    const Context context;
    /// Gone with the service.
    const std::shared_ptr<DeepLinkService*> links;
    Engine::Subscription invitations;
};

}  // namespace Harrowen::Platform
