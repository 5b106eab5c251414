#pragma once

#include <list>

#include "platform/more/wallet/WalletAnalytics.h"
#include "platform/more/wallet/WalletCache.h"
#include "platform/more/wallet/WalletHandler.h"

namespace Harrowen::Platform {

/// Changes the player's balance. Checks each change against the cache, sends it to the wallet service and stores the
/// balance in the answer. After a failure it requests the current balance; until that arrives, the cache keeps the
/// change.
class WalletProvider : public Engine::Object {
public:
    WalletProvider(PlatformNetworking networking, std::weak_ptr<IAnalytics> analytics, const PlatformLogger& logger)
        : analytics(std::move(analytics)), handler(std::move(networking)), logger(logger) {}

    /// If another player has logged in, the cache is empty until the service has sent their balance.
    WalletCache& Cache();
    const WalletAnalytics& Analytics() const { return analytics; }

    template <class Value>
    using Answer = Engine::Task<WalletReply<Value>>;
    /// Requests the balance and the conversion rates.
    Answer<WalletBalance> Initialize();
    Answer<WalletBalance> RequestWalletBalance();
    Answer<CurrencyConversionChart> RequestCurrencyRates();

    /// Changes only the cache.
    WalletReply<WalletBalance> AddFunds(const TransactionParams& transaction);
    /// Adds currencies without payment. Allowed only for games in development.
    Answer<WalletBalance> AddFundsWithService(TransactionParams transaction);
    Answer<WalletBalance> DeductFunds(TransactionParams transaction, WalletUpdatePolicy policy);

    /// Call it when a purchase starts, and keep the returned object until it ends. The store service changes the
    /// balance meanwhile, so balances from that time may be outdated and are ignored. The balance is requested again
    /// afterwards.
    std::shared_ptr<void> DuringPurchase();

    /// Returns the price of the amount in each currency that can be converted to it.
    WalletReply<CurrencyAmounts> GetConversionCosts(const std::string& destination, int64_t amount) const;
    Answer<WalletBalance> ConvertFunds(std::string source, std::string destination, int64_t destinationAmount,
                                       std::string reason, WalletUpdatePolicy policy);

private:
    void Adopt(WalletBalance balance);
    WalletReply<WalletBalance> AfterFailure(const std::string& what, const Utilities::Error& error);
    /// The player and the number of purchases at the time of a request.
    struct Moment {
        std::string player;
        int purchases = 0;
    };
    Moment Now() const { return {handler.PlayerId(), purchases}; }
    /// True if the answer to a request from that moment may replace the cached balance.
    bool IsCurrent(const Moment& asked) const {
        if (asked.player != handler.PlayerId()) return false;
        return owner != asked.player || (purchasesUnderWay == 0 && purchases == asked.purchases);
    }

    const WalletAnalytics analytics;
    WalletCache cache;
    /// Id of the player to whom the cached balance belongs. Null if the cache is empty.
    std::optional<std::string> owner;
    WalletHandler handler;
    const PlatformLogger logger;
    /// Amounts that were deducted from the cache while the service hasn't answered yet.
    std::list<CurrencyAmounts> deductionsUnderWay;
    /// Purchases in the store: all that have started, and those that are still running.
    int purchases = 0, purchasesUnderWay = 0;
};

}  // namespace Harrowen::Platform
