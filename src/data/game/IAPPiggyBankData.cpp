#include "data/game/IAPPiggyBankData.h"

namespace Stratolance {

void IAPPiggyBankConfig::Describe(Engine::Fields& fields) {
    fields("Level", level)("SKU", sku)("PointsMaxAmount", pointsMaxAmount)("PointsMinAmount", pointsMinAmount);
    fields("HardCurrencyPrizeMax", hardCurrencyPrizeMax)("HardCurrencyPrizeMin", hardCurrencyPrizeMin);
}

void IAPPiggyBankDataConfig::Describe(Engine::Fields& fields) {
    fields("Banks", banks)("Enabled", enabled)("TimeToExpireWhenFullInSeconds", timeToExpireWhenFullInSeconds);
    fields("XpToPointsRate", xpToPointsRate);
}

}  // namespace Stratolance
