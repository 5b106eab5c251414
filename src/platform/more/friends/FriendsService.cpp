/*
 * Creates invitation links and claims the tokens of links that the player opens.
 * GenerateInviteLink gets a token from the service and wraps it in a deep link; in the other
 * direction, the constructor passes incoming links to ClaimInviteToken, which reports the outcome
 * to analytics and to the game's callback. Both directions share InviteAction and the InviteToken
 * JSON, so they must change together.
 */
#include "platform/more/friends/FriendsService.h"

#include "engine/device/Device.h"
#include "platform/core/account/WhenAuthenticated.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* InviteAction = "friendsinvitetoken";

// Rethrowing is the way to reach the message in an exception_ptr. failure must not be null and
// must hold a std::exception, since nothing else is caught.
std::string TextOfFailure(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        return error.what();
    }
}

}  // namespace

FriendsService::FriendsService(std::shared_ptr<IAnalytics> analytics, const PlatformNetworking& networking,
                               PlatformAccountManager& accounts, std::shared_ptr<DeepLinkService> deepLinks,
                               const PlatformLogger& logger, FriendsOptions options)
    : FriendsAPI(networking, logger.Extend("[Friends]"), WhenAuthenticated(accounts)),
      analytics(std::move(analytics)),
      logger(logger.Extend("[Friends]")),
      options(std::move(options)),
      links(std::move(deepLinks)) {
    // Handles a link that is already part of the session; the subscription below handles later
    // ones. The body uses links because the parameter deepLinks has been moved from.
    if (const auto opened = links->GetSessionParameter<Friends::InviteToken>(InviteAction)) ClaimInviteToken(*opened);
    invitations = links->Subscribe<Friends::InviteToken>(
        InviteAction, [this](const Friends::InviteToken& invite) { ClaimInviteToken(invite); });
}

void FriendsService::Count(const char* event) const {
    if (analytics) analytics->SendEvent(event, {}, false);
}

Engine::Task<Result<std::string>> FriendsService::GenerateInviteLink(bool copyToClipboard) const {
    const Result<Friends::InviteToken> invite = co_await CreateToken();
    if (!invite.IsSuccessful()) {
        logger.LogError("Failed to create invite token");
        // Passes on the exception of CreateToken unchanged, whereas later failures get a new one
        // with a prefix.
        co_return Result<std::string>::Error(invite.Exception());
    }
    std::string problem = "the service gave no token";  // a link without a token would be useless
    if (!invite.Value().token.empty()) {
        const Result<DeepLink> link = co_await links->GenerateLink(InviteAction, Engine::ToJson(invite.Value()));
        const std::string& url = link.Value().ShortLink;
        if (!url.empty()) {
            // Reached only with a usable URL, so a failure leaves the clipboard as it was.
            if (copyToClipboard) Engine::Device::Current().CopyText(url);
            Count("friends:LinkGenerated");
            logger.LogInfo("Successfully created new invite link");
            co_return Result<std::string>::Success(url);
        }
        problem = link.IsSuccessful() ? "" : TextOfFailure(link.Exception());
    }
    logger.LogError("Failed to generate invite link");
    co_return Result<std::string>::Error(
        std::make_exception_ptr(std::runtime_error("failed to generate invite link: " + problem)));
}

// Takes the invitation by value because the coroutine may outlive the caller's copy. The
// constructor drops the task, so the outcome is visible only through the event and the callback,
// which also receives failures.
Engine::Task<> FriendsService::ClaimInviteToken(Friends::InviteToken invite) const {
    const Result<FriendshipStarted> claimed = co_await ClaimToken(invite.token);
    Count(claimed.IsSuccessful() ? "friends:LinkClaimed" : "friends:LinkClaimFailed");
    if (options.OnInviteClaimed) options.OnInviteClaimed(claimed);
}

}  // namespace Harrowen::Platform
