/*
 * Keeps the free item in the store cache up to date and lets the player claim it. The tick fetches
 * a new item once the cached one has expired, and `Claim` changes the caches first and then
 * informs the server.
 */
#include "metagame/store/MetagameFreeItemRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "data/economy/Price.h"
#include "data/economy/Reward.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "metagame/store/MetagameStoreCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/free_item.pb.h"

namespace Stratolance {
namespace {

// An item of type "hard" with amount 50 becomes 50 hard currency. Any type other than the two
// currencies is taken as the id of a consumable.
Reward RewardOf(const StoreFreeItem& item) {
    if (item.type == CurrencyType::Hard) return {.currency = {.hard = item.amount}};
    if (item.type == CurrencyType::Soft) return {.currency = {.soft = item.amount}};
    return {.consumables = {{item.type, item.amount}}};
}

}  // namespace

MetagameFreeItemRequestor::MetagameFreeItemRequestor(const MetagameServices& services) : MetagameRequestor(services) {
    ticks.AddRunner(*this);
}

void MetagameFreeItemRequestor::ExecuteOnTick() {
    // An empty cache doesn't count as invalidated, so this only replaces an item that was received
    // before.
    if (client.IsConnected() && caches.store->IsFreeItemInvalidated()) Get();
}

void MetagameFreeItemRequestor::Get(OnSuccess<> success, OnFailure failure) {
    auto received = [=, this](const protos::FreeItem& reply) {
        caches.store->UpdateCache(reply);
        success();
    };
    Fetch<protos::FreeItem>(pace, 10, "metagame.freeItemHandler.get", protos::Response(), received, std::move(failure));
}

void MetagameFreeItemRequestor::Claim(OnSuccess<> success, OnFailure failure) {
    // This is a copy, so the callback below still reports the claimed item if the cache has been
    // updated in the meantime.
    auto item = caches.store->FreeItem();
    // After midnight the server has a new item, which the cache doesn't know until the next fetch.
    if (!item || item->claimed || caches.store->IsFreeItemInvalidated()) return Fail(failure, "Invalid free item!");
    // The reward and the claimed mark are set before the request is sent. A second tap therefore
    // fails the check above, even while the answer is pending.
    rewardApplier.ApplyReward(RewardOf(*item), "freeItem");
    caches.store->ClaimFreeItem();
    auto claimed = [=] {
        AnalyticsManager::FreeItemClaimed(item->type, item->amount);
        success();
    };
    Request("metagame.freeItemHandler.claim", protos::Response(), claimed, std::move(failure));
}

}  // namespace Stratolance
