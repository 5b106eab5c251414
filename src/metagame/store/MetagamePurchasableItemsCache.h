#pragma once

#include "data/economy/StoreItems.h"
#include "metagame/cache/MetagameCache.h"

namespace Stratolance {

/// The shop's catalogue, and which of its offers the player has seen.
class MetagamePurchasableItemsCache final : public MetagameCache<MetagamePurchasableItemsCache> {
public:
    using StoreProduct = Stratolance::StoreItems::StoreProduct;

    /// Null until the first has come.
    const Stratolance::StoreItems* StoreItems() const { return items.get(); }
    /// Whether the next look at the shop fetches them again. The old ones stay until then.
    bool IsInvalidated() const { return isInvalidated; }
    void Invalidate() { isInvalidated = true; }
    void UpdateCache(std::unique_ptr<const Stratolance::StoreItems> newItems);
    /// For tools.
    void InvalidateAndRemoveItems();

    /// Offers that can be bought now.
    std::vector<StoreProduct> AvailableOffers() const;
    /// All that are there now.
    void UpdateSeenOffers();
    Engine::Event<> OnOffersSeenUpdate;

    /// Null for other ids, and for offers.
    StoreProduct GetIapProduct(std::string_view productId) const;
    bool IsProductASoftPack(std::string_view productId) const { return HasSkuWith(productId, "softpack"); }
    bool IsProductAHardPack(std::string_view productId) const { return HasSkuWith(productId, "hardpack"); }
    bool IsProductACurrencyPack(std::string_view productId) const {
        return IsProductASoftPack(productId) || IsProductAHardPack(productId);
    }

private:
    bool HasSkuWith(std::string_view productId, std::string_view word) const;

    std::unique_ptr<const Stratolance::StoreItems> items;
    bool isInvalidated = true;
};

}  // namespace Stratolance
