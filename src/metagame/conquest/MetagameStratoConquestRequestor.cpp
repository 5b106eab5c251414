/*
 * Plays the conquest on the server and applies each reply to the player's currency, rewards and
 * cached tower. Starting, drawing, continuing and ending a run all go through Play, each with its
 * own busy flag. Their handlers first report the run to analytics or work out its price, because
 * both need the tower as it was before the action, and then change the cache. Some status changes
 * wait until the caller's callback has run, so the order of the steps in a handler matters.
 */
#include "metagame/conquest/MetagameStratoConquestRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "libs/logging/Logger.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/rewards.pb.h"
#include "protocol/social/strato_conquest.pb.h"

namespace Stratolance {
namespace {

/// A run as analytics events report it. Keeps the rewards that the event refers to.
struct ReportedRun {
    // The number of cards is looked up only if the current territory exists in the config.
    // Otherwise 0 is reported, because reading a territory out of range isn't allowed.
    ReportedRun(const std::string& id, const StratoConquestTowerCache& tower)
        : soFar(tower.GetAccumulatedTerritoryRewards()),
          here(tower.GetTerritoryReward(tower.currentTerritory)),
          event{id,
                tower.runId,
                tower.status,
                tower.TerritoryCount(),
                tower.currentTerritory,
                tower.currentTerritory < tower.TerritoryCount()
                    ? tower.config->territories(tower.currentTerritory).number_of_cards()
                    : 0,
                tower.retryCount,
                tower.rewards,
                soFar,
                here} {}
    // The event in a copy would still refer to the rewards of the original object.
    ReportedRun(const ReportedRun&) = delete;

    // Must stay above `event`: members are initialized in the order of their declaration, and the
    // event is built from these two.
    const Reward soFar, here;
    const AnalyticsManager::ConquestRun event;
};

// A missing fee is reported as 0, the same as a fee without hard currency.
int64_t HardOf(const std::optional<Price>& fee) {
    return fee ? fee->hard : 0;
}

}  // namespace

void MetagameStratoConquestRequestor::GetSummary(OnSuccess<> success, OnFailure failure) {
    auto received = [=, this](const protos::StratoConquestSummaryResult& reply) {
        caches.stratoConquest->UpdateCache(reply);
        success();
    };
    Fetch<protos::StratoConquestSummaryResult>(pace, 0.1f, "metagame.stratoConquestHandler.getSummary",
                                               protos::Response(), received, std::move(failure));
}

// Sends one action for a tower. `busy` is taken by reference and must outlive the request, which
// is why callers pass members. Returns false without sending anything if no tower can be entered.
template <class Reply>
bool MetagameStratoConquestRequestor::Play(bool& busy, const std::string& method, const std::string& towerId,
                                           OnSuccess<Reply> success, OnFailure failure) {
    // While a request of this kind is running, the check is skipped and RequestOnce alone decides
    // what happens to the second call. The caller then gets no misleading error about missing
    // towers.
    if (!busy && !caches.stratoConquest->HasTowersAvailable()) {
        Logger::LogError(
            "<StratoConquestRequestor> Strato Conquest is not available. Config is null or no towers are available.");
        Fail(failure, MetagameClientErrors::BadRequest);
        return false;
    }
    protos::StratoConquestTowerIdParam args;
    args.set_tower_id(towerId);
    return RequestOnce<Reply>(busy, "metagame.stratoConquestHandler." + method, args, std::move(success),
                              std::move(failure), {.shouldHandleError = false});
}

bool MetagameStratoConquestRequestor::StartRun(const std::string& towerId, OnSuccess<> success, OnFailure failure) {
    auto started = [=, this](const protos::StratoConquestStartResult& reply) {
        MetagameStratoConquestCache& conquest = *caches.stratoConquest;
        const StratoConquestTowerCache* tower = conquest.FindTower(towerId);
        // Must be read before UpdateCache, which takes the run that starts now off the count.
        // Afterwards, the last free run would look like a paid one.
        const bool isFree = tower && tower->FreeRunsAvailable() > 0;
        // The amount from the server takes precedence. If it is missing, a start with a free run
        // costs 0, and any other costs the entry fee for the player's tier. So with a fee of 50,
        // no free runs and no amount in the reply, 50 is deducted.
        const int64_t paid = reply.has_paid() ? reply.paid().value()
                             : isFree         ? 0
                                              : HardOf(conquest.GetEntryFee(towerId));
        caches.player->AddHardCurrency(-paid, "stratoConquestStartRun");
        AnalyticsManager::StratoConquestEnter(towerId, reply.run_id(), paid, tower ? tower->TerritoryCount() : 0);
        conquest.UpdateCache(towerId, reply);
        // Comes after UpdateCache, which sets the run id and the free runs but leaves the status
        // alone. The callback then finds a run that is ready for its first card.
        conquest.ChangeTowerStatus(towerId, StratoConquestTowerCache::StateDrawingCard);
        success();
    };
    return Play<protos::StratoConquestStartResult>(starting, "startRun", towerId, started, std::move(failure));
}

bool MetagameStratoConquestRequestor::WithdrawnCard(const std::string& towerId, OnSuccess<> success,
                                                    OnFailure failure) {
    auto drawn = [=, this](const protos::StratoConquestWithdrawnCardResult& reply) {
        MetagameStratoConquestCache& conquest = *caches.stratoConquest;
        if (const StratoConquestTowerCache* tower = conquest.FindTower(towerId)) {
            // Reports the territory and status in which the card was drawn, so it must come before
            // AdvanceTower. The temporary run lives until the call returns, which keeps the
            // rewards that its event refers to alive.
            AnalyticsManager::CardSelected(ReportedRun(towerId, *tower).event, Reward::BuildReward(reply.won_reward()),
                                           reply.lose());
        }
        // Stores the won reward as part of the last card. It isn't added to the rewards of the
        // tower here; MergeWithCurrentRewards does that.
        conquest.UpdateCache(reply);
        success();
        // Runs after the callback, so that the callback still sees the territory of this card and
        // not the next one.
        conquest.AdvanceTower(towerId, reply.lose());
    };
    return Play<protos::StratoConquestWithdrawnCardResult>(drawing, "withdrawnCard", towerId, drawn,
                                                           std::move(failure));
}

bool MetagameStratoConquestRequestor::PurchaseKeepPlaying(const std::string& towerId, OnSuccess<> success,
                                                          OnFailure failure) {
    auto purchased = [=, this](const protos::Response&) {
        MetagameStratoConquestCache& conquest = *caches.stratoConquest;
        // Depends on the number of retries, so it must be read before IncreaseRetries. With prices
        // 10 and 20, the first continue costs 10; read afterwards, the fee would be 20.
        const std::optional<Price> fee = conquest.GetContinueFee(towerId);
        if (const StratoConquestTowerCache* tower = conquest.FindTower(towerId)) {
            AnalyticsManager::PurchasedRetry(ReportedRun(towerId, *tower).event, HardOf(fee));
        }
        Pay(fee, "stratoConquestContinueRun");
        conquest.IncreaseRetries(towerId);
        success();
        // During the callback the tower is still waiting for the end decision, though the retry is
        // already counted. Only then may the next card be drawn.
        conquest.ChangeTowerStatus(towerId, StratoConquestTowerCache::StateDrawCardAfterContinue);
    };
    return Play<protos::Response>(continuing, "purchaseKeepPlaying", towerId, purchased, std::move(failure));
}

bool MetagameStratoConquestRequestor::EndRun(const std::string& towerId, OnSuccess<Reward> success, OnFailure failure) {
    auto ended = [=, this](const protos::Rewards& reply) {
        MetagameStratoConquestCache& conquest = *caches.stratoConquest;
        if (const StratoConquestTowerCache* tower = conquest.FindTower(towerId)) {
            // The cache forgets the territory, the retries and the collected rewards in EndRun, so
            // the report is made first. The fee tells what another continue would have cost at
            // this point.
            AnalyticsManager::ConquestEnd(ReportedRun(towerId, *tower).event, HardOf(conquest.GetContinueFee(towerId)));
        }
        const Reward reward = Reward::BuildReward(reply);
        // What the player receives is the server's reply, not the rewards that the cache collected
        // during the run. A run can end with nothing, and then no reward is applied.
        if (!reward.IsEmpty()) rewardApplier.ApplyReward(reward, "stratoConquestEndRun");
        conquest.EndRun(towerId);
        // The tower is already reset here, so the callback gets the rewards as an argument.
        success(reward);
    };
    return Play<protos::Rewards>(ending, "endRun", towerId, ended, std::move(failure));
}

void MetagameStratoConquestRequestor::Pay(const std::optional<Price>& fee, std::string_view reason) {
    // AddHardCurrency takes a change of the balance, so a fee of 10 is passed as -10. Without a
    // fee, the balance isn't touched.
    if (fee) caches.player->AddHardCurrency(-fee->hard, reason);
}

}  // namespace Stratolance
