/*
 * Pays a player for a finished match and counts it wherever the metagame keeps score. SettleMatch
 * handles one player at a time: it works out the pay from the account and the report, credits
 * money and experience, hands out lootboxes and trial rewards, feeds quests, league, clan war,
 * cup, battle passes and arms race, and files the match in the history. What the player earned is
 * gathered on the way in one response. The account is changed in place, so later steps see what
 * earlier ones did.
 */
#include "standins/metagame/MatchSettlement.h"

#include "data/game/DivAduzData.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/match/GamemodesData.h"
#include "data/match/GamemodesUtils.h"
#include "data/progress/BattlePassData.h"
#include "data/progress/MatchResultsData.h"
#include "data/progress/RankData.h"
#include "data/social/ClanWarsData.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "match/control/records/MatchPay.h"
#include "standins/metagame/Clans.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Pilots.h"
#include "standins/metagame/PlayedMatches.h"

namespace Stratolance::Local {
namespace {

// A multiplier that has run out counts as 1 and leaves the pay as it is.
double MultiplierFactor(const Account& player) {
    const protos::RewardsMultiplier& multiplier = player.player.rewards_multiplier();
    return multiplier.active_until_unix() > UnixNow() ? multiplier.multiplier() : 1;
}

// Gathers what the pay depends on. The team is an index from 0, while the enum is one higher.
// Without a clan, the clan bonus is 0.
Match::MatchPay PayOf(Request& request, const Account& player, const protos::EndMatchArgs& report,
                      const protos::PlayerEndMatchResult& result, int team, bool won) {
    StoredClan clan(request, player.player.clan_id());
    return {.scoreKey = GamemodesUtils::GetScoreKeyFromTeamAndGameModeKey(report.game_mode(), Team(team + 1)),
            .won = won,
            .consumedEnergy = result.consumed_energy(),
            .tier = player.Tier(),
            .leagueIndex = int(player.player.league_index()),
            .hasDivAduzPass = player.HasDivAduzPass() && request.content.configs.DivAduz().Enabled(true, player.Tier()),
            .clanBonus = clan ? double(request.content.configs.ClanWars().GetClanLeagueBonus(clan.Clan().league())) : 0,
            .rewardsMultiplier = MultiplierFactor(player)};
}

protos::MatchSoftCurrencyEarnings Describe(const Match::MatchSoftCurrencyEarnings& money) {
    protos::MatchSoftCurrencyEarnings message;
    message.set_base(money.base);
    message.set_league_bonus(money.leagueBonus);
    message.set_clan_bonus(money.clanBonus);
    message.set_div_aduz_bonus(money.divAduzBonus);
    message.set_rewards_multiplier(money.rewardsMultiplier);
    message.set_battle_rush_soft_currency_multiplier(money.battleRushSoftCurrencyMultiplier);
    message.set_total_soft_currency_before_multipliers(money.totalSoftCurrencyBeforeMultipliers);
    message.set_total_soft_currency_after_multipliers(money.totalSoftCurrencyAfterMultipliers);
    // SettleMatch reads this field back to credit the money, so the response and the account
    // agree.
    message.set_final_earned_soft_currency(money.finalEarnedSoftCurrency);
    return message;
}

/// Adds experience, and the reward if the player reaches a new rank. If they pass several ranks at once, they only get
/// the reward of the last one. The player's clan reads of the promotion in its chat.
void AddMatchExperience(Request& request, Account& player, int64_t experience) {
    const RankData& ranks = request.content.configs.Ranks();
    // The rank must be read before the experience is added, or a promotion would go unnoticed.
    const int before = ranks.GetIndexByXP(player.XP());
    player.AddExperience(experience);
    const int after = ranks.GetIndexByXP(player.XP());
    const Rank* rank = ranks.GetByIndex(after);
    if (after == before || !rank) return;
    player.RememberRank();
    player.Credit(CurrencyType::Hard, rank->hardCurrencyReward);
    player.RefillEnergy();
    const std::string clanId(player.player.clan_id());
    if (!clanId.empty()) request.SayInChat("clan/" + clanId, ChatMessageType::PlayerRankedUp, player);
}

/// Draws the quality of the lootbox for a victory. Better ones are rarer.
std::string DrawLootboxQuality() {
    // The bounds are cumulative: draws below 62 are Bronze, 62 to 86 Silver, 87 to 95 Gold, 96 to
    // 98 Platinum, and 99 is Diamond. To change the chance of one quality alone, move the bounds
    // after it too.
    const int draw = Engine::World::Current().Randoms().Range(0, 100);
    return draw < 62 ? "Bronze" : draw < 87 ? "Silver" : draw < 96 ? "Gold" : draw < 99 ? "Platinum" : "Diamond";
}

// Works on its own copy of the reward, because a consumable is swapped for the one of the player's
// tier before it goes on the list. That way the list names the same item that AddItems gives.
void AddReward(protos::SimpleRewards& rewards, protos::SimpleReward reward, Account& player) {
    if (reward.type() == "consumable") reward.set_category(player.ItemOfOwnTier(reward.category()));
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

/// Gives the rewards for winning a trial. The first victory brings the main reward, later ones a small one and
/// sometimes more.
void SettleTrial(const Request& request, Account& player, const std::string& gamemode, int index,
                 protos::SimpleRewards& rewards) {
    const auto* mode = Protocol::Find(request.content.clientConfig.gamemodes().modes(), gamemode);
    if (!mode || index < 0 || index >= mode->value().combat_trial().trials_size()) return;
    const protos::Trial& trial = mode->value().combat_trial().trials(index);
    auto& progress = *player.player.mutable_combat_trial_save();
    // The saved number is the index of the next trial to win. With 2 saved, winning trial 2 pays
    // the first reward and saves 3, while winning trial 1 again takes the other branch and leaves
    // the number alone.
    if (index >= Protocol::ValueOf(progress, gamemode)) {
        for (auto& reward : trial.first_win_rewards()) AddReward(rewards, reward, player);
        Protocol::Set(progress, gamemode, index + 1);
    } else {
        for (auto& reward : trial.guaranteed_rewards()) AddReward(rewards, reward, player);
        for (auto& reward : trial.possible_rewards()) {
            // Each possible reward has its own draw, so one victory can bring none, some or all of
            // them.
            if (Engine::World::Current().Randoms().Value() < 0.3f) AddReward(rewards, reward, player);
        }
    }
}

}  // namespace

// The pointer leads into the report, so use it only while the report lives unchanged. Null if the
// player is in none of the teams.
const protos::PlayerEndMatchResult* FindResult(const protos::EndMatchArgs& report, const std::string& playerId) {
    for (auto& team : report.teams()) {
        for (auto& player : team.players()) {
            if (player.player_id() == playerId) return &player;
        }
    }
    return nullptr;
}

// The result must belong to the report, as one from FindResult does, since the team is looked up
// there by its player id. Call it once for each player and match: every call pays.
protos::EndMatchResponseItem SettleMatch(Request& request, Account& player, const protos::MatchInfo& match,
                                         const protos::EndMatchArgs& report,
                                         const protos::PlayerEndMatchResult& result) {
    const int team = MatchResultsData(report).GetPlayerTeam(result.player_id());
    const bool won = std::ranges::find(report.winners(), team) != report.winners().end();
    protos::EndMatchResponseItem earned;

    // Built before the account changes, so that money and experience both follow from the tier,
    // league and multiplier the player had before this match was counted.
    const Match::MatchPay pay = PayOf(request, player, report, result, team, won);
    *earned.mutable_match_soft_currency_earnings() = Describe(pay.SoftCurrency(request.content.configs));
    player.Credit(CurrencyType::Soft, earned.match_soft_currency_earnings().final_earned_soft_currency());
    // Only the score that becomes experience goes through the budget. The league, the clan war and
    // the piggy bank below get the score itself.
    const int points =
        int(request.budget.Share(&ServerLimits::experience, player.Id(), double(std::max(result.score(), 0))));
    const int64_t experience = pay.Experience(request.content.configs, points);
    AddMatchExperience(request, player, experience);
    won ? player.player.set_wins(player.player.wins() + 1) : player.player.set_losses(player.player.losses() + 1);
    // The player may have selected another aircraft in the hangar meanwhile.
    protos::Aircraft* flown = player.FindAircraft(result.load_out().aircraft());
    // If the flown aircraft isn't found, the selected one gets the victory or defeat.
    protos::Aircraft& aircraft = flown ? *flown : player.SelectedAircraft();
    won ? aircraft.set_wins(aircraft.wins() + 1) : aircraft.set_losses(aircraft.losses() + 1);
    UseUpItems(player, result);
    RememberResult(match, player, won);

    // A victory brings no lootbox if all slots are taken. This comes before the trial, whose
    // rewards may include lootboxes too and could fill the last slot.
    if (won && player.player.lootboxes_size() < player.LootboxSlots()) {
        *earned.mutable_lootbox() = player.AddLootbox(DrawLootboxQuality());
    }
    if (won && result.is_trial()) {
        SettleTrial(request, player, report.game_mode(), result.trial_index(), *earned.mutable_extra_rewards());
    }
    AddPiggyBankPoints(request, player, request.content.configs.IAPPiggyBanks().PointsForScore(result.score()));
    // The copy is for the quests alone. If 5 parts survived, a defender would otherwise add 5 to a
    // destroy_ship_parts quest; the other counters still get the full result.
    protos::PlayerEndMatchResult deeds = result;
    // For defenders, targets are the ship parts that weren't destroyed.
    const bool defended = report.game_mode() == GamemodesUtils::PayloadKey && team == 1;
    if (defended) deeds.clear_targets();
    const Engine::DateTime called = Match::MatchPay::CalledAt(report.duration());
    CountMatchForQuests(request, player, deeds, won, called);
    CountMatchForLeague(request, player, std::max(result.score(), 0));
    CountMatchForClanWar(request, player, result.score());
    earned.set_strato_cup_delta_points(CountMatchForCup(request, player, report, result, won, experience));
    if (request.content.configs.BattlePassData().Enabled()) {
        CountMatchForBattlePasses(request, player, result, won, called, earned);
    }
    CountForArmsRace(request, player, "match_win", won);
    CountForArmsRace(request, player, "match_kill", result.kills());
    for (auto& item : result.consumables_used()) {
        const ConsumableConfig* config = request.content.configs.Consumables().GetById(item.key());
        // Skips ids without a configuration and consumables that aren't missiles. Two used
        // missiles of tier 3 add 2 to match_missile_3.
        if (!config || config->ConsumableType() != ConsumableType::Missile) continue;
        CountForArmsRace(request, player, "match_missile_" + std::to_string(config->tier), item.value());
    }
    UpdateStandings(request, player);
    // The new UUID keeps the id unique, however many matches the same player has in the history.
    localserver::PlayedMatch played =
        PlayedMatches::Describe(player.Id() + "/" + Engine::NewUuid(), report, player.Id());
    // Replaces any time that Describe took from the report with the moment of settlement.
    played.mutable_entry()->set_ended_at(UnixNow());
    PlayedMatches::Add(request, player, std::move(played));
    *earned.mutable_energy() = player.player.player_energy();
    // The clan's page shows the experience of its members.
    if (experience > 0) StoredClan(request, player.player.clan_id()).PushToMembers({});
    return earned;
}

}  // namespace Stratolance::Local
