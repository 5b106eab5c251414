#pragma once

#include <optional>
#include <string>

#include "engine/base/Time.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class FreeItem;
}

namespace Stratolance {

/// What the store gives away once a day.
struct StoreFreeItem {
    /// "hard", "soft" or a consumable's id.
    std::string type;
    int amount = 0;
    bool claimed = false;
    /// The next midnight in UTC.
    Engine::DateTime refreshAt;
};

class MetagameStoreCache final : public MetagameCache<MetagameStoreCache> {
public:
    /// At once.
    Engine::Event<> OnFreeItemClaimed;

    void UpdateCache(const protos::FreeItem& message);

    /// None before the login.
    const std::optional<StoreFreeItem>& FreeItem() const { return freeItem; }
    /// Whether there is a new one by now.
    bool IsFreeItemInvalidated() const;
    void ClaimFreeItem();

private:
    std::optional<StoreFreeItem> freeItem;
};

}  // namespace Stratolance
