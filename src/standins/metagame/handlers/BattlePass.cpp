/*
 * Runs the seasons, missions and rewards of battle passes, using the records in a player's
 * account. Requests, purchases and matches reach a record through ProgressOf, which picks or
 * starts the season and mails what was left unclaimed in ended ones, so even a lookup can change
 * the account. Matches turn score and finished missions into experience, experience reaches
 * milestones, and a claim gives a milestone's reward in one lane. The claimed keys in the record
 * keep a reward from being given twice, whether by claim or by mail.
 */
#include "data/progress/BattlePassRules.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/economy/battle_pass.pb.h"
#include "protocol/social/strato_cup.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Lootboxes.h"
#include "standins/metagame/MatchGoals.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

/// Returns one of the missions of a day, which is counted from 1970. The last slot is for players with the premium
/// pass.
const MissionOffer& MissionOfDay(const BattlePassOffer& offer, int64_t day, int slot) {
    // Successive days walk through the list and wrap at its end. With 3 missions a day and 10 in
    // the list, slot 1 of day 5 is entry (5 * 3 + 1) % 10 = 6.
    return offer.missions.at(size_t(day * BattlePassMissions::PerDay + slot) % offer.missions.size());
}

/// Returns the points of the last milestone. Players can't collect more.
int64_t MostPoints(const BattlePassOffer& offer) {
    return int64_t(offer.milestones) * offer.pointsPerMilestone;
}

// Packs a milestone and a lane into one number for the record: milestone 3 in lane 1 becomes 31.
// Keys are unique only while lanes are below 10, and stored records depend on this formula.
int ClaimKey(int milestone, int lane) {
    return milestone * 10 + lane;
}
bool IsClaimed(const localserver::BattlePassRecord& progress, int milestone, int lane) {
    return std::ranges::find(progress.claimed(), ClaimKey(milestone, lane)) != progress.claimed().end();
}

// A reward list may be shorter than the number of milestones; it then repeats, so with 10 rewards
// milestone 12 gets entry 2. Every lane other than Premium falls back to the free list, so callers
// have to check the lane first.
const SimpleRewardOffer& RewardOn(const BattlePassOffer& offer, int milestone, int lane) {
    auto& rewards = lane == BattlePassLanes::Premium ? offer.premium : offer.free;
    return rewards.at(size_t(milestone) % rewards.size());
}

/// Sends rewards that the player reached in an earlier season but didn't claim to the inbox.
void SendUnclaimed(const ServerContent& content, Account& player, const BattlePassOffer& offer,
                   localserver::BattlePassRecord& progress) {
    protos::Rewards rewards;
    // Thresholds rise with the index, so the loop can stop at the first milestone that wasn't
    // reached. With 100 points per milestone and 250 points, it handles 0 and 1.
    for (int i = 0; i < offer.milestones && progress.experience() >= int64_t(i + 1) * offer.pointsPerMilestone; ++i) {
        for (int lane : {BattlePassLanes::Free, BattlePassLanes::Premium}) {
            if (IsClaimed(progress, i, lane) || (lane == BattlePassLanes::Premium && !progress.premium())) continue;
            // ProgressOf calls this again for ended seasons as long as they are remembered. The
            // stored key makes those later calls skip the reward.
            progress.add_claimed(ClaimKey(i, lane));
            const SimpleRewardOffer& reward = RewardOn(offer, i, lane);
            protos::Rewards one = player.OfOwnTier(reward.AsRewards());
            // Nobody is there to choose an aircraft, so paint jobs go to the one that is selected
            // now.
            for (auto& paintJob : *one.mutable_paint_jobs()) {
                paintJob.set_aircraft_id(player.SelectedAircraft().aircraft_id());
            }
            AddRewards(one, rewards);
            // The contents are drawn here, so the letter holds the rewards themselves instead of
            // boxes.
            for (int box = 0; reward.type == "lootbox" && box < reward.amount; ++box) {
                AddRewards(DrawLootbox(content, player, reward.category), rewards);
            }
        }
    }
    if (rewards.ByteSizeLong() == 0) return;
    const int64_t patience = progress.premium() ? 365 * Day : 30 * Day;  // nobody loses what they paid for
    SendToInbox(player, "battlePass", "arena_season_rewards", WithNewLooks(content, player, rewards), patience);
}

/// Earlier versions stored only an id, made of the season's number and the pass's place in the configuration.
void CompleteOldRecords(const ServerContent& content, Account& player) {
    for (auto& season : *player.record.mutable_battle_passes()) {
        // Id 523 means season 52 of the third pass, at place 2. An id that ends in 0 gives -1,
        // which becomes a huge size_t and fails the bounds check below.
        const size_t place = size_t(season.id() % 10 - 1);
        // A record with an end is already complete and must keep its dates, even if the configured
        // length has changed since.
        if (season.end() != 0 || place >= content.battlePasses.size()) continue;
        const BattlePassOffer& offer = content.battlePasses[place];
        season.set_type(offer.type);
        // Seasons are counted from 1970 in lengths of the pass: season 52 of a 28-day pass starts
        // on day 1456.
        season.set_start(season.id() / 10 * offer.days * Day);
        season.set_end(season.start() + offer.days * Day);
    }
}

/// Returns when the season that all players have today began, in Unix seconds.
int64_t StartOfSeason(const BattlePassOffer& offer) {
    // The integer division rounds down to a multiple of the length. On day 20000 with 30-day
    // seasons, the season began on day 666 * 30 = 19980.
    return Today() / offer.days * offer.days * Day;
}

/// Makes the record today's season.
void BeginSeason(const ServerContent& content, Account& player, const BattlePassOffer& offer,
                 localserver::BattlePassRecord& season) {
    // The id needs the offer's position, so `offer` must be the element of content.battlePasses
    // itself, not a copy. On day 20000, a 30-day pass in first place gets 6661, or 6671 if that is
    // taken; steps of 10 keep the last digit for the place. Experience, claims and premium aren't
    // touched, so a record that is moved to today keeps them.
    const auto& passes = player.record.battle_passes();
    // Version 1.1 finds a season by this id, so players keep it if the operator goes back to that version.
    int64_t id = Today() / offer.days * 10 + (&offer - content.battlePasses.data()) + 1;
    while (std::ranges::count(passes, id, &localserver::BattlePassRecord::id) > 0) id += 10;
    season.set_id(id);
    season.set_type(offer.type);
    season.set_start(StartOfSeason(offer));
    season.set_end(season.start() + offer.days * Day);
}

/// Returns the player's progress in the current season. Some other seasons are kept as well, even later ones: if the
/// clock was wrong for a day, the player mustn't lose a pass that they paid for. A season that has begun keeps its end
/// even if the configuration changes.
localserver::BattlePassRecord& ProgressOf(const ServerContent& content, Account& player, const BattlePassOffer& offer) {
    constexpr int RememberedSeasons = 4;
    // This has to come first: without a type and an end, old records would be passed over below.
    CompleteOldRecords(content, player);
    auto& passes = *player.record.mutable_battle_passes();
    localserver::BattlePassRecord *current = nullptr, *later = nullptr;
    int seasons = 0;
    for (auto& season : passes) {
        if (season.type() != offer.type) continue;
        ++seasons;
        // The end is exclusive: a season is over in the very second that it names.
        if (season.end() <= UnixNow()) {
            SendUnclaimed(content, player, offer, season);
        } else {
            (season.start() <= UnixNow() ? current : later) = &season;
        }
    }
    if (!current && later && WasClockAhead(player.record.clock(), offer.days * Day)) {
        BeginSeason(content, player, offer, *later);
    }
    // A pass bought while the clock was ahead sits in the later record, so it is made valid for
    // the current season too.
    if (current && later && later->premium()) current->set_premium(true);
    // A later season that wasn't moved to today is used as it is. DescribePass then shows today's
    // dates for it.
    if (current || later) return current ? *current : *later;
    // Here all seasons of this type are over and the loop has sent their rewards, so dropping the
    // first, which was added earliest, loses nothing unclaimed.
    if (seasons >= RememberedSeasons)
        passes.erase(std::ranges::find(passes, offer.type, &localserver::BattlePassRecord::type));
    BeginSeason(content, player, offer, *passes.Add());
    return *passes.rbegin();
}

/// Starts new missions if a new day has begun.
void RenewMissions(localserver::BattlePassRecord& progress) {
    // Any other day counts as new, even an earlier one after the clock was set back. Afterwards
    // there is one score per slot, which code that reads mission_scores(i) relies on.
    if (progress.mission_day() == Today()) return;
    progress.set_mission_day(Today());
    progress.clear_mission_scores();
    for (int i = 0; i < BattlePassMissions::PerDay; ++i) progress.add_mission_scores(0);
}

// Builds the client's view of one pass from the configured offer and the player's record. It
// brings season and missions up to date first, so it may write to the account.
protos::BattlePass DescribePass(const Request& request, Account& player, const BattlePassOffer& offer) {
    localserver::BattlePassRecord& progress = ProgressOf(request.content, player, offer);
    RenewMissions(progress);
    protos::BattlePass pass;
    pass.set_id(progress.id());
    pass.set_type(offer.type);
    pass.set_theme(offer.theme);
    pass.set_localization_key(offer.localizationKey);
    pass.set_premium_product_id(offer.premiumProductId);
    pass.set_paid_for_premium(progress.premium());
    // If the clock is behind, or was ahead a moment ago, the player's season is in the future.
    const bool isAhead = progress.start() > UnixNow();
    pass.set_start_date(isAhead ? StartOfSeason(offer) : progress.start());
    pass.set_end_date(isAhead ? StartOfSeason(offer) + offer.days * Day : progress.end());
    pass.set_current_experience(std::min(progress.experience(), MostPoints(offer)));  // earlier versions counted on
    for (int i = 0; i < offer.milestones; ++i) {
        protos::Milestone& milestone = *pass.add_milestones();
        milestone.set_index(i);
        milestone.set_points(int64_t(i + 1) * offer.pointsPerMilestone);
        milestone.set_completed(progress.experience() >= milestone.points());
        // The premium lane can't be claimed without the premium pass, so this stays false for
        // other players even when they have taken the free reward.
        milestone.set_claimed(IsClaimed(progress, i, BattlePassLanes::Free) &&
                              IsClaimed(progress, i, BattlePassLanes::Premium));
        // The last completed milestone wins, so the level is the number of milestones reached: 250
        // points at 100 each give level 2.
        if (milestone.completed()) pass.set_level(i + 1);
        for (int lane : {BattlePassLanes::Free, BattlePassLanes::Premium}) {
            protos::Achievement& achievement = *milestone.add_achievements();
            achievement.mutable_lane()->set_index(lane);
            achievement.mutable_lane()->set_name(lane == BattlePassLanes::Free ? "free" : "premium");
            achievement.set_claimed(IsClaimed(progress, i, lane));
            const SimpleRewardOffer& reward = RewardOn(offer, i, lane);
            *achievement.mutable_rewards() = player.OfOwnTier(reward.AsRewards());
            // Only quality and number are shown, because the contents are drawn when the reward is
            // claimed.
            if (reward.type == "lootbox") {
                auto& box = *achievement.add_lootboxes();
                box.set_quality(reward.category);
                box.set_amount(reward.amount);
            }
        }
    }
    // The level is also the index of the next milestone: level 2 points to milestone 2, at 300
    // points. At the highest level the index stays on the last one.
    pass.set_next_experience(pass.milestones(std::min(pass.level(), offer.milestones - 1)).points());
    for (int i = 0; i < BattlePassMissions::PerDay; ++i) {
        protos::BattlePassMission& mission = *pass.add_missions();
        mission.set_type(MissionOfDay(offer, progress.mission_day(), i).type);
        mission.set_slot(i + 1);
        mission.set_target(MissionOfDay(offer, progress.mission_day(), i).target);
        mission.set_score(progress.mission_scores(i));
        // CountMatchForBattlePasses grants the same half milestone, so change both together.
        mission.set_xp_reward(offer.pointsPerMilestone / 2);
        mission.set_battle_pass_id(pass.id());
        mission.set_is_premium(i + 1 == BattlePassMissions::PremiumSlot);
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

/// Claims a milestone's reward in one lane and adds it to the reply. Returns an error code, or an empty text.
const char* ClaimLane(Request& request, int64_t passId, int milestone, int lane, const std::string& aircraftId,
                      protos::ClaimRewardsResponse& reply) {
    Account& player = request.Player();
    for (auto& offer : request.content.battlePasses) {
        localserver::BattlePassRecord& progress = ProgressOf(request.content, player, offer);
        // Clients name a pass by its season's id, so a claim for an ended season matches no record
        // here.
        if (progress.id() != passId) continue;
        if (lane == BattlePassLanes::Premium && !progress.premium()) return Codes::BattlePassNotPurchased;
        // With 100 points per milestone, index 2 needs 300 points.
        const bool reached = milestone >= 0 && milestone < offer.milestones &&
                             progress.experience() >= int64_t(milestone + 1) * offer.pointsPerMilestone;
        // The lane has to be checked before its key is looked up: milestone 1 in lane 10 would
        // give key 20, the same as milestone 2 in lane 0.
        if (!reached || (lane != BattlePassLanes::Free && lane != BattlePassLanes::Premium) ||
            IsClaimed(progress, milestone, lane)) {
            return Codes::BadRequest;
        }
        const SimpleRewardOffer& reward = RewardOn(offer, milestone, lane);
        // A paint job needs an aircraft, or it would be lost.
        if (reward.type == "paintJob" && !player.FindAircraft(aircraftId)) return Codes::BadRequest;
        // All refusals come before this line, so a refused claim leaves the reward available.
        progress.add_claimed(ClaimKey(milestone, lane));
        protos::Rewards rewards = player.OfOwnTier(reward.AsRewards());
        for (auto& paintJob : *rewards.mutable_paint_jobs()) paintJob.set_aircraft_id(aircraftId);
        rewards = WithNewLooks(request.content, player, rewards, aircraftId);
        player.Grant(rewards);
        AddRewards(rewards, *reply.mutable_rewards());
        for (int i = 0; reward.type == "lootbox" && i < reward.amount; ++i) {
            protos::LootboxReward& box = *reply.add_lootbox_reward();
            box.set_quality(reward.category);
            *box.mutable_rewards() = OpenLootbox(request.content, player, reward.category);
        }
        return "";
    }
    // ProgressOf has already mailed the unclaimed rewards of seasons that are over.
    return Codes::BattlePassEnded;
}

protos::ClaimRewardsResponse ClaimMilestoneLane(Request& request, const protos::ClaimMilestoneLaneArgs& args) {
    protos::ClaimRewardsResponse reply;
    // The call alone makes the field present, so a refused claim also returns a rewards message,
    // though an empty one.
    reply.mutable_rewards();
    reply.set_error_code(
        ClaimLane(request, args.battle_pass_id(), args.milestone_index(), args.lane_index(), args.extra_data(), reply));
    return reply;
}

// Claims each listed milestone on its own and gathers everything in one reply. A refusal doesn't
// stop the rest; an error, the last one, is reported only if no claim succeeded.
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

bool HasBattlePassPremium(const Request& request, Account& player, const std::string& productId) {
    return std::ranges::any_of(request.content.battlePasses, [&](auto& offer) {
        return offer.premiumProductId == productId && ProgressOf(request.content, player, offer).premium();
    });
}

// Milestones reached before the purchase can be claimed in the premium lane at once, since
// ClaimLane checks for the pass only at the claim. An unknown product changes nothing.
void BuyBattlePassPremium(const Request& request, Account& player, const std::string& productId) {
    for (auto& offer : request.content.battlePasses) {
        if (offer.premiumProductId == productId) ProgressOf(request.content, player, offer).set_premium(true);
    }
}

// A new season's record begins without premium, so this has to be called again for later seasons.
void OpenPremiumLanes(const ServerContent& content, Account& player) {
    for (auto& offer : content.battlePasses) ProgressOf(content, player, offer).set_premium(true);
}

// The returned records don't matter here; ProgressOf is called to mail old rewards and begin due
// seasons.
void SettleBattlePasses(Request& request) {
    for (auto& offer : request.content.battlePasses) ProgressOf(request.content, request.Player(), offer);
}

void CountMatchForBattlePasses(const Request& request, Account& player, const protos::PlayerEndMatchResult& result,
                               bool won, Engine::DateTime called, protos::EndMatchResponseItem& earned) {
    for (auto& offer : request.content.battlePasses) {
        localserver::BattlePassRecord& progress = ProgressOf(request.content, player, offer);
        // If `called` falls on the day of the stored missions, they stay, even if midnight has
        // passed since. The match then counts for the missions of that day.
        if (progress.mission_day() != DayOf(called)) RenewMissions(progress);
        int64_t points = result.score() / 10;
        auto& missions = *Protocol::At(*earned.mutable_battle_pass_missions(), progress.id()).mutable_value();
        for (int i = 0; i < BattlePassMissions::PerDay; ++i) {
            const MissionOffer& mission = MissionOfDay(offer, progress.mission_day(), i);
            const bool premium = i + 1 == BattlePassMissions::PremiumSlot;
            const int before = progress.mission_scores(i);
            // Finished missions are skipped, so their bonus is paid once. From 4 of 5, a match
            // that counts 3 stores 5 and pays it.
            if (before >= mission.target || (premium && !progress.premium())) continue;
            progress.set_mission_scores(i,
                                        std::min(before + CountForMission(mission.type, result, won), mission.target));
            if (progress.mission_scores(i) >= mission.target) points += offer.pointsPerMilestone / 2;
            Protocol::Set(*missions.mutable_missions(), i + 1, progress.mission_scores(i));
        }
        // Only the room up to the last milestone is granted: at 2950 of 3000 points, 120 become
        // 50. The outer max gives 0 for records that are already above the limit.
        points = std::min(points, std::max<int64_t>(MostPoints(offer) - progress.experience(), 0));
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
