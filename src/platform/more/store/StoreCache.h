#pragma once

#include <algorithm>

#include "platform/more/store/StoreContent.h"

namespace Harrowen::Platform::Store {

/// Data of the store on this device. Use it only on the main thread.
struct StoreCache {
    Store::StoreContent StoreContent;
    Store::PendingOrders PendingOrders;
    /// Id of the player to whom the pending orders belong.
    std::string PendingOrdersPlayer;
    /// Prices by SKU.
    Engine::OrderedMap<std::string, LocalizedPrice> LocalizedPrices;

    /// Call it when the player has bought the product. Returns false if the product is unknown.
    bool DecreaseProductSupply(std::string_view productId) {
        const auto product = std::ranges::find(StoreContent.Products, productId, &Product::Id);
        if (product == StoreContent.Products.end()) return false;
        --product->Supply;
        return true;
    }
};

}  // namespace Harrowen::Platform::Store
