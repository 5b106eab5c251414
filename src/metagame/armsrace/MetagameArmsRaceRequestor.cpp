/*
 * Keeps the arms race cache up to date and claims milestones. The constructor registers the object
 * for ticks, and each tick first handles the start of a new inner event, then decides whether to
 * fetch. A fetch loads the configuration and the events together, because the cache needs both to
 * count points. A claim applies its rewards to the player, except for points for the race, which
 * go to the arms race cache.
 */
#include "metagame/armsrace/MetagameArmsRaceRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/Reward.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/arms_race.pb.h"

namespace Stratolance {

MetagameArmsRaceRequestor::MetagameArmsRaceRequestor(const MetagameServices& services) : MetagameRequestor(services) {
    ticks.AddRunner(*this);
}

void MetagameArmsRaceRequestor::ExecuteOnTick() {
    const MetagameArmsRaceCache& race = *caches.armsRace;
    // Waiting for a running fetch keeps the steps below from changing events that its reply is
    // about to replace.
    if (!client.IsConnected() || fetching) return;
    const InnerEventInfo* today = race.GetActiveInnerEventInfo();
    // Between two inner events the last known start is used, so nothing counts as new until the
    // next one begins.
    const Engine::DateTime begun = today ? today->startDate : lastEvent;
    // The first event seen is only remembered. Otherwise the start of the game would look like the
    // start of a new event.
    if (lastEvent == Engine::DateTime()) lastEvent = begun;
    if (begun > lastEvent) {
        lastEvent = begun;
        caches.inbox->ForceDirty();  // fetches the rewards of the last event that the player didn't claim
        caches.armsRace->AddUnclaimedPoints();
    }
    // The first fetch happens even if the feature is disabled, since the configuration that could
    // enable it comes with the reply.
    if (race.IsConfigUpdated() && !race.IsOuterEventInvalidated()) return;
    if (AppDateTime::UtcNow() < nextFetch) return;
    // Set before the request is sent, so that a failed fetch, or a reply without events, is tried
    // again at most once a minute.
    nextFetch = AppDateTime::UtcNow().AddMinutes(1);
    GetArmsRaceEvents();
}

// The lambda copies the callbacks before failure is moved into LogFailure. A repeated fetch thus
// starts with the unwrapped callback, and a failure is logged once instead of once for each round.
void MetagameArmsRaceRequestor::GetArmsRaceEvents(OnSuccess<> success, OnFailure failure) {
    const int before = caches.armsRace->ActionsCount();
    auto received = [=, this](const protos::GetArmsRaceEventsResponse& reply) {
        // The score may lack the points for what the player has done in the meantime.
        if (caches.armsRace->ActionsCount() != before) return GetArmsRaceEvents(success, failure);
        // Loaded before UpdateEventCache, whose observers may look up the new events in this
        // configuration.
        configs.ArmsRaceData().ArmsRaceConfig().LoadFromProto(reply.arms_race_config());
        caches.armsRace->SetScoreOutdated(true);
        caches.armsRace->SetConfigUpdated();
        caches.armsRace->UpdateEventCache({reply.outer_events().begin(), reply.outer_events().end()});
        success();
    };
    RequestOnce<protos::GetArmsRaceEventsResponse>(
        fetching, "metagame.armsRaceHandler.getArmsRaceEvents", protos::Response(), received,
        LogFailure(std::move(failure), "<MetagameArmsRaceRequestor> Failed to get arms race events: {0} / {1}"), {});
}

// True only if the cache knows that the milestone is claimed. For another race, or an inner event
// that isn't the running one, it returns false and leaves the decision to the server.
static bool IsClaimed(const MetagameArmsRaceCache& race, const std::string& outerId, const std::string& innerId,
                      int64_t milestoneScore) {
    const OuterEventInfo* outer = race.CurrentOuterEventInfo();
    const InnerEventInfo* inner = race.GetActiveInnerEventInfo();
    if (!outer || outer->outerEventUniqueId != outerId) return false;
    if (!innerId.empty() && (!inner || inner->innerEventUniqueId != innerId)) return false;
    const MilestoneStatus& status = innerId.empty() ? outer->milestoneStatus : inner->milestonesClaimStatus;
    const auto milestone = status.find(milestoneScore);
    return milestone != status.end() && milestone->second;
}

void MetagameArmsRaceRequestor::ClaimMilestone(const std::string& outerEventUniqueId,
                                               const std::string& innerEventUniqueId, int64_t milestoneScore,
                                               OnSuccess<protos::ClaimArmsRaceMilestoneResponse> success,
                                               OnFailure failure) {
    // The player may tap twice before the screen shows the milestone as claimed.
    if (IsClaimed(*caches.armsRace, outerEventUniqueId, innerEventUniqueId, milestoneScore)) {
        return Fail(failure, MetagameClientErrors::BadRequest);
    }
    // Identifies the claim in claims, so that claims of different milestones are kept apart. Inner
    // event "day2" of race "race7" at score 500 gives "race7/day2/500", and a milestone of the
    // race itself gives "race7//500".
    const std::string milestone = outerEventUniqueId + "/" + innerEventUniqueId + "/" + std::to_string(milestoneScore);
    // False means that this call must not send a request. Both callbacks have been handed to
    // claims by then, and are reached through Succeed or Failing with the same key.
    if (!claims.Await(milestone, std::move(success), std::move(failure))) return;
    auto claimed = [=, this](const protos::ClaimArmsRaceMilestoneResponse& reply) {
        Reward reward = Reward::BuildReward(reply.rewards());
        // Loot box contents are merged in, so that everything is applied to the player in one
        // step.
        for (auto& box : reply.lootbox_reward()) reward.MergeReward(Reward::BuildReward(box.rewards()));
        // If the event has ended since the claim, AddUnclaimedPoints may have counted the points already.
        const bool isNew = caches.armsRace->SetMilestoneClaimed(innerEventUniqueId, milestoneScore);
        // Points for the race are no items: they count for its score.
        std::erase_if(reward.consumables, [&](const RewardConsumable& item) {
            // Race points are erased even if they were counted before, as ApplyReward must not
            // receive them as an item.
            if (item.itemId != ArmsRaceReward::milestoneScoreType) return false;
            if (isNew) caches.armsRace->AddOuterEventScoreInCache(item.amount);
            return true;
        });
        rewardApplier.ApplyReward(reward, "armsRace Milestone Claim");
        // Built anew from the reply, because reward now includes the loot box contents and lacks
        // the race points.
        AnalyticsManager::ArmsRaceMilestoneClaim(outerEventUniqueId, innerEventUniqueId, milestoneScore,
                                                 Reward::BuildReward(reply.rewards()));
        claims.Succeed(milestone, reply);
    };
    protos::ClaimArmsRaceMilestoneArgs args;
    args.set_outer_event_unique_id(outerEventUniqueId);
    args.set_inner_event_unique_id(innerEventUniqueId);
    args.set_milestone_score(milestoneScore);
    Request<protos::ClaimArmsRaceMilestoneResponse>(
        "metagame.armsRaceHandler.claimMilestone", args, claimed,
        LogFailure(claims.Failing(milestone),
                   "<MetagameArmsRaceRequestor> Failed to claim arms race milestone: {0} / {1}"));
}

// This and the two functions below call the server's cheat handler without arguments. They change
// no cache themselves, so the events stored here stay as they are until the next fetch.
void MetagameArmsRaceRequestor::MigrateFromEvent(OnSuccess<> success, OnFailure failure) {
    Request("metagame.armsRaceCheatsHandler.migrateFromEvent", nullptr, std::move(success),
            LogFailure(std::move(failure), "Failed to migrate from event: {0} / {1}"));
}
void MetagameArmsRaceRequestor::MigrateToNextInnerEvent(OnSuccess<> success, OnFailure failure) {
    Request("metagame.armsRaceCheatsHandler.migrateToNextInnerEvent", nullptr, std::move(success),
            LogFailure(std::move(failure), "Failed to migrate to the next inner event: {0} / {1}"));
}
void MetagameArmsRaceRequestor::MigrateToNextOuterEvent(OnSuccess<> success, OnFailure failure) {
    Request("metagame.armsRaceCheatsHandler.migrateToNextOuterEvent", nullptr, std::move(success),
            LogFailure(std::move(failure), "Failed to migrate to the next outer event: {0} / {1}"));
}

}  // namespace Stratolance
