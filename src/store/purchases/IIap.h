#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"

namespace Harrowen::Store {

/// Goes with every purchase to whoever checks it. One map for everybody who holds it: what is added at a login reaches
/// them all.
using IapPayload = Engine::OrderedMap<std::string, std::string>;

struct IapEvent {
    bool success = false;
    std::string errorMessage;
};

/// NoAnswer: the store may still report the payment, or there was none.
enum class TransactionError { None, Cancel, Fail, Pending, ProductAlreadyOwned, NoAnswer };

/// How a purchase with real money ended.
struct Transaction : IapEvent {
    std::string productSku;
    /// The billing's, by which the metagame server knows it too. Empty unless it succeeded.
    std::string transactionId;
    int quantity = 1;
    /// May be None for a failure of another kind.
    TransactionError error = TransactionError::None;
    bool isSubscription = false;
    /// Until when a subscription is paid.
    Engine::DateTime expiration;
};

struct ProductInfo {
    std::string name, sku;
    /// As text for the player, with the currency.
    std::string price;
    std::string currencyCode;
    float priceValue = 0;
    std::string productType;
};

struct SubscriptionEvent {
    std::string sku;
    Engine::DateTime expiration;
};

/// Sells for real money. Main thread only.
class IIap {
public:
    virtual ~IIap() = default;

    /// Ready to sell.
    Engine::Event<const IapEvent&> InitializedEvent;
    /// Everything that the player owns is being reported.
    Engine::Event<const IapEvent&> ItemUpdateEvent;
    /// The list of products and their prices are new.
    Engine::Event<const IapEvent&> ProductsUpdateEvent;
    /// The end of every Buy and BuySubscription, and purchases that are reported later or again.
    Engine::Event<const Transaction&> PurchaseEvent;
    Engine::Event<const SubscriptionEvent&> SubscriptionUpdateEvent;

    /// Declares what is sold. Only the first call counts. Throws std::logic_error while nobody listens to what will be
    /// told of purchases.
    virtual void Initialize(std::vector<std::string> consumableSkus, std::shared_ptr<IapPayload> payload,
                            std::vector<std::string> subscriptionSkus) = 0;
    /// Another catalogue has come. Its products can be bought at once; new prices follow as an update.
    virtual void SetProducts(const std::vector<std::string>& consumableSkus,
                             const std::vector<std::string>& subscriptionSkus) = 0;
    virtual bool Initialized() const = 0;
    virtual bool CanMakePayments() const = 0;
    /// Adds to the payload.
    virtual void SetPayload(const IapPayload& payload) = 0;

    /// The parameters go with the payload of this purchase only. The placement is where in the game it began.
    virtual void Buy(const std::string& sku, const std::string& placement, int quantity,
                     const IapPayload& parameters) = 0;
    /// Replaces the first of the given subscriptions, if any.
    virtual void BuySubscription(const std::string& sku, const std::string& placement,
                                 const std::vector<std::string>& replacedSkus, const IapPayload& parameters) = 0;
    /// So that it can be bought again.
    virtual void ConsumeItem(const std::string& sku) = 0;

    /// None while it isn't known.
    virtual std::optional<std::string> GetItemPrice(const std::string& sku) const = 0;
    /// 0 while it isn't known.
    virtual float GetItemPriceNumerical(const std::string& sku) const = 0;
    virtual std::vector<ProductInfo> GetProductsList() const = 0;
    virtual void UpdateProducts() = 0;
    /// Reports what the player owns, as purchases.
    virtual void UpdateItems() = 0;

    /// Whether the player of this device has ever paid.
    virtual bool IsPayingUser() const = 0;
    virtual void MarkAsPayingUser() = 0;

protected:
    /// For Initialize. The name is the implementation's, in front of the error's message.
    void RequireListeners(const std::string& name) const;
};

}  // namespace Harrowen::Store
