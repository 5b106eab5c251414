#pragma once

#include <list>

#include "platform/more/wallet/WalletAnalytics.h"
#include "platform/more/wallet/WalletCache.h"
#include "platform/more/wallet/WalletHandler.h"

namespace Harrowen::Platform {

/// Changes what the player has: checks it against the cache first, and takes over the balance that the service answers.
/// After a failure it asks for the balance: until then the cache keeps what the change did to it.
class WalletProvider : public Engine::Object {
public:
    WalletProvider(PlatformNetworking networking, std::weak_ptr<IAnalytics> analytics, const PlatformLogger& logger)
        : analytics(std::move(analytics)), handler(std::move(networking)), logger(logger) {}

    /// Empty for a player who has logged in since, until the service has told his balance.
    WalletCache& Cache();
    const WalletAnalytics& Analytics() const { return analytics; }

    template <class Value>
    using Answer = Engine::Task<WalletReply<Value>>;
    /// Fills the cache.
    Answer<WalletBalance> Initialize();
    Answer<WalletBalance> RequestWalletBalance();
    Answer<CurrencyConversionChart> RequestCurrencyRates();

    /// In the cache only.
    WalletReply<WalletBalance> AddFunds(const TransactionParams& transaction);
    /// Real money for nothing: for games under development, whose service allows it.
    Answer<WalletBalance> AddFundsWithService(TransactionParams transaction);
    Answer<WalletBalance> DeductFunds(TransactionParams transaction, WalletUpdatePolicy policy);

    /// While anybody has what this gives, the store service changes the balance too. Balances from before it ends may
    /// lack what the cache already has, so they are left out; then the wallet service is asked again.
    std::shared_ptr<void> DuringPurchase();

    /// What the amount costs in each currency that buys it.
    WalletReply<CurrencyAmounts> GetConversionCosts(const std::string& destination, int64_t amount) const;
    Answer<WalletBalance> ConvertFunds(std::string source, std::string destination, int64_t destinationAmount,
                                       std::string reason, WalletUpdatePolicy policy);

private:
    void Adopt(WalletBalance balance);
    WalletReply<WalletBalance> AfterFailure(const std::string& what, const Utilities::Error& error);
    /// When the service was asked: by whom, and after how many purchases.
    struct Moment {
        std::string player;
        int purchases = 0;
    };
    Moment Now() const { return {handler.PlayerId(), purchases}; }
    /// Whether what it answers is still the cache's balance.
    bool IsCurrent(const Moment& asked) const {
        if (asked.player != handler.PlayerId()) return false;
        return owner != asked.player || (purchasesUnderWay == 0 && purchases == asked.purchases);
    }

    const WalletAnalytics analytics;
    WalletCache cache;
    /// Whose balance the cache holds, if it holds one.
    std::optional<std::string> owner;
    WalletHandler handler;
    const PlatformLogger logger;
    /// Taken from the cache, but the service hasn't answered yet.
    std::list<CurrencyAmounts> deductionsUnderWay;
    /// Of the store.
    int purchases = 0, purchasesUnderWay = 0;
};

}  // namespace Harrowen::Platform
