#pragma once

#include "platform/more/wallet/WalletStoreAdapters.h"

namespace Harrowen::Platform {

/// The player's currencies, for games that keep them at the maker's wallet service. Starts once the account is known;
/// before that everything fails with NotInitialized. Main thread only.
class Wallet : public Engine::Object {
public:
    Wallet(PlatformNetworking networking, std::weak_ptr<IAnalytics> analytics, const PlatformLogger& logger);

    /// May be tried again when it failed.
    Engine::Task<> Initialize(WalletOptions options);
    bool IsInitialized() const { return isInitialized; }
    // For the store. They can be taken before the wallet has started.
    const std::shared_ptr<CurrencyCharger>& Charger() const { return charger; }
    const std::shared_ptr<CurrencyConverter>& Converter() const { return converter; }

    template <class Value>
    using Answer = WalletProvider::Answer<Value>;
    Answer<WalletBalance> GetWalletBalance(bool useCacheIfAvailable) const;
    Answer<CurrencyConversionChart> GetConversionRates(bool useCacheIfAvailable) const;

    /// On this device only, until the service tells the balance again.
    WalletReply<WalletBalance> AddFunds(const TransactionParams& transaction);
    /// All of it or nothing. What was taken stays taken here when the service fails, until it tells the balance again,
    /// for which it is asked at once.
    Answer<WalletBalance> DeductFunds(TransactionParams transaction,
                                      WalletUpdatePolicy policy = WalletUpdatePolicy::SyncCacheWithService);
    /// What the amount costs in each currency that buys it.
    WalletReply<CurrencyAmounts> GetConversionCosts(const std::string& destination, int64_t amount) const;
    Answer<WalletBalance> ConvertFunds(std::string source, std::string destination, int64_t destinationAmount,
                                       std::string reason,
                                       WalletUpdatePolicy policy = WalletUpdatePolicy::SyncCacheWithService);

    /// Money for nothing, for games under development: the service of a released game refuses it.
    Answer<WalletBalance> CheatFunds(TransactionParams transaction);

private:
    const PlatformLogger logger;
    const std::shared_ptr<WalletProvider> provider;
    const std::shared_ptr<CurrencyCharger> charger;
    const std::shared_ptr<CurrencyConverter> converter;
    bool isInitialized = false, isInitializing = false;
};

}  // namespace Harrowen::Platform
