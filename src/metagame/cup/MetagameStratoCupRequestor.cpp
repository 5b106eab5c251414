/*
 * Keeps the cup result fresh while the game runs and claims the cup's rewards. Each tick with a
 * connection moves the cached state on to the current time, notices when the cup stops being
 * available, and refetches an outdated result. A claim gathers its callers by event id in claims,
 * so the answer reaches them through that object and not through the callbacks passed in.
 */
#include "metagame/cup/MetagameStratoCupRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "data/economy/Reward.h"
#include "libs/logging/Logger.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/strato_cup.pb.h"

namespace Stratolance {

MetagameStratoCupRequestor::MetagameStratoCupRequestor(const MetagameServices& services) : MetagameRequestor(services) {
    ticks.AddRunner(*this);
}

void MetagameStratoCupRequestor::ExecuteOnTick() {
    MetagameStratoCupCache& cup = *caches.stratoCup;
    if (!client.IsConnected()) return;
    // If neither flag is set, there is no known cup whose phase could advance. A fetched result
    // has to set one first.
    if (cup.IsStratoCupAvailable() || cup.IsStratoCupStarting()) cup.UpdateState();
    // The server sends prizes that weren't claimed in time to the inbox.
    const bool wasAvailable = std::exchange(isAvailable, cup.IsStratoCupAvailable());
    // Runs once, on the tick where availability ends. Ticks without a connection return earlier
    // and leave the old value, so an end during that time is noticed after reconnecting.
    if (wasAvailable && !isAvailable) caches.inbox->ForceDirty();
    // An outdated result gets here on every tick. The pace in GetPlayerPerformance holds back
    // repeated requests.
    if (cup.IsStratoCupAvailable() && cup.IsInvalidated()) GetPlayerPerformance();
}

void MetagameStratoCupRequestor::GetPlayerPerformance(OnSuccess<> success, OnFailure failure) {
    auto received = [=, this](const protos::GetPlayerPerfomanceResponse& reply) {
        caches.stratoCup->UpdateCache(reply);
        success();
    };
    Fetch<protos::GetPlayerPerfomanceResponse>(pace, 0.1f, "metagame.stratoCupHandler.getPlayerPerformance",
                                               protos::Response(), received, std::move(failure),
                                               {.shouldHandleError = false});
}

void MetagameStratoCupRequestor::ClaimRewards(OnSuccess<protos::ClaimRewardsResponse> success, OnFailure failure) {
    if (!caches.stratoCup->IsStratoCupAvailable()) {
        Logger::LogError("<StratoCupRequestor> Strato Cup is not available. EventUtils.IsStratoCupAvailable == false.");
        return Fail(failure, MetagameClientErrors::BadRequest);
    }
    const std::optional<Cup> cup = caches.stratoCup->GetActiveCup();
    // The id can be empty: the availability flag dates from the last update, while GetActiveCup
    // checks the clock now. It is captured here so that the answer is matched to the same event
    // even if the cup ends meanwhile.
    const std::string eventId = cup ? cup->EventId() : "";
    if (!claims.Await(eventId, std::move(success), std::move(failure))) return;
    auto claimed = [=, this](const protos::ClaimRewardsResponse& reply) {
        // An answer that arrives can still carry an error. Then nothing is paid out and the
        // rewards stay unclaimed.
        if (!reply.error_code().empty()) return Fail(claims.Failing(eventId), reply.error_code());
        AnalyticsManager::PlayerEventCollect(eventId.empty() ? "null" : eventId, caches.stratoCup->Score(),
                                             caches.stratoCup->AbsolutePosition(), reply);
        Reward reward = Reward::BuildReward(reply.rewards());
        // Adds the contents of the loot boxes, so that everything is applied as one reward.
        for (auto& box : reply.lootbox_reward()) reward.MergeReward(Reward::BuildReward(box.rewards()));
        rewardApplier.ApplyReward(reward, "stratoCup");
        // Comes before Succeed, so that the callbacks already see the rewards as claimed.
        caches.stratoCup->UpdateCache(reply);
        claims.Succeed(eventId, reply);
    };
    Request<protos::ClaimRewardsResponse>("metagame.stratoCupHandler.claimRewards", protos::Response(), claimed,
                                          claims.Failing(eventId));
}

}  // namespace Stratolance
