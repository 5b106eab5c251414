/*
 * Turns the rewards in a protobuf message into the events that tell a player's game what it has
 * earned. GiveMatchRewards goes through the kinds of reward one after another, copies those that
 * are present into plain structs and sends them through the Peer. The OnSerialize methods name the
 * fields of these structs for the Scheme. Amounts are copied as they come; the battle pass totals
 * are added up just to decide whether that event is worth sending. ExperienceOf stands apart from
 * this path.
 */
#include "match/control/records/MatchRewards.h"

#include <cmath>

#include "match/net/Peer.h"
#include "match/net/Values.h"
#include "protocol/account_match/end_match.pb.h"

namespace Stratolance::Match {

MatchSoftCurrencyCapData MatchSoftCurrencyCapData::Create(const protos::MatchSoftCurrencyCapData& message) {
    // The values are matched to the fields by position, so their order must follow the declaration
    // in the struct. Swapping the two bools would still compile.
    return {message.enabled(), message.multiplier(), message.period_end_utc(), message.is_in_cap()};
}

void MatchSoftCurrencyCapData::OnSerialize(Scheme& scheme) {
    scheme.SetAll(enabled, multiplier, periodEndUTC, isInCap);
}

MatchSoftCurrencyEarnings MatchSoftCurrencyEarnings::Create(const protos::MatchSoftCurrencyEarnings& message) {
    // If the message has no cap data, protobuf returns a default instance, so capData then has
    // enabled and isInCap false.
    return {
        .base = message.base(),
        .leagueBonus = message.league_bonus(),
        .clanBonus = message.clan_bonus(),
        .divAduzBonus = message.div_aduz_bonus(),
        .rewardsMultiplier = message.rewards_multiplier(),
        .battleRushSoftCurrencyMultiplier = message.battle_rush_soft_currency_multiplier(),
        .totalSoftCurrencyBeforeMultipliers = message.total_soft_currency_before_multipliers(),
        .totalSoftCurrencyAfterMultipliers = message.total_soft_currency_after_multipliers(),
        .finalEarnedSoftCurrency = message.final_earned_soft_currency(),
        .capData = MatchSoftCurrencyCapData::Create(message.match_soft_currency_cap_data()),
    };
}

void MatchSoftCurrencyEarnings::OnSerialize(Scheme& scheme) {
    scheme.SetAll(base, leagueBonus, clanBonus, divAduzBonus, rewardsMultiplier, battleRushSoftCurrencyMultiplier,
                  totalSoftCurrencyBeforeMultipliers, totalSoftCurrencyAfterMultipliers, finalEarnedSoftCurrency,
                  capData);
}

void GiveLootboxArgs::OnSerialize(Scheme& scheme) {
    scheme.SetAll(id, quality);
}

void SetEnergyArgs::OnSerialize(Scheme& scheme) {
    scheme.SetAll(charges, freeRechargeStartedAtUnix, unlimitedEnergyUntilUnix);
}

int64_t BattlePassStatus::GetTotalEarnedExperience() const {
    // The points are 32-bit, so they are summed in 64 bits to keep many large entries from
    // overflowing.
    int64_t total = 0;
    for (auto& [pass, points] : battlePassPoints) total += points;
    return total;
}

int64_t BattlePassStatus::GetTotalMissionProgress() const {
    int64_t total = 0;
    for (auto& [pass, missions] : battlePassMissions) {
        for (auto& [mission, progress] : missions) total += progress;
    }
    return total;
}

void BattlePassStatus::OnSerialize(Scheme& scheme) {
    scheme.SetAll(battlePassPoints, battlePassMissions);
}

SimpleRewardArgs SimpleRewardArgs::Create(const protos::SimpleReward& message) {
    return {message.type(), message.category(), message.amount()};
}

void SimpleRewardArgs::OnSerialize(Scheme& scheme) {
    scheme.SetAll(type, category, amount);
}

static BattlePassStatus BattlePassStatusOf(const protos::EndMatchResponseItem& earned) {
    BattlePassStatus::Points points;
    for (auto& pass : earned.battle_pass_delta_points()) points[pass.key()] = pass.value();
    BattlePassStatus::Missions missions;
    for (auto& pass : earned.battle_pass_missions()) {
        // Looked up once for each pass; the inner loop adds to progress and leaves missions itself
        // alone.
        auto& progress = missions[pass.key()];
        for (auto& mission : pass.value().missions()) progress[mission.key()] = mission.value();
    }
    return BattlePassStatus::Create(std::move(points), std::move(missions));
}

int64_t ExperienceOf(int score, double factor) {
    constexpr double Dust = 0.00001;  // a factor like 1.1 is never exact
    // In doubles, 1.1 * 100 is slightly more than 110 and would be rounded up to 111. Less Dust,
    // it gives 110, while a real fraction such as 1.1 * 15 = 16.5 still becomes 17.
    return int64_t(std::ceil(factor * score - Dust));
}

void GiveMatchRewards(const Peer& player, const protos::EndMatchResponseItem& earned) {
    if (earned.has_match_soft_currency_earnings()) {
        player.SendEvent("giveMatchSoftCurrency",
                         MatchSoftCurrencyEarnings::Create(earned.match_soft_currency_earnings()));
    }
    // An unset lootbox reads as a default message with an empty id, so this covers both a missing
    // lootbox and one without an id.
    if (!earned.lootbox().lootbox_id().empty()) {
        player.SendEvent("giveLootbox", GiveLootboxArgs{earned.lootbox().lootbox_id(), earned.lootbox().quality()});
    }
    // Tested for presence and not for its values, because 0 charges is a state that the game must
    // be told about.
    if (earned.has_energy()) {
        auto& energy = earned.energy();
        player.SendEvent("setEnergy", SetEnergyArgs{energy.charges(), energy.free_recharge_started_at_unix(),
                                                    energy.unlimited_energy_until_unix()});
    }
    // Compares with != and not >, so a negative change is sent as well.
    if (earned.strato_cup_delta_points() != 0) {
        player.SendEvent("giveStratoCupScore", Int(earned.strato_cup_delta_points()));
    }
    // HasUpdate looks at the totals, so entries that are all 0 don't cause an event.
    if (BattlePassStatus status = BattlePassStatusOf(earned); status.HasUpdate()) {
        player.SendEvent("giveBattlePassStatus", status);
    }
    if (!earned.extra_rewards().reward_list().empty()) {
        player.SendEvent("giveExtraRewards", SimpleRewardListArgs::Create(earned.extra_rewards().reward_list()));
    }
}

}  // namespace Stratolance::Match
