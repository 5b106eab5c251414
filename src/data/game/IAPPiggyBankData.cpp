/*
 * Describes the configuration of the piggy bank and converts match scores to points.
 */
#include "data/game/IAPPiggyBankData.h"

#include "engine/base/Math.h"

namespace Stratolance {

void IAPPiggyBankConfig::Describe(Engine::Fields& fields) {
    fields("Level", level)("SKU", sku)("PointsMaxAmount", pointsMaxAmount)("PointsMinAmount", pointsMinAmount);
    fields("HardCurrencyPrizeMax", hardCurrencyPrizeMax)("HardCurrencyPrizeMin", hardCurrencyPrizeMin);
}

void IAPPiggyBankDataConfig::Describe(Engine::Fields& fields) {
    fields("Banks", banks)("Enabled", enabled)("TimeToExpireWhenFullInSeconds", timeToExpireWhenFullInSeconds);
    fields("XpToPointsRate", xpToPointsRate);
}

int IAPPiggyBankData::PointsForScore(int score) const {
    // The rate is a divisor, so a rate of 0 or less gives no points. With a rate of 50, a score of
    // 1000 gives 20 points. Results beyond the range of int32_t are limited to it.
    return Enabled() && XpToPointsRate() > 0 ? Engine::Saturate<int32_t>(float(score) / XpToPointsRate()) : 0;
}

}  // namespace Stratolance
