/*
 * Holds the balance and conversion rates in memory and guards each change of an amount. Spending
 * and earning run their check first, so an exception or a refusal leaves the balance as it was.
 * Changed is raised last, when listeners can already read the new values.
 */
#include "platform/more/wallet/WalletCache.h"

namespace Harrowen::Platform {

void WalletCache::SetBalance(WalletBalance value) {
    balance = std::move(value);
    Changed();
}
void WalletCache::SetConversions(CurrencyConversionChart value) {
    conversions = std::move(value);
    Changed();
}

int64_t WalletCache::Currency(const std::string& type) const {
    const WalletCurrency* currency = balance.Currencies.Find(type);
    if (!currency) throw NonExistingCurrencyException(type);
    return currency->Amount;
}

// The currency is looked up first, so an unknown type is reported even if the amount is negative
// too. A player in debt can't spend even 0, because -5 >= 0 is false.
bool WalletCache::CanSpendCurrency(const std::string& type, int64_t amount) const {
    const int64_t owned = Currency(type);
    if (amount < 0) throw InvalidCurrencyAmountException(amount);
    return owned >= amount;
}

bool WalletCache::SpendCurrency(const std::string& type, int64_t amount) {
    if (!CanSpendCurrency(type, amount)) return false;
    // Find can't return null here, because the check above throws for an unknown type.
    balance.Currencies.Find(type)->Amount -= amount;
    Changed();
    return true;
}

void WalletCache::EarnCurrency(const std::string& type, int64_t amount) {
    CheckEarning(type, amount);
    balance.Currencies.Find(type)->Amount += amount;
    Changed();
}

void WalletCache::CheckEarning(const std::string& type, int64_t amount) const {
    int64_t sum = 0;
    // The sum itself is discarded; only the overflow matters. A player who owns 5 less than the
    // int64_t maximum can earn 5, but not 10.
    if (__builtin_add_overflow(Currency(type), amount, &sum) || amount < 0)
        throw InvalidCurrencyAmountException(amount);
}

}  // namespace Harrowen::Platform
