#pragma once

#include "platform/more/store/StoreAdapters.h"
#include "platform/more/wallet/WalletProvider.h"

/// How the wallet serves the store: each reads and changes its cache. Unknown currencies and amounts below zero throw
/// the cache's exceptions.
namespace Harrowen::Platform {

class CurrencyCharger final : public Store::ICharger {
public:
    explicit CurrencyCharger(std::shared_ptr<WalletProvider> provider) : provider(std::move(provider)) {}

    bool HasEnoughCurrency(const CurrencyAmounts& currencies) const override;
    /// In the cache only: the store service charges the player itself.
    bool SpendCurrencies(const CurrencyAmounts& currencies, const std::string& reason) override;
    std::shared_ptr<void> DuringPurchase() override { return provider->DuringPurchase(); }

private:
    const std::shared_ptr<WalletProvider> provider;
};

/// Pays every conversion with one currency. Without one there are no conversions.
class CurrencyConverter final : public Store::ICurrencyConverter {
public:
    CurrencyConverter(std::shared_ptr<WalletProvider> provider, std::optional<std::string> source)
        : provider(std::move(provider)), source(std::move(source)) {}

    bool ExistsConversionsTo(const std::vector<std::string>& currencyTypes) const override;
    CurrencyAmounts MissingCurrencies(const CurrencyAmounts& expected) const override;
    CurrencyAmounts GetConversionCosts(const CurrencyAmounts& amounts) const override;
    std::vector<ConversionPair> GetConversionPairs(const CurrencyAmounts& amounts) const override;
    Engine::Task<> ConvertCurrencies(std::vector<ConversionPair> conversions) override;

private:
    const std::shared_ptr<WalletProvider> provider;
    const std::optional<std::string> source;
};

/// For games whose purchases bring currencies.
class CurrencyGiver {
public:
    explicit CurrencyGiver(std::shared_ptr<WalletProvider> provider) : provider(std::move(provider)) {}
    /// All of it, or nothing: then it throws.
    void Give(const std::vector<Currency>& currencies, const std::string& reason = {});

private:
    const std::shared_ptr<WalletProvider> provider;
};

}  // namespace Harrowen::Platform
