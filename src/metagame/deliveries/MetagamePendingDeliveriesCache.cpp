/*
 * Tracks items that the player has to wait for, from the order until the claim. A local order
 * enters through CreateDelivery and is held back until UpdateDelivery brings the server's answer;
 * UpdateCache replaces the whole map with the server's list instead. The tick marks a delivery as
 * claimable once its time is over, and RemovePendingDelivery ends it. Events tell handlers about
 * these steps immediately, in addition to the cache's observers.
 */
#include "metagame/deliveries/MetagamePendingDeliveriesCache.h"

#include <algorithm>

#include "data/aircraft/AircraftData.h"
#include "libs/clock/AppDateTime.h"
#include "protocol/economy/pending_delivery.pb.h"

namespace Stratolance {

// readyAt is computed from createdAt, which is declared first and therefore already set.
// isUnanswered stays false, since the data comes from the server.
MetagamePendingDelivery::MetagamePendingDelivery(const protos::PendingDelivery& message)
    : itemId(message.item_id()),
      itemType(message.item_type()),
      createdAt(Engine::DateTime::FromUnixSeconds(message.created_at_unix())),
      readyAt(createdAt.AddSeconds(double(message.deliver_time()))),
      isClaimable(message.claimable()),
      deliverTimeInSeconds(message.deliver_time()),
      amountOfAdsSkip(message.amount_of_ads_skip()) {}

// If readyAt passed 5 seconds ago, this returns 0, or 1 second while the order is unanswered. That
// second keeps ExecuteOnTick from marking the delivery as claimable too early.
Engine::TimeSpan MetagamePendingDelivery::TimeRemaining() const {
    const auto least = Engine::TimeSpan::FromSeconds(isUnanswered ? 1 : 0);
    return std::max(least, readyAt - AppDateTime::UtcNow());
}

// Raises none of the delivery events; only the observers learn of the new list. If two messages
// have the same item id, the last one wins.
void MetagamePendingDeliveriesCache::UpdateCache(const MessageList<protos::PendingDelivery>& deliveries) {
    pendingDeliveries.clear();
    for (auto& message : deliveries) pendingDeliveries[message.item_id()] = MetagamePendingDelivery(message);
    NotifyObservers();
}

const MetagamePendingDelivery* MetagamePendingDeliveriesCache::GetAircraftPendingDelivery(
    std::string_view aircraftId) const {
    // The pointers lead into the map, not into the temporary vector, so the result stays valid
    // after the loop. Upgrades whose id can't be parsed are passed over.
    for (const MetagamePendingDelivery* delivery : GetPendingDeliveriesOfType(ItemType::AircraftUpgrade)) {
        auto upgrade = AircraftUpgradeInfo::FromId(delivery->itemId);
        if (upgrade && upgrade->aircraftId == aircraftId) return delivery;
    }
    return nullptr;
}
const MetagamePendingDelivery* MetagamePendingDeliveriesCache::GetLootboxPendingDelivery() const {
    auto lootboxes = GetPendingDeliveriesOfType(ItemType::Lootbox);
    return lootboxes.empty() ? nullptr : lootboxes.front();
}
std::vector<const MetagamePendingDelivery*> MetagamePendingDeliveriesCache::GetPendingDeliveriesOfType(
    std::string_view itemType) const {
    std::vector<const MetagamePendingDelivery*> found;
    for (auto& [itemId, delivery] : pendingDeliveries) {
        if (delivery.itemType == itemType) found.push_back(&delivery);
    }
    return found;
}

void MetagamePendingDeliveriesCache::CreateDelivery(const std::string& itemId, const std::string& itemType,
                                                    int64_t seconds) {
    MetagamePendingDelivery delivery;
    delivery.itemId = itemId;
    delivery.itemType = itemType;
    delivery.createdAt = AppDateTime::UtcNow();
    delivery.readyAt = delivery.createdAt.AddSeconds(double(seconds));
    delivery.deliverTimeInSeconds = seconds;
    delivery.isUnanswered = true;
    AddPendingDelivery(delivery);
}
void MetagamePendingDeliveriesCache::AddPendingDelivery(const MetagamePendingDelivery& delivery) {
    if (pendingDeliveries.contains(delivery.itemId)) return;
    // Stored before the event is raised, so that handlers can already find the delivery.
    pendingDeliveries[delivery.itemId] = delivery;
    OnDeliveryStarted(delivery.itemType);
    NotifyObservers();
}

void MetagamePendingDeliveriesCache::UpdateDelivery(std::string_view itemId, Engine::DateTime readyAt,
                                                    int amountOfAdsSkip) {
    MetagamePendingDelivery* delivery = pendingDeliveries.Find(itemId);
    if (!delivery) return;
    delivery->isUnanswered = false;
    // Taken and reset in one step, so that the early skips are applied only once. If the server
    // says 12:10:00 and 60 seconds were skipped, the delivery is ready at 12:09:00. Without a date
    // from the server nothing is subtracted, because SkipTime has already moved readyAt.
    const int skipped = std::exchange(delivery->secondsSkippedEarly, 0);
    if (readyAt != Engine::DateTime()) delivery->readyAt = readyAt.AddSeconds(-skipped);
    delivery->amountOfAdsSkip = amountOfAdsSkip;
    NotifyObservers();
}
void MetagamePendingDeliveriesCache::SkipTime(std::string_view itemId, int seconds) {
    MetagamePendingDelivery* delivery = pendingDeliveries.Find(itemId);
    if (!delivery) return;
    // Once the server has answered, no later answer will overwrite readyAt here, so moving the
    // dates below is enough.
    if (delivery->isUnanswered) delivery->secondsSkippedEarly += seconds;
    // Move both dates, so that progress bars count the skipped time as passed.
    delivery->createdAt = delivery->createdAt.AddSeconds(-seconds);
    delivery->readyAt = delivery->readyAt.AddSeconds(-seconds);
    NotifyObservers();
}
void MetagamePendingDeliveriesCache::RunAdSkipTime(int seconds) {
    const MetagamePendingDelivery* lootbox = GetLootboxPendingDelivery();
    if (!lootbox) return;
    // Looked up again because the getter returns a const pointer. SkipTime then notifies the
    // observers of the new count as well.
    --pendingDeliveries.Find(lootbox->itemId)->amountOfAdsSkip;
    SkipTime(lootbox->itemId, seconds);
}

void MetagamePendingDeliveriesCache::RemovePendingDelivery(const std::string& itemId) {
    const MetagamePendingDelivery* delivery = GetById(itemId);
    if (!delivery) return;
    // The delivery is still in the map while the handlers run. They get a copy of the type, which
    // stays valid even if they change the map.
    OnDeliveryClaimed(std::string(delivery->itemType));
    // The copy keeps the key alive if the caller passed a reference to the itemId of the delivery
    // being erased.
    pendingDeliveries.erase(std::string(itemId));
    NotifyObservers();
}

void MetagamePendingDeliveriesCache::ExecuteOnTick() {
    if (pendingDeliveries.empty()) return;
    std::vector<std::string> ready;
    for (auto& [itemId, delivery] : pendingDeliveries) {
        // Deliveries that are already claimable are passed over, so each one is reported as ready
        // only once.
        if (delivery.isClaimable || delivery.TimeRemaining() > Engine::TimeSpan()) continue;
        delivery.isClaimable = true;
        ready.push_back(delivery.itemType);
    }
    // Handlers may claim deliveries, so the list must not be iterated here.
    for (const std::string& itemType : ready) {
        OnDeliveryReady(itemType);
        NotifyObservers();
    }
}

}  // namespace Stratolance
