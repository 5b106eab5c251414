#include "platform/more/friends/FriendsService.h"

#include "engine/device/Device.h"
#include "platform/core/account/WhenAuthenticated.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* InviteAction = "friendsinvitetoken";

std::string TextOfFailure(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        return error.what();
    }
}

Engine::Task<Result<DeepLink>> LinkFor(const Friends::InviteToken& invite,
                                       const std::weak_ptr<DeepLinkService*>& links) {
    if (const auto service = links.lock()) return (*service)->GenerateLink(InviteAction, Engine::ToJson(invite));
    const Engine::TaskSource<Result<DeepLink>> none;
    none.Fail("The platform has ended");
    return none.GetTask();
}

}  // namespace

FriendsService::FriendsService(std::shared_ptr<IAnalytics> analytics, const PlatformNetworking& networking,
                               PlatformAccountManager& accounts, DeepLinkService& links, const PlatformLogger& logger,
                               FriendsOptions options)
    : FriendsAPI(networking, logger.Extend("[Friends]"), WhenAuthenticated(accounts)),
      context{std::move(analytics), logger.Extend("[Friends]"), std::move(options)},
      links(std::make_shared<DeepLinkService*>(&links)) {
    if (const auto opened = links.GetSessionParameter<Friends::InviteToken>(InviteAction)) ClaimInviteToken(*opened);
    invitations = links.Subscribe<Friends::InviteToken>(
        InviteAction, [this](const Friends::InviteToken& invite) { ClaimInviteToken(invite); });
}

Engine::Task<Result<std::string>> FriendsService::GenerateInviteLink(bool copyToClipboard) const {
    return MakeLink(context, links, CreateToken(), copyToClipboard);
}

Engine::Task<Result<std::string>> FriendsService::MakeLink(Context context, std::weak_ptr<DeepLinkService*> links,
                                                           Engine::Task<Result<Friends::InviteToken>> asked,
                                                           bool copyToClipboard) {
    const Result<Friends::InviteToken> invite = co_await asked;
    if (!invite.IsSuccessful()) {
        context.logger.LogError("Failed to create invite token");
        co_return Result<std::string>::Error(invite.Exception());
    }
    std::string problem = "the service gave no token";  // nobody could claim such a link
    if (!invite.Value().token.empty()) {
        const auto made = LinkFor(invite.Value(), links);
        const Result<DeepLink> link = co_await made;
        const std::string& url = link.Value().ShortLink;
        if (!url.empty()) {
            if (copyToClipboard) Engine::Device::Current().CopyText(url);
            context.Count("friends:LinkGenerated");
            context.logger.LogInfo("Successfully created new invite link");
            co_return Result<std::string>::Success(url);
        }
        problem = link.IsSuccessful() ? "" : TextOfFailure(link.Exception());
    }
    context.logger.LogError("Failed to generate invite link");
    co_return Result<std::string>::Error(
        std::make_exception_ptr(std::runtime_error("failed to generate invite link: " + problem)));
}

void FriendsService::ClaimInviteToken(const Friends::InviteToken& invite) const {
    TellClaimed(context, ClaimToken(invite.token));
}

Engine::Task<> FriendsService::TellClaimed(Context context, Engine::Task<Result<FriendshipStarted>> asked) {
    const Result<FriendshipStarted> claimed = co_await asked;
    context.Count(claimed.IsSuccessful() ? "friends:LinkClaimed" : "friends:LinkClaimFailed");
    if (context.options.OnInviteClaimed) context.options.OnInviteClaimed(claimed);
}

}  // namespace Harrowen::Platform
