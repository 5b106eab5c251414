#pragma once

#include <optional>

#include "data/economy/StoreItems.h"
#include "engine/base/Time.h"
#include "metagame/cache/MetagameCache.h"

namespace Stratolance {

/// The shop's catalogue, and which of its offers the player has seen.
class MetagamePurchasableItemsCache final : public MetagameCache<MetagamePurchasableItemsCache> {
public:
    using StoreProduct = Stratolance::StoreItems::StoreProduct;

    /// Null until the first has come.
    const Stratolance::StoreItems* StoreItems() const { return items.get(); }
    /// Whether the next look at the shop fetches them again, also because an offer has ended. The old ones stay until
    /// then.
    bool IsInvalidated() const;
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
    /// What the ace club asks newcomers to buy. Null while there is none.
    StoreProduct WeeklyMembership() const;
    // Whether a SKU is that of a pack of currency.

    static bool IsProductASoftPack(std::string_view sku) { return sku.find("softpack") != sku.npos; }
    static bool IsProductAHardPack(std::string_view sku) { return sku.find("hardpack") != sku.npos; }
    static bool IsProductACurrencyPack(std::string_view sku) {
        return IsProductASoftPack(sku) || IsProductAHardPack(sku);
    }

private:
    std::unique_ptr<const Stratolance::StoreItems> items;
    bool isInvalidated = true;
    /// Of the offers that had one ahead when they came.
    std::optional<Engine::DateTime> firstEnd;
};

}  // namespace Stratolance
