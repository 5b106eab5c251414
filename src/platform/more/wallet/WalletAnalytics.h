#pragma once

#include <memory>

#include "platform/api/Currency.h"
#include "platform/api/IAnalytics.h"

namespace Harrowen::Platform {

/// Tells the analytics what happens to the player's currencies, while the platform lives. Main thread only.
class WalletAnalytics {
public:
    explicit WalletAnalytics(std::weak_ptr<IAnalytics> analytics) : analytics(std::move(analytics)) {}

    /// Balances are those after it.
    void EarnCurrency(const Currency& earned, int64_t balance, const std::string& reason) const;
    void SpendCurrency(const Currency& spent, int64_t balance, const std::string& reason) const;
    /// Balances are those before it.
    void ConvertCurrency(const ConversionPair& conversion, int64_t sourceBalance, int64_t destinationBalance,
                         const std::string& reason) const;
    void CurrenciesBalance(const CurrencyAmounts& balances) const;

private:
    void Send(const google::protobuf::Message& event) const;

    const std::weak_ptr<IAnalytics> analytics;
};

}  // namespace Harrowen::Platform
