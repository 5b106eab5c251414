#pragma once

#include <vector>

#include "core/ticks/TickSystem.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "metagame/cache/MetagameCache.h"

namespace protos {
class PendingDelivery;
}

namespace Stratolance {

/// Kinds of items with a waiting time.
struct ItemType {
    static constexpr const char* Lootbox = "Lootbox";
    static constexpr const char* AircraftUpgrade = "AircraftUpgrade";
};

/// A purchase that the player has to wait for, such as a lootbox that is being opened.
struct MetagamePendingDelivery {
    /// Id of the lootbox, or id of the upgrade, which AircraftUpgradeInfo::FromId can parse.
    std::string itemId;
    std::string itemType;
    Engine::DateTime createdAt, readyAt;
    bool isClaimable = false;
    int64_t deliverTimeInSeconds = 0;
    /// Number of videos that the player can still watch to shorten the waiting time.
    int amountOfAdsSkip = 0;
    /// True until the server has answered the order. Until then, the delivery can't be claimed, because the server
    /// would refuse it.
    bool isUnanswered = false;
    /// Seconds that the player has skipped while isUnanswered was true. The answer doesn't include them.
    int secondsSkippedEarly = 0;

    MetagamePendingDelivery() = default;
    explicit MetagamePendingDelivery(const protos::PendingDelivery& message);
    /// Returns 0 if the time is over, but at least one second while isUnanswered is true.
    Engine::TimeSpan TimeRemaining() const;
};

/// Deliveries that are under way or ready to be claimed, by item id.
class MetagamePendingDeliveriesCache final : public MetagameCache<MetagamePendingDeliveriesCache>, public ITickRunner {
public:
    explicit MetagamePendingDeliveriesCache(TickSystem& ticks) { ticks.AddRunner(*this); }

    // Raised immediately, with the item type. The cache's observers are only called in a later frame.
    Engine::Event<const std::string&> OnDeliveryStarted, OnDeliveryReady, OnDeliveryClaimed;

    void UpdateCache(const MessageList<protos::PendingDelivery>& deliveries);

    using Deliveries = Engine::OrderedMap<std::string, MetagamePendingDelivery>;
    const Deliveries& PendingDeliveries() const { return pendingDeliveries; }
    bool HasPendingDelivery() const { return !pendingDeliveries.empty(); }

    // The following functions return null if there is no such delivery. The pointers are valid until a delivery is
    // added or removed.

    const MetagamePendingDelivery* GetById(std::string_view itemId) const { return pendingDeliveries.Find(itemId); }
    /// Returns the upgrade that is being delivered for an aircraft.
    const MetagamePendingDelivery* GetAircraftPendingDelivery(std::string_view aircraftId) const;
    const MetagamePendingDelivery* GetLootboxPendingDelivery() const;
    std::vector<const MetagamePendingDelivery*> GetPendingDeliveriesOfType(std::string_view itemType) const;

    /// Adds a delivery whose order is being sent to the server. It can't be claimed before UpdateDelivery was called.
    void CreateDelivery(const std::string& itemId, const std::string& itemType, int64_t seconds);
    /// Does nothing if there is already a delivery of this item.
    void AddPendingDelivery(const MetagamePendingDelivery& delivery);
    /// Applies the server's answer to an order: the time at which it is ready, and the number of videos that shorten
    /// the wait. If readyAt is empty, the delivery keeps its time.
    void UpdateDelivery(std::string_view itemId, Engine::DateTime readyAt, int amountOfAdsSkip);
    void SkipTime(std::string_view itemId, int seconds);
    /// Shortens the lootbox's waiting time after the player has watched a video.
    void RunAdSkipTime(int seconds);
    void RemovePendingDelivery(const std::string& itemId);

    void ExecuteOnTick() override;

private:
    Deliveries pendingDeliveries;
};

}  // namespace Stratolance
