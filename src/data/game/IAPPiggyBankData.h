#pragma once

#include <string>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// Configuration of one level of the piggy bank.
struct IAPPiggyBankConfig {
    int level = 0;
    /// Store product that opens the bank. Empty if opening it is free.
    std::string sku;
    /// Points at which the bank is full, and points from which it can be bought.
    int pointsMaxAmount = 0, pointsMinAmount = 0;
    int hardCurrencyPrizeMax = 0, hardCurrencyPrizeMin = 0;

    void Describe(Engine::Fields& fields);
};

struct IAPPiggyBankDataConfig {
    /// Banks by level, starting at 0.
    std::vector<IAPPiggyBankConfig> banks;
    bool enabled = false;
    int timeToExpireWhenFullInSeconds = 0;
    /// Match score that is worth one point.
    float xpToPointsRate = 0;

    void Describe(Engine::Fields& fields);
};

/// Configuration of the piggy bank, which fills up with matches and is opened with a real-money purchase.
class IAPPiggyBankData : public RemoteConfigurableData<IAPPiggyBankDataConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
    int TimeToExpireWhenFullInSeconds() const { return RemoteConfig().timeToExpireWhenFullInSeconds; }
    float XpToPointsRate() const { return RemoteConfig().xpToPointsRate; }
    /// Returns how many points a match with this score adds to the bank. 0 if the feature is disabled.
    int PointsForScore(int score) const;
    /// Null if there is no such level.
    const IAPPiggyBankConfig* GetBankConfigByLevel(int level) const {
        auto& banks = RemoteConfig().banks;
        return level >= 0 && size_t(level) < banks.size() ? &banks[size_t(level)] : nullptr;
    }
};

}  // namespace Stratolance
