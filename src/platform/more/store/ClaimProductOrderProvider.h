#pragma once

#include <map>
#include <set>

#include "engine/world/Ref.h"
#include "platform/more/store/StoreParts.h"

namespace Harrowen::Platform::Store {

/// Delivers orders that the player paid for with real money, and confirms each delivery to the store service. Until
/// then the service lists the order as pending, so the same order may arrive several times; it is delivered only once.
class ClaimProductOrderProvider : public Engine::Object {
public:
    explicit ClaimProductOrderProvider(StoreParts& store) : store(store) {}

    bool HasDelivered(const IapOrder& order) const { return delivered.contains(KeyOf(order)); }
    /// Passes the order's content to the game. If the game fails to accept it, returns an error with the message
    /// `failure` and details of the order; the caller may try again.
    std::optional<Utilities::Error> Deliver(const IapOrder& order, const char* failure);
    /// Confirms the order to the store service and returns its content. Delivers the content first, unless
    /// deliverContent is false because the player already has it.
    StoreAnswer<Content> ClaimProductOrder(IapOrder order, bool deliverContent);

private:
    StoreAnswer<Content> ClaimOnce(IapOrder order, bool deliverContent);
    bool WasClaimedBefore(const IapOrder& order, const Utilities::Error& refusal) const;

    StoreParts& store;
    /// Transaction id and product id. One payment can cover several products.
    using OrderKey = std::pair<std::string, std::string>;
    static OrderKey KeyOf(const IapOrder& order) { return {order.TransactionId, order.ProductId}; }
    std::set<OrderKey> delivered;
    std::map<OrderKey, StoreAnswer<Content>> claims;
};

/// Creates the error for an order that the game failed to accept. It contains the details of the exception and the
/// order for the studio's support team.
Utilities::Error DeliveryError(const char* message, const std::exception& exception, const IapOrder& order);
/// Adds the order's ids to the content. Without an order, both ids are "undefined".
Content EnrichContentWithPurchase(Content content, const IapOrder* order);

}  // namespace Harrowen::Platform::Store
