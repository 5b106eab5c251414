/*
 * Answers the questions of the purchase flow with fixed replies, so that the store can call an
 * adapter without checking whether the game provided one. NullCharger and NullCurrencyConverter
 * agree with each other: the one accepts every price, the other reports nothing missing.
 */
#pragma once

#include "platform/core/logging/PlatformLogger.h"
#include "platform/more/store/StoreAdapters.h"

/// Replacements for adapters that the game doesn't provide. The player can always pay, currencies can't be converted,
/// and charges and deliveries are only logged. The store service still decides about each purchase.
namespace Harrowen::Platform::Store {

class NullCharger final : public ICharger {
public:
    explicit NullCharger(const PlatformLogger& logger) : logger(logger) {}
    bool HasEnoughCurrency(const CurrencyAmounts&) const override { return true; }
    bool SpendCurrencies(const CurrencyAmounts& currencies, const std::string& reason) override;

private:
    // Held as a copy, so it doesn't depend on the lifetime of the caller's logger object.
    const PlatformLogger logger;
};

class NullContentGiver final : public IContentGiver {
public:
    explicit NullContentGiver(const PlatformLogger& logger) : logger(logger) {}
    void Give(const Content& content) override;

private:
    const PlatformLogger logger;
};

class NullCurrencyConverter final : public ICurrencyConverter {
public:
    // ICurrencyConverter allows pairs and costs to be requested only after true, so a caller that
    // keeps this rule never reads the empty results below.
    bool ExistsConversionsTo(const std::vector<std::string>&) const override { return false; }
    CurrencyAmounts MissingCurrencies(const CurrencyAmounts&) const override { return {}; }
    std::vector<ConversionPair> GetConversionPairs(const CurrencyAmounts&) const override { return {}; }
    CurrencyAmounts GetConversionCosts(const CurrencyAmounts&) const override { return {}; }
    Engine::Task<> ConvertCurrencies(std::vector<ConversionPair>) override { co_return; }
};

class NullConversionConfirmationHook final : public IConversionConfirmationHook {
public:
    // False counts as a refusal by the player, so no conversion may follow.
    Engine::Task<bool> ConversionConfirmationHook(std::vector<ConversionPair>) override { co_return false; }
};

class NullCallIapToAcquireCurrencyHook final : public ICallIapToAcquireCurrencyHook {
public:
    Engine::Task<Reply<std::string, Utilities::Error>> CallIapToAcquireCurrencyHook(CurrencyAmounts missing) override;
};

}  // namespace Harrowen::Platform::Store
