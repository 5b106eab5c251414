/*
 * Fetches the inbox into its cache and claims the rewards of single messages. A claim gives the
 * reward locally before the request is sent, but marks the message as claimed only when the server
 * has confirmed it. In between, claims keeps the callbacks under the message's id.
 */
#include "metagame/inbox/MetagameInboxRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/inbox.pb.h"
#include "protocol/economy/rewards.pb.h"

namespace Stratolance {

void MetagameInboxRequestor::GetAll(OnSuccess<> success, OnFailure failure) {
    auto received = [=, this](const protos::GetPlayerInboxResponse& reply) {
        caches.inbox->UpdateCache(reply);
        success();
    };
    Request<protos::GetPlayerInboxResponse>("metagame.inboxHandler.getAll", protos::Response(), received,
                                            std::move(failure), {.enqueue = false});
}

void MetagameInboxRequestor::Claim(const std::string& inboxId, OnSuccess<> success, OnFailure failure) {
    const MetagameInbox* message = caches.inbox->GetById(inboxId);
    // An unknown id fails in the same way as a message that has been claimed.
    if (!message || message->IsClaimed()) return Fail(failure, "Invalid inbox claim!");
    // When Await returns false, the reward isn't applied and no request is sent by this call.
    if (!claims.Await(inboxId, std::move(success), std::move(failure))) return;
    rewardApplier.ApplyReward(message->rewards, "inbox");
    // Copies the message, because GetAll can replace the cached list before the answer arrives.
    auto claimed = [=, this, message = *message](const protos::Rewards&) {
        caches.inbox->SetClaimed(inboxId);
        AnalyticsManager::InboxClaimed(inboxId, message.messageType, message.createdAt, message.rewards);
        claims.Succeed(inboxId);
    };
    protos::ClaimInboxArgs args;
    args.set_inbox_id(inboxId);
    bool mass = message->messageType == MetagameInbox::MessageTypeMass;
    // Every type other than "mass" is claimed as a personal message.
    Request<protos::Rewards>(mass ? "metagame.inboxHandler.claimMass" : "metagame.inboxHandler.claim", args, claimed,
                             claims.Failing(inboxId));
}

}  // namespace Stratolance
