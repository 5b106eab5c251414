#pragma once

#include <memory>

#include "platform/api/Currency.h"
#include "platform/api/IAnalytics.h"

namespace Harrowen::Platform {

/// Sends analytics events about changes of the player's currencies. Does nothing once `analytics` has been destroyed.
/// Use it only on the main thread.
class WalletAnalytics {
public:
    explicit WalletAnalytics(std::weak_ptr<IAnalytics> analytics) : analytics(std::move(analytics)) {}

    /// `balance` is the player's new balance.
    void EarnCurrency(const Currency& earned, int64_t balance, const std::string& reason) const;
    void SpendCurrency(const Currency& spent, int64_t balance, const std::string& reason) const;
    /// The balances are those before the conversion.
    void ConvertCurrency(const ConversionPair& conversion, int64_t sourceBalance, int64_t destinationBalance,
                         const std::string& reason) const;
    void CurrenciesBalance(const CurrencyAmounts& balances) const;

private:
    void Send(const google::protobuf::Message& event) const;

    const std::weak_ptr<IAnalytics> analytics;
};

}  // namespace Harrowen::Platform
