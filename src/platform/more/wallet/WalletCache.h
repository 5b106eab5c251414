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

/// The player's balance and the conversion rates, as last known on this device. Functions throw one of the two
/// exceptions above for an unknown currency or invalid amount, before they change anything.
class WalletCache {
public:
    /// Raised after every change.
    Engine::Event<> Changed;

    const WalletBalance& Balance() const { return balance; }
    void SetBalance(WalletBalance value);
    const CurrencyConversionChart& Conversions() const { return conversions; }
    void SetConversions(CurrencyConversionChart value);

    /// Returns the player's amount, which is negative if they are in debt.
    int64_t Currency(const std::string& type) const;
    bool CanSpendCurrency(const std::string& type, int64_t amount) const;
    /// Returns false and spends nothing if the player doesn't have enough.
    bool SpendCurrency(const std::string& type, int64_t amount);
    void EarnCurrency(const std::string& type, int64_t amount);
    /// Throws the same exceptions as EarnCurrency, but changes nothing.
    void CheckEarning(const std::string& type, int64_t amount) const;

private:
    WalletBalance balance;
    CurrencyConversionChart conversions;
};

}  // namespace Harrowen::Platform
