/*
 * Lets store purchases check, spend, convert and credit currencies through one shared wallet
 * provider. Spending and giving work on the provider's cache and report each currency to
 * analytics, while conversions go through ConvertFunds, which also updates the wallet service.
 * Both changes of the cache test the whole list before they touch the first entry. The pairs from
 * GetConversionPairs are the input for ConvertCurrencies, and GetConversionCosts adds up their
 * prices beforehand.
 */
#include "platform/more/wallet/WalletStoreAdapters.h"

#include <algorithm>

#include "engine/base/Math.h"
#include "platform/more/store/IStore.h"

namespace Harrowen::Platform {

bool CurrencyCharger::HasEnoughCurrency(const CurrencyAmounts& currencies) const {
    return std::ranges::all_of(currencies, [this](const auto& currency) {
        return provider->Cache().CanSpendCurrency(currency.first, currency.second);
    });
}

bool CurrencyCharger::SpendCurrencies(const CurrencyAmounts& currencies, const std::string& reason) {
    // A shortage of the second currency must not leave the first one spent, so nothing changes
    // unless all can be paid.
    if (!HasEnoughCurrency(currencies)) return false;
    for (const auto& [type, amount] : currencies) {
        provider->Cache().SpendCurrency(type, amount);
        // The balance is read after spending, so analytics gets what is left.
        provider->Analytics().SpendCurrency({type, amount}, provider->Cache().Currency(type), reason);
    }
    return true;
}

bool CurrencyConverter::ExistsConversionsTo(const std::vector<std::string>& currencyTypes) const {
    return source && std::ranges::all_of(currencyTypes, [this](const std::string& type) {
               // Amount 0 only tests whether a rate exists; the price itself is ignored.
               return provider->Cache().Conversions().GetPriceForAmount(*source, type, 0).has_value();
           });
}

CurrencyAmounts CurrencyConverter::MissingCurrencies(const CurrencyAmounts& expected) const {
    CurrencyAmounts missing;
    for (const auto& [type, amount] : expected) {
        const int64_t owned = provider->Cache().Currency(type);
        // With 30 owned and 100 expected, 70 are missing. Covered currencies get no entry, so an
        // empty result means that nothing is missing.
        if (owned < amount) missing[type] = amount - owned;
    }
    return missing;
}

CurrencyAmounts CurrencyConverter::GetConversionCosts(const CurrencyAmounts& amounts) const {
    CurrencyAmounts costs;
    for (const ConversionPair& conversion : GetConversionPairs(amounts)) {
        int64_t& cost = costs[conversion.Source.Type];
        // All pairs share one source, so prices of 20 and 30 become a single entry of 50. The
        // saturated sum stays at the limit instead of overflowing.
        cost = Engine::AddSaturated(cost, conversion.Source.Amount);
    }
    return costs;
}

std::vector<ConversionPair> CurrencyConverter::GetConversionPairs(const CurrencyAmounts& amounts) const {
    std::vector<ConversionPair> conversions;
    for (const auto& [type, amount] : amounts) {
        const auto price =
            source ? provider->Cache().Conversions().GetPriceForAmount(*source, type, amount) : std::nullopt;
        // One target without a price fails the whole call, so callers never get a partial list.
        if (!price) throw std::invalid_argument("Nothing can be converted to " + type);
        conversions.push_back({{*source, *price}, {type, amount}});
    }
    return conversions;
}

Engine::Task<> CurrencyConverter::ConvertCurrencies(std::vector<ConversionPair> conversions) {
    std::vector<WalletProvider::Answer<WalletBalance>> started;
    for (const ConversionPair& conversion : conversions) {
        started.push_back(provider->ConvertFunds(
            conversion.Source.Type, conversion.Target.Type, conversion.Target.Amount,
            Store::AnalyticsPlacement::AdapterCurrencyConversion.Value, WalletUpdatePolicy::SyncCacheWithService));
    }
    return Engine::WhenAll(std::move(started));
}

void CurrencyGiver::Give(const std::vector<Currency>& currencies, const std::string& reason) {
    // This loop must finish before the next one begins, because CheckEarning may throw for a later
    // currency.
    for (const Currency& currency : currencies) provider->Cache().CheckEarning(currency.Type, currency.Amount);
    for (const Currency& currency : currencies) {
        provider->Cache().EarnCurrency(currency.Type, currency.Amount);
        provider->Analytics().EarnCurrency(currency, provider->Cache().Currency(currency.Type), reason);
    }
}

}  // namespace Harrowen::Platform
