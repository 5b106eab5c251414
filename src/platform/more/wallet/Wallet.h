#pragma once

#include "platform/more/wallet/WalletStoreAdapters.h"

namespace Harrowen::Platform {

/// The player's currencies, for games that store them on the studio's wallet service. All functions fail with
/// NotInitialized until the player has logged in and Initialize has succeeded. Use it only on the main thread.
class Wallet : public Engine::Object {
public:
    Wallet(PlatformNetworking networking, std::weak_ptr<IAnalytics> analytics, const PlatformLogger& logger);

    /// Can be called again after a failure.
    Engine::Task<> Initialize(WalletOptions options);
    bool IsInitialized() const { return isInitialized; }
    bool IsInitializing() const { return isInitializing; }
    // Adapters for the store. They may be passed to it before the wallet is initialized.
    const std::shared_ptr<CurrencyCharger>& Charger() const { return charger; }
    const std::shared_ptr<CurrencyConverter>& Converter() const { return converter; }
    /// Adds what the player receives, and reports it to analytics. Use it in the game's IContentGiver.
    const std::shared_ptr<CurrencyGiver>& Giver() const { return giver; }

    template <class Value>
    using Answer = WalletProvider::Answer<Value>;
    Answer<WalletBalance> GetWalletBalance(bool useCacheIfAvailable) const;
    Answer<CurrencyConversionChart> GetConversionRates(bool useCacheIfAvailable) const;

    /// Changes only the cached balance. The next balance from the service replaces it.
    WalletReply<WalletBalance> AddFunds(const TransactionParams& transaction);
    /// Deducts all amounts or none. If the service fails after the cached balance was reduced, the cache stays reduced
    /// until the service has sent the current balance, which is requested immediately.
    Answer<WalletBalance> DeductFunds(TransactionParams transaction,
                                      WalletUpdatePolicy policy = WalletUpdatePolicy::SyncCacheWithService);
    /// Returns the price of the amount in each currency that can be converted to it.
    WalletReply<CurrencyAmounts> GetConversionCosts(const std::string& destination, int64_t amount) const;
    Answer<WalletBalance> ConvertFunds(std::string source, std::string destination, int64_t destinationAmount,
                                       std::string reason,
                                       WalletUpdatePolicy policy = WalletUpdatePolicy::SyncCacheWithService);

    /// Adds currencies without payment, for games in development. The service of a released game refuses it.
    Answer<WalletBalance> CheatFunds(TransactionParams transaction);

private:
    const PlatformLogger logger;
    const std::shared_ptr<WalletProvider> provider;
    const std::shared_ptr<CurrencyCharger> charger;
    const std::shared_ptr<CurrencyConverter> converter;
    const std::shared_ptr<CurrencyGiver> giver;
    bool isInitialized = false, isInitializing = false;
};

}  // namespace Harrowen::Platform
