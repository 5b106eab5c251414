/*
 * Holds the check that a store makes before it starts, so that no result is raised without a
 * handler.
 */
#include "store/purchases/IIap.h"

#include <stdexcept>

namespace Harrowen::Store {

void IIap::RequireListeners(const std::string& name) const {
    const std::pair<bool, const char*> events[] = {{InitializedEvent.HasHandlers(), "InitializedEvent"},
                                                   {ItemUpdateEvent.HasHandlers(), "ItemUpdateEvent"},
                                                   {PurchaseEvent.HasHandlers(), "PurchaseEvent"},
                                                   {SubscriptionUpdateEvent.HasHandlers(), "SubscriptionUpdateEvent"}};
    // Stops at the first event without handlers. For the name "IAP:" the message could begin "IAP:
    // error! add listener to callback PurchaseEvent".
    for (auto& [isHeard, event] : events) {
        if (isHeard) continue;
        throw std::logic_error(name + " error! add listener to callback " + event + " before initializing");
    }
}

}  // namespace Harrowen::Store
