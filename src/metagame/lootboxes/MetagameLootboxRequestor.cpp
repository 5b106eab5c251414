/*
 * Sends the lootbox requests and carries their results into the caches. A lootbox is first
 * unlocked, which creates a pending delivery with a locally computed duration that the server's
 * answer then corrects. Claiming it later applies the rewards and removes both the delivery and
 * the lootbox. The callers' success callbacks run after these cache updates.
 */
#include "metagame/lootboxes/MetagameLootboxRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/Reward.h"
#include "data/items/LootboxData.h"
#include "data/items/LootboxUtils.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/claim_lootbox_rewards.pb.h"
#include "protocol/economy/get_lootboxes.pb.h"
#include "protocol/economy/start_lootbox_delivery.pb.h"
#include "protocol/economy/use_ads_time_skip.pb.h"

namespace Stratolance {

void MetagameLootboxRequestor::GetLootboxes(OnSuccess<> success, OnFailure failure) {
    auto received = [=, this](const protos::GetLootboxesResponse& reply) {
        caches.lootboxes->UpdateCache(reply.lootboxes());
        success();
    };
    Request<protos::GetLootboxesResponse>("metagame.lootboxHandler.getLootboxes", protos::Response(), received,
                                          std::move(failure));
}

void MetagameLootboxRequestor::UnlockLootbox(const std::string& lootboxId, OnSuccess<> success, OnFailure failure) {
    // Only one lootbox can be opening at a time. The delivery created below makes a second call
    // fail here even before the server has answered the first.
    if (caches.pendingDeliveries->GetLootboxPendingDelivery()) return Fail(failure, MetagameClientErrors::Internal);
    const OwnedLootbox* lootbox = caches.lootboxes->GetById(lootboxId);
    // A lootbox that isn't owned and a quality without configuration both end up as a null config,
    // so one check covers them.
    const LootboxQualityConfig* config = lootbox ? configs.Lootbox().TryGetQualityConfig(lootbox->quality) : nullptr;
    if (!config) return Fail(failure, MetagameClientErrors::BadRequest);
    // Kept without the discount, because analytics reports it next to the actual remaining time.
    int64_t configured = config->deliveryDurationSeconds;
    // Created before the request is sent, so the countdown can start without waiting for the
    // server.
    caches.pendingDeliveries->CreateDelivery(
        lootboxId, ItemType::Lootbox,
        LootboxUtils::SecondsToOpen(configured, caches.player->Perks().lootboxOpeningDurationDiscount));

    // The quality id is copied now, because the lootbox pointer is only valid until the next
    // change of the cache, which may come before the answer.
    auto started = [=, this, quality = lootbox->quality.Id()](const protos::StartLootboxDeliveryResponse& reply) {
        // The delivery is looked up again, as it may have been removed while the request was under
        // way.
        if (const MetagamePendingDelivery* delivery = caches.pendingDeliveries->GetById(lootboxId)) {
            // Read before UpdateDelivery replaces the end time, so analytics gets what is left of
            // the local estimate.
            int64_t seconds = int64_t(delivery->TimeRemaining().TotalSeconds());
            AnalyticsManager::StartedLootboxDelivery(quality, configured, seconds);
            caches.pendingDeliveries->UpdateDelivery(lootboxId, Engine::DateTime::FromUnixSeconds(reply.ready_at()),
                                                     reply.amount_of_ads_skip());
        }
        // The list of lootboxes itself is unchanged, but its observers also need to learn that one
        // of them is now being opened.
        caches.lootboxes->NotifyObservers();
        success();
    };
    protos::StartLootboxDeliveryArgs args;
    args.set_lootbox_id(lootboxId);
    Request<protos::StartLootboxDeliveryResponse>("metagame.lootboxHandler.startLootboxDelivery", args, started,
                                                  std::move(failure));
}

void MetagameLootboxRequestor::ClaimLootboxReward(const std::string& lootboxId, OnSuccess<protos::Rewards> success,
                                                  OnFailure failure) {
    const OwnedLootbox* lootbox = caches.lootboxes->GetById(lootboxId);
    // Remembered for analytics before the request. A lootbox that is missing from the cache
    // doesn't stop the claim: the server decides.
    std::string quality = lootbox ? lootbox->quality.Id() : "";
    auto claimed = [=, this](const protos::ClaimLootboxRewardsResponse& reply) {
        AnalyticsManager::ClaimLootboxRewards(quality, reply.rewards());
        // The order matters: RemoveLootbox raises OnLootboxClaimed immediately, and its handlers
        // should find the rewards applied and the delivery gone.
        rewardApplier.ApplyReward(Reward::BuildReward(reply.rewards()), "lootbox");
        caches.pendingDeliveries->RemovePendingDelivery(lootboxId);
        caches.lootboxes->RemoveLootbox(lootboxId);
        success(reply.rewards());
    };
    protos::ClaimLootboxRewardsArgs args;
    args.set_lootbox_id(lootboxId);
    Request<protos::ClaimLootboxRewardsResponse>("metagame.lootboxHandler.claimLootboxRewards", args, claimed,
                                                 std::move(failure));
}

void MetagameLootboxRequestor::SkipTimeWithAds(const std::string& lootboxId,
                                               OnSuccess<protos::AdsTimeSkipResult> success, OnFailure failure) {
    protos::AdsTimeSkipParams args;
    args.set_item_id(lootboxId);
    // The caller's callback is passed on directly, because no cache changes here.
    Request<protos::AdsTimeSkipResult>("metagame.lootboxHandler.skipTimeWithAds", args, std::move(success),
                                       std::move(failure));
}

}  // namespace Stratolance
