#pragma once

#include <algorithm>

#include "platform/more/store/StoreContent.h"

namespace Harrowen::Platform::Store {

/// What this device knows of the store. Main thread only.
struct StoreCache {
    Store::StoreContent StoreContent;
    Store::PendingOrders PendingOrders;
    /// Whose orders they are.
    std::string PendingOrdersPlayer;
    /// By SKU.
    Engine::OrderedMap<std::string, LocalizedPrice> LocalizedPrices;

    /// The player has bought one. False for an unknown product.
    bool DecreaseProductSupply(std::string_view productId) {
        const auto product = std::ranges::find(StoreContent.Products, productId, &Product::Id);
        if (product == StoreContent.Products.end()) return false;
        --product->Supply;
        return true;
    }
};

}  // namespace Harrowen::Platform::Store
