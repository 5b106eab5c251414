/*
 * Holds the latest catalogue and decides when it is too old. `UpdateCache` replaces it and notes
 * when the next offer ends, and `IsInvalidated` compares that time with the clock. The queries
 * work on whatever catalogue is present and return nothing if there is none.
 */
#include "metagame/store/MetagamePurchasableItemsCache.h"

#include <algorithm>

#include "core/preferences/EnvPlayerPrefs.h"
#include "libs/clock/AppDateTime.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {

void MetagamePurchasableItemsCache::UpdateCache(std::unique_ptr<const Stratolance::StoreItems> newItems) {
    items = std::move(newItems);
    // A null catalogue leaves the cache invalidated, so that it is fetched again.
    isInvalidated = !items;
    firstEnd.reset();
    if (items) {
        for (auto& [id, offer] : items->offers) {
            // Offers that are already over are skipped, or the cache would be invalidated again
            // right after every fetch. At 10:00, with offers that end at 9:00, 12:00 and 18:00,
            // `firstEnd` becomes 12:00.
            const bool isAhead = offer->isTimeLimited && offer->availabilityEnd > AppDateTime::UtcNow();
            if (isAhead) firstEnd = std::min(firstEnd.value_or(offer->availabilityEnd), offer->availabilityEnd);
        }
    }
    NotifyObservers();
}

bool MetagamePurchasableItemsCache::IsInvalidated() const {
    return isInvalidated || (firstEnd && *firstEnd <= AppDateTime::UtcNow());
}

void MetagamePurchasableItemsCache::InvalidateAndRemoveItems() {
    items.reset();
    isInvalidated = true;
}

std::vector<MetagamePurchasableItemsCache::StoreProduct> MetagamePurchasableItemsCache::AvailableOffers() const {
    std::vector<StoreProduct> available;
    if (!items) return available;
    for (auto& [id, offer] : items->offers) {
        // The limits are checked at each call, because an old catalogue stays in use until the
        // next one arrives. An offer is over at the exact moment of its end, as in
        // `IsInvalidated`. The supply only counts if it is limited.
        const bool over = offer->isTimeLimited && offer->availabilityEnd <= AppDateTime::UtcNow();
        const bool soldOut = offer->isSupplyLimited && offer->supply <= 0;
        if (!over && !soldOut) available.push_back(offer);
    }
    return available;
}

void MetagamePurchasableItemsCache::UpdateSeenOffers() {
    std::vector<std::string> ids;
    if (items) {
        for (auto& [id, offer] : items->offers) ids.push_back(id);
    }
    EnvPlayerPrefs::SetSeenOffers(ids);
    OnOffersSeenUpdate();
}

MetagamePurchasableItemsCache::StoreProduct MetagamePurchasableItemsCache::GetIapProduct(
    std::string_view productId) const {
    const StoreProduct* product = items ? items->iaps.Find(productId) : nullptr;
    return product ? *product : nullptr;
}

MetagamePurchasableItemsCache::StoreProduct MetagamePurchasableItemsCache::WeeklyMembership() const {
    if (!items) return nullptr;
    // If there are several subscriptions, the first one in the catalogue's order is returned.
    const auto found = std::ranges::find_if(items->iaps, [](auto& one) { return one.second->type == "subscription"; });
    return found == items->iaps.end() ? nullptr : found->second;
}

}  // namespace Stratolance
