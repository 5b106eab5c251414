#include "protocol/account_match/base.pb.h"
#include "protocol/economy/battle_pass.pb.h"
#include "protocol/social/strato_cup.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Lootboxes.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

constexpr int FreeLane = 1, PremiumLane = 2;
constexpr int64_t OneDay = 24 * 3600;

struct MissionKind {
    const char* type;
    int target;
    int (*count)(const protos::PlayerEndMatchResult& result, bool won);
};
constexpr MissionKind MissionKinds[] = {
    {"winGames", 2, [](auto&, bool won) { return won ? 1 : 0; }},
    {"getKills", 12, [](auto& result, bool) { return result.kills(); }},
    {"evadeMissiles", 8, [](auto& result, bool) { return result.total_evades(); }},
};

/// Seasons follow each other; their number is part of a pass's id.
int64_t SeasonOf(const BattlePassOffer& offer) {
    return UnixNow() / (offer.days * OneDay);
}
int64_t PassId(const Request& request, const BattlePassOffer& offer) {
    return SeasonOf(offer) * 10 + (&offer - request.content.battlePasses.data()) + 1;
}

localserver::BattlePassRecord& ProgressOf(Account& player, int64_t passId) {
    auto& passes = *player.record.mutable_battle_passes();
    for (auto& pass : passes) {
        if (pass.id() == passId) return pass;
    }
    EraseIf(passes, [&](auto& pass) { return pass.id() % 10 == passId % 10; });  // of earlier seasons
    passes.Add()->set_id(passId);
    return passes[passes.size() - 1];
}

/// New ones every day.
void RenewMissions(localserver::BattlePassRecord& progress) {
    const int64_t today = UnixNow() / OneDay;
    if (progress.mission_day() == today) return;
    progress.set_mission_day(today);
    progress.clear_mission_scores();
    for (size_t i = 0; i < std::size(MissionKinds); ++i) progress.add_mission_scores(0);
}

int ClaimKey(int milestone, int lane) {
    return milestone * 10 + lane;
}
bool IsClaimed(const localserver::BattlePassRecord& progress, int milestone, int lane) {
    return std::ranges::find(progress.claimed(), ClaimKey(milestone, lane)) != progress.claimed().end();
}

const SimpleRewardOffer& RewardOn(const BattlePassOffer& offer, int milestone, int lane) {
    auto& rewards = lane == PremiumLane ? offer.premium : offer.free;
    return rewards.at(size_t(milestone) % rewards.size());
}

protos::BattlePass DescribePass(const Request& request, Account& player, const BattlePassOffer& offer) {
    localserver::BattlePassRecord& progress = ProgressOf(player, PassId(request, offer));
    RenewMissions(progress);
    protos::BattlePass pass;
    pass.set_id(progress.id());
    pass.set_type(offer.type);
    pass.set_theme(offer.theme);
    pass.set_localization_key(offer.localizationKey);
    pass.set_premium_product_id(offer.premiumProductId);
    pass.set_paid_for_premium(progress.premium());
    pass.set_start_date(SeasonOf(offer) * offer.days * OneDay);
    pass.set_end_date(pass.start_date() + offer.days * OneDay);
    pass.set_current_experience(progress.experience());
    for (int i = 0; i < offer.milestones; ++i) {
        protos::Milestone& milestone = *pass.add_milestones();
        milestone.set_index(i);
        milestone.set_points(int64_t(i + 1) * offer.pointsPerMilestone);
        milestone.set_completed(progress.experience() >= milestone.points());
        milestone.set_claimed(IsClaimed(progress, i, FreeLane) && IsClaimed(progress, i, PremiumLane));
        if (milestone.completed()) pass.set_level(i + 1);
        for (int lane : {FreeLane, PremiumLane}) {
            protos::Achievement& achievement = *milestone.add_achievements();
            achievement.mutable_lane()->set_index(lane);
            achievement.mutable_lane()->set_name(lane == FreeLane ? "free" : "premium");
            achievement.set_claimed(IsClaimed(progress, i, lane));
            const SimpleRewardOffer& reward = RewardOn(offer, i, lane);
            *achievement.mutable_rewards() = reward.AsRewards();
            if (reward.type == "lootbox") {
                auto& box = *achievement.add_lootboxes();
                box.set_quality(reward.category);
                box.set_amount(reward.amount);
            }
        }
    }
    pass.set_next_experience(pass.milestones(std::min(pass.level(), offer.milestones - 1)).points());
    for (size_t i = 0; i < std::size(MissionKinds); ++i) {
        protos::BattlePassMission& mission = *pass.add_missions();
        mission.set_type(MissionKinds[i].type);
        mission.set_slot(int(i) + 1);
        mission.set_target(MissionKinds[i].target);
        mission.set_score(progress.mission_scores(int(i)));
        mission.set_xp_reward(offer.pointsPerMilestone / 2);
        mission.set_battle_pass_id(pass.id());
        mission.set_is_premium(i + 1 == std::size(MissionKinds));
    }
    return pass;
}

protos::GetActiveBattlePassesResponse GetActivePasses(Request& request, const protos::Response&) {
    protos::GetActiveBattlePassesResponse reply;
    for (auto& offer : request.content.battlePasses) {
        *reply.add_battle_passes() = DescribePass(request, request.Player(), offer);
    }
    return reply;
}

/// Adds what a lane of a milestone gives to the reply; the code tells why it gives nothing.
const char* ClaimLane(Request& request, int64_t passId, int milestone, int lane, const std::string& aircraftId,
                      protos::ClaimRewardsResponse& reply) {
    Account& player = request.Player();
    for (auto& offer : request.content.battlePasses) {
        if (PassId(request, offer) != passId) continue;
        localserver::BattlePassRecord& progress = ProgressOf(player, passId);
        if (lane == PremiumLane && !progress.premium()) return Codes::BattlePassNotPurchased;
        const bool reached = milestone >= 0 && milestone < offer.milestones &&
                             progress.experience() >= int64_t(milestone + 1) * offer.pointsPerMilestone;
        if (!reached || (lane != FreeLane && lane != PremiumLane) || IsClaimed(progress, milestone, lane)) {
            return Codes::BadRequest;
        }
        const SimpleRewardOffer& reward = RewardOn(offer, milestone, lane);
        // It would be lost without one of the player's aircraft.
        if (reward.type == "paintJob" && !player.FindAircraft(aircraftId)) return Codes::BadRequest;
        progress.add_claimed(ClaimKey(milestone, lane));
        protos::Rewards rewards = reward.AsRewards();
        for (auto& paintJob : *rewards.mutable_paint_jobs()) paintJob.set_aircraft_id(aircraftId);
        player.Grant(rewards);
        AddRewards(rewards, *reply.mutable_rewards());
        for (int i = 0; reward.type == "lootbox" && i < reward.amount; ++i) {
            protos::LootboxReward& box = *reply.add_lootbox_reward();
            box.set_quality(reward.category);
            *box.mutable_rewards() = OpenLootbox(request.content, player, reward.category);
        }
        return "";
    }
    return Codes::BattlePassEnded;
}

protos::ClaimRewardsResponse ClaimMilestoneLane(Request& request, const protos::ClaimMilestoneLaneArgs& args) {
    protos::ClaimRewardsResponse reply;
    reply.mutable_rewards();
    reply.set_error_code(
        ClaimLane(request, args.battle_pass_id(), args.milestone_index(), args.lane_index(), args.extra_data(), reply));
    return reply;
}

protos::ClaimRewardsResponse ClaimMultipleMilestones(Request& request,
                                                     const protos::ClaimMultipleMilestonesArgs& args) {
    protos::ClaimRewardsResponse reply;
    reply.mutable_rewards();
    const char* error = "";
    bool any = false;
    for (auto& lane : args.milestone_map()) {
        for (int milestone : lane.value().milestones()) {
            const char* result = ClaimLane(request, args.battle_pass_id(), milestone, lane.key(), {}, reply);
            *result ? error = result : (any = true, "");
        }
    }
    if (!any) reply.set_error_code(error);
    return reply;
}

}  // namespace

void BuyBattlePassPremium(const Request& request, Account& player, const std::string& productId) {
    for (auto& offer : request.content.battlePasses) {
        if (offer.premiumProductId == productId) ProgressOf(player, PassId(request, offer)).set_premium(true);
    }
}

void CountMatchForBattlePasses(const Request& request, Account& player, const protos::PlayerEndMatchResult& result,
                               bool won, protos::EndMatchResponseItem& earned) {
    for (auto& offer : request.content.battlePasses) {
        localserver::BattlePassRecord& progress = ProgressOf(player, PassId(request, offer));
        RenewMissions(progress);
        int64_t points = result.score() / 10;
        auto& missions = *Protocol::At(*earned.mutable_battle_pass_missions(), progress.id()).mutable_value();
        for (int i = 0; i < int(std::size(MissionKinds)); ++i) {
            const MissionKind& kind = MissionKinds[size_t(i)];
            const bool premium = i + 1 == int(std::size(MissionKinds));
            const int before = progress.mission_scores(i);
            if (before >= kind.target || (premium && !progress.premium())) continue;
            progress.set_mission_scores(i, std::min(before + kind.count(result, won), kind.target));
            if (progress.mission_scores(i) >= kind.target) points += offer.pointsPerMilestone / 2;
            Protocol::Set(*missions.mutable_missions(), i + 1, progress.mission_scores(i));
        }
        progress.set_experience(progress.experience() + points);
        Protocol::Set(*earned.mutable_battle_pass_delta_points(), progress.id(), int(points));
    }
}

void AddBattlePassRoutes(Routes& routes) {
    routes.Add("battlePassHandler.getActiveBattlePasses", GetActivePasses);
    routes.Add("battlePassHandler.claimMilestoneLane", ClaimMilestoneLane);
    routes.Add("battlePassHandler.claimMultipleMilestones", ClaimMultipleMilestones);
}

}  // namespace Stratolance::Local
