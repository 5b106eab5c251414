/*
 * Calculates a player's soft currency and experience from the match's outcome, the player's state
 * and the remote configuration. Bonuses for league, clan and pass are added to the base amount
 * first; the multipliers then apply to the sum.
 */
#include "match/control/records/MatchPay.h"

#include <algorithm>
#include <cmath>

#include "data/RemoteConfigCollection.h"
#include "data/Services.h"
#include "data/game/DivAduzData.h"
#include "data/match/MatchmakingData.h"
#include "data/progress/LeaguesData.h"
#include "data/progress/ScoreData.h"

namespace Stratolance::Match {

Engine::DateTime MatchPay::CalledAt(int duration) {
    // A battle of 180 seconds that ends now was searched for 200 seconds ago.
    return Services::UtcNow().AddSeconds(-double(duration + SecondsToTakeOff));
}

BattleRushMetadata MatchPay::Rush(const RemoteConfigCollection& configs) {
    const auto rush = configs.Events().BattleRushConfig();
    // Default metadata stands in when there is no event or it isn't available.
    return rush && rush->IsAvailable() ? rush->metadata : BattleRushMetadata();
}

MatchSoftCurrencyEarnings MatchPay::SoftCurrency(const RemoteConfigCollection& configs) const {
    const League league = configs.Leagues().GetByIndex(leagueIndex);

    MatchSoftCurrencyEarnings money;
    money.base = configs.Scores().MatchFinishedBaseCurrencyReward(scoreKey, tier, won).soft;
    if (consumedEnergy) {
        const double factor = double(configs.Matchmaking().ConsumedEnergySoftCurrencyMultiplier());
        // The lower limit of 1 keeps energy from reducing the pay: 100 stays 100 at a factor of
        // 0.5 and becomes 150 at 1.5.
        money.base = int64_t(double(money.base) * std::max(factor, 1.0));
    }
    money.leagueBonus = (won ? league.winMatchBonusReward : league.loseMatchBonusReward).currency.soft;
    // Uses the base after the energy factor, so energy raises this bonus and the one of the pass
    // too.
    money.clanBonus = int64_t(double(money.base) * clanBonus);
    if (hasDivAduzPass) {
        const float share = configs.DivAduz().GetByTier(tier).modifiers.matchSoftCurrencyBonus;
        money.divAduzBonus = int64_t(float(money.base) * share);
    }
    const int64_t total = money.base + money.leagueBonus + money.clanBonus + money.divAduzBonus;
    money.rewardsMultiplier = float(rewardsMultiplier);
    money.battleRushSoftCurrencyMultiplier = float(1 + Rush(configs).soft);
    // The multipliers add up instead of compounding: 2 and 1.5 give 2.5, not 3.
    const float factor = money.rewardsMultiplier + money.battleRushSoftCurrencyMultiplier - 1;
    money.totalSoftCurrencyBeforeMultipliers = total;
    // Rounds up, unlike the bonuses above, which are cut off: 101 * 2.5 = 252.5 pays 253.
    money.totalSoftCurrencyAfterMultipliers = int64_t(std::ceil(float(total) * factor));
    money.finalEarnedSoftCurrency = money.totalSoftCurrencyAfterMultipliers;
    return money;
}

int64_t MatchPay::Experience(const RemoteConfigCollection& configs, int score) const {
    const double energy = consumedEnergy ? double(configs.Matchmaking().ConsumedEnergyXPMultiplier()) : 1;
    const double factor = rewardsMultiplier + Rush(configs).xp;
    // A negative score counts as 0, and energy can't lower the experience.
    return ExperienceOf(std::max(score, 0), factor * std::max(energy, 1.0));
}

}  // namespace Stratolance::Match
