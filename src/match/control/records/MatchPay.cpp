#include "match/control/records/MatchPay.h"

#include <algorithm>
#include <cmath>

#include "data/RemoteConfigCollection.h"
#include "data/events/EventsData.h"
#include "data/game/DivAduzData.h"
#include "data/match/MatchmakingData.h"
#include "data/progress/LeaguesData.h"
#include "data/progress/ScoreData.h"

namespace Stratolance::Match {

MatchSoftCurrencyEarnings MatchPay::SoftCurrency(const RemoteConfigCollection& configs) const {
    const League league = configs.Leagues().GetByIndex(leagueIndex);
    const auto rush = configs.Events().BattleRushConfig();

    MatchSoftCurrencyEarnings money;
    money.base = configs.Scores().MatchFinishedBaseCurrencyReward(scoreKey, tier, won).soft;
    if (consumedEnergy) {
        const double factor = double(configs.Matchmaking().ConsumedEnergySoftCurrencyMultiplier());
        money.base = int64_t(double(money.base) * std::max(factor, 1.0));
    }
    money.leagueBonus = (won ? league.winMatchBonusReward : league.loseMatchBonusReward).currency.soft;
    money.clanBonus = int64_t(double(money.base) * clanBonus);
    if (hasDivAduzPass) {
        const float share = configs.DivAduz().GetByTier(tier).modifiers.matchSoftCurrencyBonus;
        money.divAduzBonus = int64_t(float(money.base) * share);
    }
    const int64_t total = money.base + money.leagueBonus + money.clanBonus + money.divAduzBonus;
    money.rewardsMultiplier = float(rewardsMultiplier);
    money.battleRushSoftCurrencyMultiplier = rush && rush->IsAvailable() ? float(1 + rush->metadata.soft) : 1;
    const float factor = money.rewardsMultiplier + money.battleRushSoftCurrencyMultiplier - 1;
    money.totalSoftCurrencyBeforeMultipliers = total;
    money.totalSoftCurrencyAfterMultipliers = int64_t(std::ceil(float(total) * factor));
    money.finalEarnedSoftCurrency = money.totalSoftCurrencyAfterMultipliers;
    return money;
}

int64_t MatchPay::Experience(const RemoteConfigCollection& configs, int score) const {
    const auto rush = configs.Events().BattleRushConfig();
    const double energy = consumedEnergy ? double(configs.Matchmaking().ConsumedEnergyXPMultiplier()) : 1;
    const double factor = rewardsMultiplier + (rush && rush->IsAvailable() ? rush->metadata.xp : 0);
    return int64_t(std::ceil(factor * std::max(energy, 1.0) * std::max(score, 0)));
}

}  // namespace Stratolance::Match
