/*
 * Stores the free item from the server's message and tells when it expires and whether it is
 * claimed.
 */
#include "metagame/store/MetagameStoreCache.h"

#include "libs/clock/AppDateTime.h"
#include "protocol/economy/free_item.pb.h"

namespace Stratolance {

void MetagameStoreCache::UpdateCache(const protos::FreeItem& message) {
    freeItem.reset();
    // An empty type means that the server has no item.
    if (!message.type().empty()) {
        // An item refreshed on Tuesday at 15:20 UTC expires on Wednesday at 00:00.
        freeItem = {message.type(), message.amount(), message.claimed(),
                    Engine::DateTime::FromUnixSeconds(message.refreshed_at()).Date().AddDays(1)};
    }
    NotifyObservers();
}

bool MetagameStoreCache::IsFreeItemInvalidated() const {
    return freeItem && freeItem->refreshAt <= AppDateTime::UtcNow();
}

void MetagameStoreCache::ClaimFreeItem() {
    if (!freeItem) return;
    OnFreeItemClaimed();
    freeItem->claimed = true;
    NotifyObservers();
}

}  // namespace Stratolance
