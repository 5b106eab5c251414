#pragma once

#include <algorithm>

#include "platform/services/store/StoreContent.h"

namespace Harrowen::Platform::Store {

/// What this device knows of the store. Main thread only.
struct StoreCache {
    Store::StoreContent StoreContent;
    Store::PendingOrders PendingOrders;
    /// By SKU.
    Engine::OrderedMap<std::string, LocalizedPrice> LocalizedPrices;

    /// The player has bought one. Unknown products are ignored.
    void DecreaseProductSupply(std::string_view productId) {
        const auto product = std::ranges::find(StoreContent.Products, productId, &Product::Id);
        if (product != StoreContent.Products.end()) --product->Supply;
    }
};

}  // namespace Harrowen::Platform::Store
