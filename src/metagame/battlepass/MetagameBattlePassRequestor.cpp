/*
 * Keeps the cached battle passes fresh and sends claims for their milestones. The tick watches for
 * an expired pass and then goes through RefreshBattlePasses, the same path that callers use. Both
 * public claim functions build their own arguments and end in Claim, which shares answers between
 * equal claims, applies the reward, marks the milestones in the cache and only then reports
 * success.
 */
#include "metagame/battlepass/MetagameBattlePassRequestor.h"

#include <algorithm>

#include "data/RemoteConfigCollection.h"
#include "data/progress/BattlePassData.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "metagame/battlepass/MetagameBattlePassCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/battle_pass.pb.h"
#include "protocol/social/strato_cup.pb.h"

namespace Stratolance {

MetagameBattlePassRequestor::MetagameBattlePassRequestor(const MetagameServices& services)
    : MetagameRequestor(services) {
    ticks.AddRunner(*this);
}

void MetagameBattlePassRequestor::ExecuteOnTick() {
    // The server may still return a pass that has ended.
    constexpr double SecondsBetweenLooks = 60;
    // The game doesn't notice if its clock is up to this many seconds ahead of the server's. If it asked right at
    // midnight, it might get the old missions and keep them for a day.
    constexpr double ClockTolerance = 10;
    // Games wait for different times, so that they don't all ask at once at midnight.
    constexpr int LongestWait = 10;
    const double now = Engine::World::Current().Time().UnscaledNow();
    // While no pass has expired, this keeps moving the next look 10 seconds ahead. If a pass
    // expires at second 1000, the first look comes at about 1010 and the following one at about
    // 1070. The maximum preserves a later time that is already set, so a successful fetch doesn't
    // shorten the 60 seconds.
    if (!caches.battlePass->HasExpiredPass()) nextLook = std::max(nextLook, now + ClockTolerance);
    // Without a connection, nextLook stays as it is, so the look happens on the first due tick
    // after reconnecting.
    if (now < nextLook || !client.IsConnected()) return;
    nextLook = now + SecondsBetweenLooks;
    pace.Start(LongestWait, [this] {
        // Sends nothing if a screen has fetched the passes in the meantime.
        RefreshBattlePasses(false, [this](bool) { pace.Succeeded(); }, [this](const MetagameError&) { pace.Failed(); });
    });
}

void MetagameBattlePassRequestor::RefreshBattlePasses(bool forceRefresh, OnSuccess<bool> success, OnFailure failure) {
    // Answers from the cache, before the function returns, if no request is needed. While battle
    // passes are disabled in the configuration, even forceRefresh sends nothing.
    if (!configs.BattlePassData().Enabled() || (!forceRefresh && !caches.battlePass->IsExpired())) {
        return success(!caches.battlePass->IsBattlePassEmpty());
    }
    auto received = [=, this](const protos::GetActiveBattlePassesResponse& reply) {
        // The cache must be updated first, because the answer is read from it and callers may look
        // at the new passes at once.
        caches.battlePass->UpdateCache(reply);
        success(!caches.battlePass->IsBattlePassEmpty());
    };
    Request<protos::GetActiveBattlePassesResponse>("metagame.battlePassHandler.getActiveBattlePasses",
                                                   protos::Response(), received, std::move(failure),
                                                   {.shouldHandleError = false});
}

void MetagameBattlePassRequestor::ClaimBattlePassMilestoneLane(int64_t battlePassId, int milestone, int lane,
                                                               const std::string& aircraftId,
                                                               OnSuccess<protos::ClaimRewardsResponse> success,
                                                               OnFailure failure) {
    protos::ClaimMilestoneLaneArgs args;
    args.set_battle_pass_id(battlePassId);
    args.set_milestone_index(milestone);
    args.set_lane_index(lane);
    args.set_extra_data(aircraftId);
    // A single claim is passed on as a map with one lane and one index, so Claim can mark it in
    // the cache like a claim of several.
    Claim("claimMilestoneLane", args, battlePassId, {{lane, {milestone}}}, std::move(success), std::move(failure));
}

void MetagameBattlePassRequestor::ClaimBattlePassMultipleMilestones(int64_t battlePassId,
                                                                    const BattlePassMilestonesByLane& milestones,
                                                                    OnSuccess<protos::ClaimRewardsResponse> success,
                                                                    OnFailure failure) {
    protos::ClaimMultipleMilestonesArgs args;
    args.set_battle_pass_id(battlePassId);
    for (auto& [lane, indices] : milestones) {
        auto& collection = *Protocol::At(*args.mutable_milestone_map(), lane).mutable_value();
        for (int index : indices) collection.add_milestones(index);
    }
    Claim("claimMultipleMilestones", args, battlePassId, milestones, std::move(success), std::move(failure));
}

void MetagameBattlePassRequestor::Claim(const std::string& method, const Quenza::Body& argument, int64_t battlePassId,
                                        const BattlePassMilestonesByLane& milestones,
                                        OnSuccess<protos::ClaimRewardsResponse> success, OnFailure failure) {
    // Builds a key from the pass, the lanes and their milestones. Pass 7 with milestones 3 and 4
    // in lane 0 and milestone 3 in lane 1 gives "7/0,3,4/1,3". The separators keep milestone 12
    // apart from milestones 1 and 2.
    std::string id = std::to_string(battlePassId);
    for (auto& [lane, indices] : milestones) {
        id += "/" + std::to_string(lane);
        for (int index : indices) id += "," + std::to_string(index);
    }
    // The callbacks now belong to claims, so each later outcome has to be reported through it
    // under the same id. Otherwise the callers would get no answer.
    if (!claims.Await(id, std::move(success), std::move(failure))) return;
    const bool claimsSeveral = method == "claimMultipleMilestones";
    auto claimed = [=, this](const protos::ClaimRewardsResponse& reply) {
        // A refused claim can arrive as a normal reply with an error code. It has to be caught
        // before the reward is applied and the milestones are marked.
        if (!reply.error_code().empty()) {
            if (claimsSeveral) {
                Logger::LogError("<MetagameBattlePassRequestor> Returned with error #{0}", Protocol::ToText(reply));
            }
            return Fail(claims.Failing(id), reply.error_code());
        }
        // The server has opened the lootboxes already, so their contents are part of the reward.
        Reward reward = Reward::BuildReward(reply.rewards());
        for (auto& box : reply.lootbox_reward()) reward.MergeReward(Reward::BuildReward(box.rewards()));
        rewardApplier.ApplyReward(reward, "battlePass");
        // Does nothing if a fetch has removed the pass in the meantime, but the player keeps the
        // reward applied above.
        caches.battlePass->SetMilestonesClaimed(battlePassId, milestones);
        claims.Succeed(id, reply);
    };
    // Wraps the shared failure in a logging one only for claims of several milestones.
    OnFailure failed = claims.Failing(id);
    if (claimsSeveral) {
        failed = LogFailure(
            failed, "<MetagameBattlePassRequestor> Failed to get battle pass with error [code: {0}] [message: {1}]");
    }
    Request<protos::ClaimRewardsResponse>("metagame.battlePassHandler." + method, argument, claimed, failed);
}

}  // namespace Stratolance
