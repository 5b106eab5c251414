#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"

namespace Harrowen::Store {

/// Data that is sent with every purchase to the server that verifies it. All holders share one map, so values that are
/// added at login reach all of them.
using IapPayload = Engine::OrderedMap<std::string, std::string>;

struct IapEvent {
    bool success = false;
    std::string errorMessage;
};

/// Why a purchase failed. NoAnswer means that the billing service didn't answer in time: the player may have paid, and
/// the payment may still be reported later.
enum class TransactionError { None, Cancel, Fail, Pending, ProductAlreadyOwned, NoAnswer };

/// The result of a real-money purchase.
struct Transaction : IapEvent {
    std::string productSku;
    /// The billing service's id of the payment, which the metagame server also knows. Empty unless the purchase
    /// succeeded.
    std::string transactionId;
    int quantity = 1;
    /// May be None even if the purchase failed, because not every failure has a code. Check success.
    TransactionError error = TransactionError::None;
    bool isSubscription = false;
    /// End of the time for which a subscription is paid.
    Engine::DateTime expiration;
};

struct ProductInfo {
    std::string name, sku;
    /// Text to show to the player, with the currency.
    std::string price;
    std::string currencyCode;
    float priceValue = 0;
    std::string productType;
};

struct SubscriptionEvent {
    std::string sku;
    Engine::DateTime expiration;
};

/// The billing service, which sells real-money products. Main thread only.
class IIap {
public:
    virtual ~IIap() = default;

    /// Raised when the service is ready to sell.
    Engine::Event<const IapEvent&> InitializedEvent;
    /// Raised after UpdateItems, when the player's purchases are being reported.
    Engine::Event<const IapEvent&> ItemUpdateEvent;
    /// Raised when the list of products and prices has been updated.
    Engine::Event<const IapEvent&> ProductsUpdateEvent;
    /// Raised once for every Buy and BuySubscription, and for purchases that the service reports later or repeatedly.
    Engine::Event<const Transaction&> PurchaseEvent;
    Engine::Event<const SubscriptionEvent&> SubscriptionUpdateEvent;

    /// Starts the service with the products that are sold. Later calls do nothing. Throws std::logic_error if one of
    /// the events above, except ProductsUpdateEvent, has no handlers.
    virtual void Initialize(std::vector<std::string> consumableSkus, std::shared_ptr<IapPayload> payload,
                            std::vector<std::string> subscriptionSkus) = 0;
    /// Replaces the list of products. They can be bought at once; ProductsUpdateEvent reports their prices later.
    virtual void SetProducts(const std::vector<std::string>& consumableSkus,
                             const std::vector<std::string>& subscriptionSkus) = 0;
    virtual bool Initialized() const = 0;
    virtual bool CanMakePayments() const = 0;
    /// Adds values to the payload.
    virtual void SetPayload(const IapPayload& payload) = 0;

    /// Starts a purchase; PurchaseEvent reports the result. The parameters are added to the payload of this purchase
    /// only. The placement says where in the game the player started it, for analytics.
    virtual void Buy(const std::string& sku, const std::string& placement, int quantity,
                     const IapPayload& parameters) = 0;
    /// Starts a subscription. If replacedSkus isn't empty, the new subscription replaces the first one in the list.
    virtual void BuySubscription(const std::string& sku, const std::string& placement,
                                 const std::vector<std::string>& replacedSkus, const IapPayload& parameters) = 0;
    /// Marks a purchase as used, so that the player can buy the product again.
    virtual void ConsumeItem(const std::string& sku) = 0;

    /// Returns the price as text; empty if it isn't known yet.
    virtual std::optional<std::string> GetItemPrice(const std::string& sku) const = 0;
    /// Returns the price as a number; 0 if it isn't known yet.
    virtual float GetItemPriceNumerical(const std::string& sku) const = 0;
    virtual std::vector<ProductInfo> GetProductsList() const = 0;
    virtual void UpdateProducts() = 0;
    /// Makes the service report everything that the player owns, with PurchaseEvent.
    virtual void UpdateItems() = 0;

    /// Returns true if the player has ever paid on this device.
    virtual bool IsPayingUser() const = 0;
    virtual void MarkAsPayingUser() = 0;

protected:
    /// Throws std::logic_error if an event that Initialize requires has no handlers. The message begins with name.
    void RequireListeners(const std::string& name) const;
};

}  // namespace Harrowen::Store
