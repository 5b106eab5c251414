#pragma once

#include <map>
#include <set>

#include "engine/world/Ref.h"
#include "platform/more/store/StoreParts.h"

namespace Harrowen::Platform::Store {

/// Brings the player what he paid with real money, and tells the store service that he has it. Until then the service
/// lists the order as pending, so each may come by several ways: the player gets it once.
class ClaimProductOrderProvider : public Engine::Object {
public:
    explicit ClaimProductOrderProvider(StoreParts& store) : store(store) {}

    bool HasDelivered(const IapOrder& order) const { return delivered.contains(KeyOf(order)); }
    /// Why the game couldn't take it: with this message, and what is known of the order. It may be tried again.
    std::optional<Utilities::Error> Deliver(const IapOrder& order, const char* failure);
    /// Gives what the service says that the order brought. Without deliverContent the player must have it by now.
    StoreAnswer<Content> ClaimProductOrder(IapOrder order, bool deliverContent);

private:
    StoreAnswer<Content> ClaimOnce(IapOrder order, bool deliverContent);
    bool WasClaimedBefore(const IapOrder& order, const Utilities::Error& refusal) const;

    StoreParts& store;
    /// By transaction and product: one payment can pay several.
    using OrderKey = std::pair<std::string, std::string>;
    static OrderKey KeyOf(const IapOrder& order) { return {order.TransactionId, order.ProductId}; }
    std::set<OrderKey> delivered;
    std::map<OrderKey, StoreAnswer<Content>> claims;
};

/// What an error tells of an order, for the maker's support.
Utilities::Error DeliveryError(const char* code, const char* message, const std::string& reason,
                               const std::string& internalCode, const IapOrder& order);
/// The content as the game gets it. Without an order both its ids are "undefined".
Content EnrichContentWithPurchase(Content content, const IapOrder* order);

}  // namespace Harrowen::Platform::Store
