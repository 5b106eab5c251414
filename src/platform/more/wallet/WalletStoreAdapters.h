#pragma once

#include "platform/more/store/StoreAdapters.h"
#include "platform/more/wallet/WalletProvider.h"

/// Adapters that connect the store to the wallet's cache. They throw the cache's exceptions for unknown currencies and
/// negative amounts.
namespace Harrowen::Platform {

class CurrencyCharger final : public Store::ICharger {
public:
    explicit CurrencyCharger(std::shared_ptr<WalletProvider> provider) : provider(std::move(provider)) {}

    bool HasEnoughCurrency(const CurrencyAmounts& currencies) const override;
    /// Changes only the cache, because the store service charges the player itself.
    bool SpendCurrencies(const CurrencyAmounts& currencies, const std::string& reason) override;
    std::shared_ptr<void> DuringPurchase() override { return provider->DuringPurchase(); }

private:
    const std::shared_ptr<WalletProvider> provider;
};

/// Converts a single source currency to all others. If source is null, nothing can be converted.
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

/// Adds purchased currencies to the wallet. Use it in the game's implementation of IContentGiver.
class CurrencyGiver {
public:
    explicit CurrencyGiver(std::shared_ptr<WalletProvider> provider) : provider(std::move(provider)) {}
    /// Adds all amounts, or throws and adds none.
    void Give(const std::vector<Currency>& currencies, const std::string& reason = {});

private:
    const std::shared_ptr<WalletProvider> provider;
};

}  // namespace Harrowen::Platform
