#pragma once

#include <optional>

#include "data/economy/StoreItems.h"
#include "engine/base/Time.h"
#include "metagame/cache/MetagameCache.h"

namespace Stratolance {

/// The store's catalogue, and the offers that the player has seen.
class MetagamePurchasableItemsCache final : public MetagameCache<MetagamePurchasableItemsCache> {
public:
    using StoreProduct = Stratolance::StoreItems::StoreProduct;

    /// Null before the first fetch.
    const Stratolance::StoreItems* StoreItems() const { return items.get(); }
    /// Returns whether the catalogue must be fetched again before the store is shown, for example because an offer has
    /// ended. The old items stay available until then.
    bool IsInvalidated() const;
    void Invalidate() { isInvalidated = true; }
    void UpdateCache(std::unique_ptr<const Stratolance::StoreItems> newItems);
    /// Removes the catalogue, for developers' tools.
    void InvalidateAndRemoveItems();

    /// Returns the offers that can be bought now.
    std::vector<StoreProduct> AvailableOffers() const;
    /// Marks all current offers as seen.
    void UpdateSeenOffers();
    Engine::Event<> OnOffersSeenUpdate;

    /// Null if the id is unknown, or if the product is an offer.
    StoreProduct GetIapProduct(std::string_view productId) const;
    /// Returns the subscription that the ace club offers to new members. Null if there is none.
    StoreProduct WeeklyMembership() const;
    // The following functions return whether the product with this SKU is a pack of currency.

    static bool IsProductASoftPack(std::string_view sku) { return sku.find("softpack") != sku.npos; }
    static bool IsProductAHardPack(std::string_view sku) { return sku.find("hardpack") != sku.npos; }
    static bool IsProductACurrencyPack(std::string_view sku) {
        return IsProductASoftPack(sku) || IsProductAHardPack(sku);
    }

private:
    std::unique_ptr<const Stratolance::StoreItems> items;
    bool isInvalidated = true;
    /// Earliest end of the offers that hadn't ended when they were fetched. Empty if no offer ends.
    std::optional<Engine::DateTime> firstEnd;
};

}  // namespace Stratolance
