#pragma once

#include <string>
#include <vector>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// One level of the piggy bank.
struct IAPPiggyBankConfig {
    int level = 0;
    /// The store product that opens it; empty: it is free.
    std::string sku;
    /// It is full at the first, and can be bought from the second on.
    int pointsMaxAmount = 0, pointsMinAmount = 0;
    int hardCurrencyPrizeMax = 0, hardCurrencyPrizeMin = 0;

    void Describe(Engine::Fields& fields);
};

struct IAPPiggyBankDataConfig {
    /// By level, from 0.
    std::vector<IAPPiggyBankConfig> banks;
    bool enabled = false;
    int timeToExpireWhenFullInSeconds = 0;
    /// The match score that makes a point.
    float xpToPointsRate = 0;

    void Describe(Engine::Fields& fields);
};

/// The bank that fills up with matches and is opened for real money.
class IAPPiggyBankData : public RemoteConfigurableData<IAPPiggyBankDataConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
    int TimeToExpireWhenFullInSeconds() const { return RemoteConfig().timeToExpireWhenFullInSeconds; }
    float XpToPointsRate() const { return RemoteConfig().xpToPointsRate; }
    /// Null beyond the last level.
    const IAPPiggyBankConfig* GetBankConfigByLevel(int level) const {
        auto& banks = RemoteConfig().banks;
        return level >= 0 && size_t(level) < banks.size() ? &banks[size_t(level)] : nullptr;
    }
};

}  // namespace Stratolance
