/*
 * Brings the cached account data up to date after a match, so that the game can show the outcome
 * at once. PayOf fixes what the match pays, and CreditResult works from that: it describes the
 * progress while the cache still holds the old values, and only then adds experience, the battle,
 * used items and dog tags. Rewards that come as a type and a category go through CreditReward
 * instead. The caches are shared with the rest of the game and a step can change what a later one
 * reads, so the order of the steps matters.
 */
#include "screens/match/MatchCredits.h"

#include "analytics/AnalyticsEvent.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/CurrenciesData.h"
#include "data/game/DivAduzData.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/items/ConsumablesData.h"
#include "data/match/GamemodesUtils.h"
#include "data/progress/RankData.h"
#include "data/social/ClanWarsData.h"
#include "engine/base/Text.h"
#include "metagame/aircraft/MetagameAircraftsCache.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/cup/MetagameStratoCupCache.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/economy/rewards.pb.h"

namespace Stratolance {

void MatchCredits::CreditReward(std::string_view type, std::string_view category, int64_t amount,
                                std::string_view reason) {
    // Hard and soft currency are recognized by the category alone, whatever its letter case. The
    // type isn't checked for them.
    const std::string currency = Engine::ToLower(category);
    if (currency == CurrencyType::Hard) return caches.player->AddHardCurrency(amount, reason);
    if (currency == CurrencyType::Soft) return caches.player->AddSoftCurrency(amount, reason);
    // Shards need the type "currency" and a category that the config knows in its original
    // spelling. Anything else is skipped silently, so callers can pass a mixed list of rewards.
    if (type != "currency" || !configs.Currencies().TryGetShard(category)) return;
    MetagamePlayerCache::Currencies shards;
    shards[std::string(category)] = amount;
    caches.player->AddCurrencies(shards, reason);
}

void MatchCredits::CreditRewards(const google::protobuf::RepeatedPtrField<protos::SimpleReward>& rewards) {
    for (auto& reward : rewards) CreditReward(reward.type(), reward.category(), reward.amount(), "localmatchReward");
}

Match::MatchPay MatchCredits::PayOf(const Match::MatchResult& result) const {
    const MetagamePlayerCache& player = *caches.player;
    const std::string& id = player.PlayerId();
    // Null if the result has no entry for this player. Then consumedEnergy is false, while the
    // other values are still filled in.
    const Match::PlayerEndMatchResult* own = result.GetPlayerResultById(id);
    const bool hasClan = caches.clan->HasClan();
    // A pass counts only if the config also enables it for the player's tier. A player without a
    // clan gets a bonus of 0.
    return {.scoreKey = GamemodesUtils::GetScoreKeyFromTeamAndGameModeKey(result.gameMode, result.GetPlayerTeam(id)),
            .won = result.IsPlayerWinner(id),
            .consumedEnergy = own && own->consumedEnergy,
            .tier = player.Tier(),
            .leagueIndex = player.LeagueIndex(),
            .hasDivAduzPass = player.HasDivAduzPass() && configs.DivAduz().Enabled(true, player.Tier()),
            .clanBonus = hasClan ? double(configs.ClanWars().GetClanLeagueBonus(caches.clan->PlayerClan().league)) : 0,
            .rewardsMultiplier = player.RewardMultiplierFactor()};
}

Match::MatchRewardsPanel::Progress MatchCredits::CreditResult(const Match::MatchResult& result,
                                                              const Match::MatchPay& pay, int dogTags) {
    MetagamePlayerCache& player = *caches.player;
    const std::string& id = player.PlayerId();
    const Match::PlayerEndMatchResult* own = result.GetPlayerResultById(id);
    const bool hasWon = result.IsPlayerWinner(id);
    const int64_t gained = own ? pay.Experience(configs, own->score) : 0;
    // This must come before AddXP, because it reads the old experience from the cache. With 900
    // points and a gain of 150 it records 900 and 1050, and the check for a new rank below
    // compares these two.
    Match::MatchRewardsPanel::Progress progress = DescribeProgress(pay, hasWon, gained, dogTags);

    EnvPlayerPrefs::WonLastBattle = hasWon;
    player.InvalidateMatchHistoryCache();
    caches.stratoCup->Invalidate();
    caches.clanWars->Invalidate();
    if (const Rank* rank = NewRank(progress.oldXp, progress.newXp)) CreditRank(*rank, progress.newXp);
    {
        // The braces end the transaction right after these two changes, so that it covers the
        // experience and the battle together but none of the steps below.
        auto changes = player.StartTransaction();
        player.AddXP(gained);
        player.AddBattle(hasWon);
    }
    caches.aircrafts->AddBattle(hasWon, own ? own->loadOut.aircraft : "");
    // The remaining steps need the player's own entry for the items, kills and trial. Without one,
    // the battle has still been counted above, with an empty aircraft id.
    if (!own) return progress;
    caches.consumables->Consume(own->consumablesUsed);
    CreditArmsRace(*own, hasWon);
    const auto before = StateOfBank();
    const auto& bank = caches.iapPiggyBank->Bank();
    // This copies the number, because bank refers to the cached object that AddDelta changes. If 8
    // dog tags raise the bank from 95 to 100 points, the screen shows 5. Without a bank it keeps
    // the number that was passed in.
    const int pointsBefore = bank ? bank->points : 0;
    caches.iapPiggyBank->AddDelta(dogTags, configs.IAPPiggyBanks());
    if (bank) progress.dogTags = bank->points - pointsBefore;  // a full bank gets none
    ReportBank(before);
    // A victory in the trial with index 2 saves 3. A defeat leaves the save as it is.
    if (hasWon && own->isTrial) player.UpdateCombatTrialSave(result.gameMode, own->trialIndex + 1);
    return progress;
}

Match::MatchRewardsPanel::Progress MatchCredits::DescribeProgress(const Match::MatchPay& pay, bool hasWon,
                                                                  int64_t gainedXp, int dogTags) const {
    const MetagamePlayerCache& player = *caches.player;
    const League league = player.League();
    Match::MatchRewardsPanel::Progress progress;
    progress.hasWon = hasWon;
    progress.rankData = &configs.Ranks();
    progress.dogTags = dogTags;
    progress.leagueIndex = league.tierIndex;
    progress.divisionIcon = collections.leagues.GetDivisionSprite(league.division);
    progress.hasDivAduz = pay.hasDivAduzPass;
    // This asks with the flag from the pay, not with plain ownership. A pass that PayOf didn't
    // count is treated here like no pass.
    progress.divAduzEnabled = configs.DivAduz().Enabled(progress.hasDivAduz, player.Tier());
    progress.lootboxSlotsFull = !caches.lootboxes->HasEmptySlot(player);
    if (caches.clan->HasClan()) {
        const auto& clan = caches.clan->PlayerClan();
        progress.clanId = clan.id;
        progress.clanBadge = clan.badge;
        progress.clanBadges = &collections.clanBadges;
    }
    progress.rewardMultiplierFactor = float(pay.rewardsMultiplier);
    // The rush gives a bonus share, but the panel wants a factor: 0.5 becomes 1.5, and no bonus
    // becomes 1.
    progress.battleRushXpMultiplier = float(1 + pay.Rush(configs).xp);
    progress.oldXp = player.XP();
    progress.newXp = progress.oldXp + gainedXp;
    return progress;
}

const Rank* MatchCredits::NewRank(int64_t oldXp, int64_t newXp) const {
    const RankData& ranks = configs.Ranks();
    return ranks.GetIndexByXP(newXp) == ranks.GetIndexByXP(oldXp) ? nullptr : ranks.GetByXp(newXp);
}

void MatchCredits::CreditRank(const Rank& rank, int64_t newXp) {
    MetagamePlayerCache& player = *caches.player;
    AnalyticsEvent event("PlayerRankUp");
    // The cache contains neither the new experience nor this battle yet. That's why the experience
    // comes as a parameter, and TotalBattles covers earlier matches only.
    event("RankId", rank.id)("PlayerScore", newXp)("TotalBattles", player.TotalBattles());
    event("PartyId", caches.party->PartyId())("PartySize", caches.party->PartySize()).Send();
    player.AddHardCurrency(rank.hardCurrencyReward, "rankUp");
    caches.energy->Refill();
}

void MatchCredits::CreditArmsRace(const Match::PlayerEndMatchResult& own, bool hasWon) {
    for (auto& [id, amount] : own.consumablesUsed) {
        const ConsumableConfig* item = configs.Consumables().GetById(id);
        // Unknown ids, items other than missiles and missiles below tier 1 don't score. Two used
        // missiles of tier 3 add 2 to "match_missile_3".
        if (!item || item->ConsumableType() != ConsumableType::Missile || item->tier < 1) continue;
        caches.armsRace->AddInnerScoreInCache("match_missile_" + std::to_string(item->tier), amount);
    }
    caches.armsRace->AddInnerScoreInCache("match_kill", own.kills);
    // The bool becomes 1 for a victory and 0 for a defeat.
    caches.armsRace->AddInnerScoreInCache("match_win", hasWon);
}

IAPPiggyBankState MatchCredits::StateOfBank() const {
    const auto& bank = caches.iapPiggyBank->Bank();
    // A player without a bank, or with a level that has no config, counts as Empty. So callers can
    // compare states without checking for null.
    const IAPPiggyBankConfig* config = bank ? configs.IAPPiggyBanks().GetBankConfigByLevel(bank->level) : nullptr;
    return config ? bank->GetState(*config) : IAPPiggyBankState::Empty;
}

/// Sends an event if the match has filled the piggy bank to its minimum or its maximum.
void MatchCredits::ReportBank(IAPPiggyBankState before) const {
    using enum IAPPiggyBankState;
    const IAPPiggyBankState now = StateOfBank();
    const bool reachedMax = now == Full && before == PartiallyFull;
    // The minimum is reported if the bank is PartiallyFull now and wasn't above PartiallyEmpty
    // before. The comparison depends on the order of the enum's values, so keep that order when
    // adding states.
    if (!reachedMax && (now != PartiallyFull || before > PartiallyEmpty)) return;
    const MetagamePlayerCache& player = *caches.player;
    AnalyticsEvent event(reachedMax ? "ReachedMaxDogTags" : "ReachedMinDogTags");
    // The bank can't be null here, because StateOfBank returns Empty without one, and an event
    // needs Full or PartiallyFull.
    event("IAPPiggyBankLevel", caches.iapPiggyBank->Bank()->level);
    event("PlayerRank", player.Rank() ? player.Rank()->FullName() : "")("PlayerXP", player.XP());
    event("PlayerTotalDiamonds", player.HardCurrency())("HasConverted", player.HasConverted()).Send();
}

}  // namespace Stratolance
