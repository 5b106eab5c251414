#pragma once

#include <memory>

#include "engine/world/Task.h"
#include "platform/api/Error.h"
#include "platform/api/Reply.h"
#include "platform/more/store/StoreContent.h"

/// Interfaces that the game or the platform's wallet implements for the store. Called only on the main thread.
namespace Harrowen::Platform::Store {

class ICharger {
public:
    virtual ~ICharger() = default;
    virtual bool HasEnoughCurrency(const CurrencyAmounts& currencies) const = 0;
    /// Returns false and spends nothing if the player can't pay the whole price.
    virtual bool SpendCurrencies(const CurrencyAmounts& currencies, const std::string& reason) = 0;
    /// Called if the game fails to deliver what the player was charged for. The store service doesn't hear of such a
    /// purchase, so implement it only if no server keeps the player's balance.
    virtual void Refund(const CurrencyAmounts& currencies) { (void)currencies; }
    /// Called when a purchase starts. The store keeps the returned object until the purchase ends. Until then, the
    /// store service may change the balance, so implementations that get the balance from a server should request it
    /// again afterwards.
    virtual std::shared_ptr<void> DuringPurchase() { return nullptr; }
};

/// Pays for missing currencies with other currencies of the player.
class ICurrencyConverter {
public:
    virtual ~ICurrencyConverter() = default;
    virtual bool ExistsConversionsTo(const std::vector<std::string>& currencyTypes) const = 0;
    /// Returns how much of each currency the player lacks to pay these amounts.
    virtual CurrencyAmounts MissingCurrencies(const CurrencyAmounts& expected) const = 0;
    // Call these two only if ExistsConversionsTo is true for all currencies
    virtual std::vector<ConversionPair> GetConversionPairs(const CurrencyAmounts& amounts) const = 0;
    virtual CurrencyAmounts GetConversionCosts(const CurrencyAmounts& amounts) const = 0;
    /// Completes when all conversions have finished. Some may have failed, so check the balance afterwards.
    virtual Engine::Task<> ConvertCurrencies(std::vector<ConversionPair> conversions) = 0;
};

class IContentGiver {
public:
    virtual ~IContentGiver() = default;
    /// May be called again after a restart for a product that was paid for with real money, if the game ended before
    /// the delivery was confirmed. Compare the transaction id in the content's Identification to avoid giving it twice.
    virtual void Give(const Content& content) = 0;
};

class IConversionConfirmationHook {
public:
    virtual ~IConversionConfirmationHook() = default;
    /// Returns true if the player agrees to the conversions.
    virtual Engine::Task<bool> ConversionConfirmationHook(std::vector<ConversionPair> conversions) = 0;
};

class ICallIapToAcquireCurrencyHook {
public:
    virtual ~ICallIapToAcquireCurrencyHook() = default;
    /// Returns the id of a real-money product that contains the missing currencies.
    virtual Engine::Task<Reply<std::string, Utilities::Error>> CallIapToAcquireCurrencyHook(
        CurrencyAmounts missing) = 0;
};

}  // namespace Harrowen::Platform::Store
