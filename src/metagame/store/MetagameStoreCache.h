#pragma once

#include <optional>
#include <string>

#include "engine/base/Time.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class FreeItem;
}

namespace Stratolance {

/// The store's free item of the day.
struct StoreFreeItem {
    /// "hard", "soft" or the id of a consumable.
    std::string type;
    int amount = 0;
    bool claimed = false;
    /// Next midnight in UTC.
    Engine::DateTime refreshAt;
};

class MetagameStoreCache final : public MetagameCache<MetagameStoreCache> {
public:
    /// Raised immediately when the item has been claimed. The cache's observers are only called in a later frame.
    Engine::Event<> OnFreeItemClaimed;

    void UpdateCache(const protos::FreeItem& message);

    /// Empty before the login, and if the server has no free items.
    const std::optional<StoreFreeItem>& FreeItem() const { return freeItem; }
    /// Returns whether a new free item is available on the server.
    bool IsFreeItemInvalidated() const;
    void ClaimFreeItem();

private:
    std::optional<StoreFreeItem> freeItem;
};

}  // namespace Stratolance
