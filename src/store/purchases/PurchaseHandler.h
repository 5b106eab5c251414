#pragma once

#include <set>

#include "store/purchases/PurchaseIapProvider.h"

namespace Harrowen::Store {

/// The player's money in the game.
class IWallet {
public:
    virtual ~IWallet() = default;
    using Currencies = std::vector<Currency>;

    /// All or, when it isn't enough, nothing.
    virtual bool Spend(const Currencies& currencies) = 0;
    virtual void Earn(const Currencies& currencies) = 0;
    virtual bool HasEnoughCurrency(const Currencies& price) const = 0;
    virtual Currencies MissingCurrencies(const Currencies& price) const = 0;

    // Giving one currency for another

    virtual bool ExistsConversionsTo(const std::vector<std::string>& currencyTypes) const = 0;
    /// That bring these amounts.
    virtual std::vector<ConversionPair> GetConversionPairs(const Currencies& amounts) const = 0;
    virtual Currencies GetConversionCosts(const Currencies& amounts) const = 0;
    virtual Engine::Task<> ConvertCurrencies(const std::vector<ConversionPair>& conversions) = 0;
};

/// Gives the player a product at once, before the server has agreed.
class IItemDeliver {
public:
    virtual ~IItemDeliver() = default;
    virtual void DeliverProductContent(const Models::Content& content) = 0;
};

/// What a purchase brought.
struct Purchase {
    Models::Content content;
    /// What the server granted for real money, in the game's own form.
    std::string claimPayload;
};
/// A failed claim has its error and the content too.
using PurchaseReply = MetagameReply<Purchase>;

/// A purchase that ended after everybody had stopped waiting for it.
struct PendingPurchaseResult : Purchase {
    std::string sku;
    bool isSubscription = false;
    /// Until when a subscription is paid.
    Engine::DateTime expiration;
};

/// Buys products that the player can pay.
class PurchaseHandler final : public Engine::Object {
public:
    PurchaseHandler(StoreProvider& storeProvider, IMetagameRequestHandler& requestHandler, IIap& iap, IWallet& wallet,
                    IItemDeliver& deliverer);

    Engine::Task<PurchaseReply> Buy(std::string productId, std::string placement);
    Engine::Event<const PendingPurchaseResult&> PendingPurchaseSucceeded;

private:
    Engine::Task<PurchaseReply> BuyWithMoney(std::shared_ptr<const Models::Product> product, std::string placement);
    Engine::Task<PurchaseReply> BuyWithCurrency(std::shared_ptr<const Models::Product> product);
    Engine::Task<MetagameReply<std::string>> Claim(Models::IapOrder order);
    Engine::Task<> ClaimPending(std::vector<Models::IapOrder> orders);
    Engine::Task<> ClaimLater(Transaction transaction);
    void ClaimLeftovers();

    StoreProvider& storeProvider;
    IMetagameRequestHandler& requestHandler;
    IWallet& wallet;
    IItemDeliver& deliverer;
    PurchaseIapProvider iapProvider;
    /// SKUs whose buyer claims them himself.
    std::multiset<std::string> buying;
    /// Orders that were claimed in this run, or are being: payment and product. One payment can pay several.
    std::set<std::pair<std::string, std::string>> claimed;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Store
