#pragma once

#include <stdexcept>

#include "engine/base/Event.h"
#include "platform/more/wallet/CurrencyConversion.h"
#include "platform/more/wallet/WalletTypes.h"

namespace Harrowen::Platform {

struct NonExistingCurrencyException : std::out_of_range {
    explicit NonExistingCurrencyException(const std::string& type)
        : std::out_of_range("Currency type " + type + " does not exist.") {}
};
struct InvalidCurrencyAmountException : std::invalid_argument {
    explicit InvalidCurrencyAmountException(int64_t amount)
        : std::invalid_argument("Currency amount " + std::to_string(amount) + " is invalid.") {}
};

/// What the player has, as far as this device knows, and the rates at which he may convert it. Refuses unknown
/// currencies and impossible amounts by these two exceptions, before anything has changed.
class WalletCache {
public:
    /// After every change.
    Engine::Event<> Changed;

    const WalletBalance& Balance() const { return balance; }
    void SetBalance(WalletBalance value);
    const CurrencyConversionChart& Conversions() const { return conversions; }
    void SetConversions(CurrencyConversionChart value);

    /// How much of it there is; below zero for a player in debt.
    int64_t Currency(const std::string& type) const;
    bool CanSpendCurrency(const std::string& type, int64_t amount) const;
    /// False when there isn't enough: then nothing is spent.
    bool SpendCurrency(const std::string& type, int64_t amount);
    void EarnCurrency(const std::string& type, int64_t amount);
    /// Throws what EarnCurrency would throw.
    void CheckEarning(const std::string& type, int64_t amount) const;

private:
    WalletBalance balance;
    CurrencyConversionChart conversions;
};

}  // namespace Harrowen::Platform
