#pragma once

#include <memory>

#include "engine/world/Task.h"
#include "platform/api/Error.h"
#include "platform/api/Reply.h"
#include "platform/more/store/StoreContent.h"

/// What the store leaves to the game, or to the platform's wallet. Main thread only.
namespace Harrowen::Platform::Store {

class ICharger {
public:
    virtual ~ICharger() = default;
    virtual bool HasEnoughCurrency(const CurrencyAmounts& currencies) const = 0;
    /// All of it, or nothing: then it returns false.
    virtual bool SpendCurrencies(const CurrencyAmounts& currencies, const std::string& reason) = 0;
    /// Nothing was bought for it after all. For who keeps the balance himself, without a service that knows it.
    virtual void Refund(const CurrencyAmounts& currencies) { (void)currencies; }
    /// While anybody has what this gives, the store service may change the balance at any moment. Whoever asks a
    /// service for it does so again then.
    virtual std::shared_ptr<void> DuringPurchase() { return nullptr; }
};

/// Covers what the player lacks with his other currencies.
class ICurrencyConverter {
public:
    virtual ~ICurrencyConverter() = default;
    virtual bool ExistsConversionsTo(const std::vector<std::string>& currencyTypes) const = 0;
    /// What the player lacks of these amounts.
    virtual CurrencyAmounts MissingCurrencies(const CurrencyAmounts& expected) const = 0;
    // Only while there are conversions to all of them
    virtual std::vector<ConversionPair> GetConversionPairs(const CurrencyAmounts& amounts) const = 0;
    virtual CurrencyAmounts GetConversionCosts(const CurrencyAmounts& amounts) const = 0;
    /// Ends when every conversion has, also those that failed: look at the balance then.
    virtual Engine::Task<> ConvertCurrencies(std::vector<ConversionPair> conversions) = 0;
};

class IContentGiver {
public:
    virtual ~IContentGiver() = default;
    /// What was paid with real money comes again at a later start when the game ended before the store service knew
    /// that it had come: the transaction of its Identification tells.
    virtual void Give(const Content& content) = 0;
    /// The store service has refused a purchase for the game's currencies, which had been given at once.
    virtual void TakeBack(const Content& content) { (void)content; }
};

class IConversionConfirmationHook {
public:
    virtual ~IConversionConfirmationHook() = default;
    /// Whether the player agrees.
    virtual Engine::Task<bool> ConversionConfirmationHook(std::vector<ConversionPair> conversions) = 0;
};

class ICallIapToAcquireCurrencyHook {
public:
    virtual ~ICallIapToAcquireCurrencyHook() = default;
    /// The id of a product for real money that brings what is missing.
    virtual Engine::Task<Reply<std::string, Utilities::Error>> CallIapToAcquireCurrencyHook(
        CurrencyAmounts missing) = 0;
};

}  // namespace Harrowen::Platform::Store
