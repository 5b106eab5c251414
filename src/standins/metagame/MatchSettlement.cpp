#include "standins/metagame/MatchSettlement.h"

#include <cmath>

#include "data/events/EventsData.h"
#include "data/game/DivAduzData.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/match/GamemodesData.h"
#include "data/match/MatchmakingData.h"
#include "data/progress/LeaguesData.h"
#include "data/progress/MatchResultsData.h"
#include "data/progress/RankData.h"
#include "data/progress/ScoreData.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "match/control/records/GamemodesUtils.h"
#include "match/control/records/MatchRewards.h"
#include "standins/metagame/Features.h"

namespace Stratolance::Local {
namespace {

constexpr int RememberedMatches = 20;

double MultiplierFactor(const Account& player) {
    const protos::RewardsMultiplier& multiplier = player.player.rewards_multiplier();
    return multiplier.active_until_unix() > UnixNow() ? multiplier.multiplier() : 1;
}

protos::MatchSoftCurrencyEarnings CountMoney(const Request& request, const Account& player,
                                             const protos::EndMatchArgs& report,
                                             const protos::PlayerEndMatchResult& result, int team, bool won) {
    const RemoteConfigCollection& configs = request.content.configs;
    const std::string scoreKey =
        Match::GamemodesUtils::GetScoreKeyFromTeamAndGameModeKey(report.game_mode(), Team(team + 1));
    const League league = configs.Leagues().GetByIndex(player.player.league_index());
    const auto rush = configs.Events().BattleRushConfig();

    protos::MatchSoftCurrencyEarnings money;
    money.set_base(configs.Scores().MatchFinishedBaseCurrencyReward(scoreKey, player.Tier(), won).soft);
    if (result.consumed_energy()) {
        const double factor = configs.Matchmaking().RemoteConfig().consumedEnergySoftCurrencyMultiplier;
        money.set_base(int64_t(double(money.base()) * std::max(factor, 1.0)));
    }
    money.set_league_bonus((won ? league.winMatchBonusReward : league.loseMatchBonusReward).currency.soft);
    if (player.HasDivAduzPass()) {
        const float share = configs.DivAduz().GetByTier(player.Tier()).modifiers.matchSoftCurrencyBonus;
        money.set_div_aduz_bonus(int64_t(float(money.base()) * share));
    }
    const int64_t total = money.base() + money.league_bonus() + money.div_aduz_bonus();
    money.set_rewards_multiplier(float(MultiplierFactor(player)));
    money.set_battle_rush_soft_currency_multiplier(rush && rush->IsAvailable() ? float(1 + rush->metadata.soft) : 1);
    const float factor = money.rewards_multiplier() + money.battle_rush_soft_currency_multiplier() - 1;
    money.set_total_soft_currency_before_multipliers(total);
    money.set_total_soft_currency_after_multipliers(int64_t(std::ceil(float(total) * factor)));
    money.set_final_earned_soft_currency(money.total_soft_currency_after_multipliers());
    return money;
}

/// With the reward for the rank that it brings.
void AddMatchExperience(const Request& request, Account& player, int score) {
    const RemoteConfigCollection& configs = request.content.configs;
    const auto rush = configs.Events().BattleRushConfig();
    const double factor = MultiplierFactor(player) + (rush && rush->IsAvailable() ? rush->metadata.xp : 0);
    const Rank* before = player.Rank();
    player.AddExperience(Match::ExperienceOf(std::max(score, 0), factor));
    const Rank* after = player.Rank();
    if (after == before || !after) return;
    player.Credit(CurrencyType::Hard, after->hardCurrencyReward);
    player.RefillEnergy();
}

/// For those who won or were close: the better the rarer.
std::string DrawLootboxQuality() {
    const int draw = Engine::World::Current().Randoms().Range(0, 100);
    return draw < 62 ? "Bronze" : draw < 87 ? "Silver" : draw < 96 ? "Gold" : draw < 99 ? "Platinum" : "Diamond";
}

void AddReward(protos::SimpleRewards& rewards, const protos::SimpleReward& reward, Account& player) {
    *rewards.add_reward_list() = reward;
    const int amount = int(reward.amount());
    if (reward.type() == "currency") player.Credit(reward.category(), reward.amount());
    if (reward.type() == "consumable") player.AddItems(reward.category(), amount);
    if (reward.type() == "paintJob")
        player.AddPaintJob(reward.category(), player.SelectedAircraft().aircraft_id(), false);
    if (reward.type() == "lootbox") {
        for (int i = 0; i < amount; ++i) player.AddLootbox(reward.category());
    }
}

/// The first win of a trial pays once, later ones a little and perhaps more.
void SettleTrial(const Request& request, Account& player, const std::string& gamemode, int index,
                 protos::SimpleRewards& rewards) {
    const auto* mode = Protocol::Find(request.content.clientConfig.gamemodes().modes(), gamemode);
    if (!mode || index < 0 || index >= mode->value().combat_trial().trials_size()) return;
    const protos::Trial& trial = mode->value().combat_trial().trials(index);
    auto& progress = *player.player.mutable_combat_trial_save();
    if (index >= Protocol::ValueOf(progress, gamemode)) {
        for (auto& reward : trial.first_win_rewards()) AddReward(rewards, reward, player);
        Protocol::Set(progress, gamemode, index + 1);
    } else {
        for (auto& reward : trial.guaranteed_rewards()) AddReward(rewards, reward, player);
        for (auto& reward : trial.possible_rewards()) {
            if (Engine::World::Current().Randoms().Value() < 0.3f) AddReward(rewards, reward, player);
        }
    }
}

void FillPiggyBank(const Request& request, Account& player, int score) {
    const IAPPiggyBankData& config = request.content.configs.IAPPiggyBanks();
    if (config.XpToPointsRate() <= 0) return;
    AddPiggyBankPoints(request, player, int(float(score) / config.XpToPointsRate()));
}

void Remember(Account& player, const protos::EndMatchArgs& report, const protos::PlayerEndMatchResult& result, int team,
              bool won) {
    localserver::PlayedMatch played;
    protos::MatchHistoryEntry& entry = *played.mutable_entry();
    entry.set_match_id(player.Id() + "/" + Engine::NewUuid());
    entry.set_won(won);
    entry.set_game_mode(report.game_mode());
    entry.set_ended_at(UnixNow());
    entry.set_duration(report.duration());
    entry.set_map(report.map());
    entry.set_team(team);
    *entry.mutable_player_result() = result;
    int best = 0, bestOfTeam = 0;
    MatchResultsData(report).ForEachPlayerResult([&](const protos::PlayerEndMatchResult& one, int itsTeam) {
        best = std::max(best, one.score());
        if (itsTeam == team) bestOfTeam = std::max(bestOfTeam, one.score());
    });
    entry.set_is_mvp(result.score() == best);
    entry.set_is_tmvp(result.score() == bestOfTeam);
    *played.mutable_report() = report;

    auto& matches = *player.record.mutable_matches();
    *matches.Add() = std::move(played);
    std::rotate(matches.begin(), std::prev(matches.end()), matches.end());
    if (matches.size() > RememberedMatches)
        matches.DeleteSubrange(RememberedMatches, matches.size() - RememberedMatches);
}

}  // namespace

const protos::PlayerEndMatchResult* FindResult(const protos::EndMatchArgs& report, const std::string& playerId) {
    for (auto& team : report.teams()) {
        for (auto& player : team.players()) {
            if (player.player_id() == playerId) return &player;
        }
    }
    return nullptr;
}

protos::EndMatchResponseItem SettleMatch(Request& request, Account& player, const protos::EndMatchArgs& report,
                                         const protos::PlayerEndMatchResult& result) {
    const int team = MatchResultsData(report).GetPlayerTeam(result.player_id());
    const bool won = std::ranges::find(report.winners(), team) != report.winners().end();
    protos::EndMatchResponseItem earned;

    *earned.mutable_match_soft_currency_earnings() = CountMoney(request, player, report, result, team, won);
    player.Credit(CurrencyType::Soft, earned.match_soft_currency_earnings().final_earned_soft_currency());
    AddMatchExperience(request, player, result.score());
    won ? player.player.set_wins(player.player.wins() + 1) : player.player.set_losses(player.player.losses() + 1);
    protos::Aircraft& aircraft = player.SelectedAircraft();
    won ? aircraft.set_wins(aircraft.wins() + 1) : aircraft.set_losses(aircraft.losses() + 1);
    for (auto& used : result.consumables_used()) player.AddItems(used.key(), -used.value());

    if (won && player.player.lootboxes_size() < player.LootboxSlots()) {
        *earned.mutable_lootbox() = player.AddLootbox(DrawLootboxQuality());
    }
    if (won && result.is_trial()) {
        SettleTrial(request, player, report.game_mode(), result.trial_index(), *earned.mutable_extra_rewards());
    }
    FillPiggyBank(request, player, result.score());
    CountMatchForQuests(request, player, result, won);
    CountMatchForLeague(request, player, std::max(result.score(), 0));
    CountMatchForClanWar(request, player, result.score());
    earned.set_strato_cup_delta_points(CountMatchForCup(request, player, report.game_mode(), result, won));
    CountMatchForBattlePasses(request, player, result, won, earned);
    CountForArmsRace(request, player, "match_win", won);
    CountForArmsRace(request, player, "match_kill", result.kills());
    for (auto& item : result.consumables_used()) {
        const ConsumableConfig* config = request.content.configs.Consumables().GetById(item.key());
        if (!config || config->ConsumableType() != ConsumableType::Missile) continue;
        CountForArmsRace(request, player, "match_missile_" + std::to_string(config->tier), item.value());
    }
    UpdateStandings(request, player);
    Remember(player, report, result, team, won);
    *earned.mutable_energy() = player.player.player_energy();
    return earned;
}

}  // namespace Stratolance::Local
