#pragma once

#include <set>

#include "store/purchases/PurchaseIapProvider.h"

namespace Harrowen::Store {

/// The player's balances of the game's currencies.
class IWallet {
public:
    virtual ~IWallet() = default;
    using Currencies = std::vector<Currency>;

    /// Spends all amounts. If one of them isn't available, spends nothing and returns false.
    virtual bool Spend(const Currencies& currencies) = 0;
    virtual void Earn(const Currencies& currencies) = 0;
    virtual bool HasEnoughCurrency(const Currencies& price) const = 0;
    virtual Currencies MissingCurrencies(const Currencies& price) const = 0;

    // Conversions between currencies

    virtual bool ExistsConversionsTo(const std::vector<std::string>& currencyTypes) const = 0;
    /// Returns the conversions with which the player would obtain these amounts.
    virtual std::vector<ConversionPair> GetConversionPairs(const Currencies& amounts) const = 0;
    virtual Currencies GetConversionCosts(const Currencies& amounts) const = 0;
    virtual Engine::Task<> ConvertCurrencies(const std::vector<ConversionPair>& conversions) = 0;
};

/// Gives the player the content of a product at once, before the server has confirmed the purchase.
class IItemDeliver {
public:
    virtual ~IItemDeliver() = default;
    virtual void DeliverProductContent(const Models::Content& content) = 0;
};

/// What the player received for a purchase.
struct Purchase {
    Models::Content content;
    /// Encoded message in which the game's server lists what it delivered. Empty for purchases with the game's
    /// currencies.
    std::string claimPayload;
};
/// The result of a purchase. If claiming a paid order failed, both the error and the content are set.
using PurchaseReply = MetagameReply<Purchase>;

/// A purchase that completed when no caller was waiting for it any more.
struct PendingPurchaseResult : Purchase {
    std::string sku;
    bool isSubscription = false;
    /// End of the time for which a subscription is paid.
    Engine::DateTime expiration;
};

/// Buys products, with real money or with currencies that the player already has.
class PurchaseHandler final : public Engine::Object {
public:
    PurchaseHandler(StoreProvider& storeProvider, IMetagameRequestHandler& requestHandler, IIap& iap, IWallet& wallet,
                    IItemDeliver& deliverer);

    Engine::Task<PurchaseReply> Buy(std::string productId, std::string placement);
    /// Raised for purchases that completed when no caller was waiting for them any more.
    Engine::Event<const PendingPurchaseResult&> PendingPurchaseSucceeded;

private:
    Engine::Task<PurchaseReply> BuyWithMoney(std::shared_ptr<const Models::Product> product, std::string placement);
    Engine::Task<PurchaseReply> BuyWithCurrency(std::shared_ptr<const Models::Product> product);
    Engine::Task<MetagameReply<std::string>> Claim(Models::IapOrder order);
    /// Delivers and claims orders that no code is waiting for. Stops at the first claim that fails.
    Engine::Task<> ClaimPending(std::vector<Models::IapOrder> orders, Transaction payment);
    Engine::Task<> ClaimLater(Transaction transaction);
    void ClaimLeftovers();

    StoreProvider& storeProvider;
    IMetagameRequestHandler& requestHandler;
    IWallet& wallet;
    IItemDeliver& deliverer;
    PurchaseIapProvider iapProvider;
    /// SKUs of purchases in progress. Buy claims their orders itself.
    std::multiset<std::string> buying;
    /// Transaction id and product id of the orders that were claimed in this run, or are being claimed. One payment can
    /// pay for several orders.
    std::set<std::pair<std::string, std::string>> claimed;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Store
