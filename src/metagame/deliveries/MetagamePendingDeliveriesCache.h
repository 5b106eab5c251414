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

/// What is delivered after a while.
struct ItemType {
    static constexpr const char* Lootbox = "Lootbox";
    static constexpr const char* AircraftUpgrade = "AircraftUpgrade";
};

/// A purchase that takes its time.
struct MetagamePendingDelivery {
    /// Of the lootbox, or of the upgrade as AircraftUpgradeInfo reads it.
    std::string itemId;
    std::string itemType;
    Engine::DateTime createdAt, readyAt;
    bool isClaimable = false;
    int64_t deliverTimeInSeconds = 0;
    /// How many videos may still shorten it.
    int amountOfAdsSkip = 0;
    /// True until the server has answered the order. Until then the delivery isn't ready, whatever the clock says:
    /// the server would refuse to hand it over.
    bool isUnanswered = false;

    MetagamePendingDelivery() = default;
    explicit MetagamePendingDelivery(const protos::PendingDelivery& message);
    /// Never negative, and at least a second while the order is unanswered.
    Engine::TimeSpan TimeRemaining() const;
};

/// The deliveries that are on their way or wait to be claimed, by item id.
class MetagamePendingDeliveriesCache final : public MetagameCache<MetagamePendingDeliveriesCache>, public ITickRunner {
public:
    explicit MetagamePendingDeliveriesCache(TickSystem& ticks) { ticks.AddRunner(*this); }

    // With the item type, at once
    Engine::Event<const std::string&> OnDeliveryStarted, OnDeliveryReady, OnDeliveryClaimed;

    void UpdateCache(const MessageList<protos::PendingDelivery>& deliveries);

    using Deliveries = Engine::OrderedMap<std::string, MetagamePendingDelivery>;
    const Deliveries& PendingDeliveries() const { return pendingDeliveries; }
    bool HasPendingDelivery() const { return !pendingDeliveries.empty(); }

    // Null when there is none. What they give is good until a delivery comes or goes.

    const MetagamePendingDelivery* GetById(std::string_view itemId) const { return pendingDeliveries.Find(itemId); }
    /// The upgrade of an aircraft.
    const MetagamePendingDelivery* GetAircraftPendingDelivery(std::string_view aircraftId) const;
    const MetagamePendingDelivery* GetLootboxPendingDelivery() const;
    std::vector<const MetagamePendingDelivery*> GetPendingDeliveriesOfType(std::string_view itemType) const;

    /// Starts one now, for an order that is on its way to the server. It can't be claimed before UpdateDelivery.
    void CreateDelivery(const std::string& itemId, const std::string& itemType, int64_t seconds);
    /// One that is there already stays as it is.
    void AddPendingDelivery(const MetagamePendingDelivery& delivery);
    /// Takes the server's word for when it will be there.
    void UpdateDelivery(std::string_view itemId, Engine::DateTime readyAt, int amountOfAdsSkip);
    void SkipTime(std::string_view itemId, int seconds);
    /// On the lootbox's, for a video.
    void RunAdSkipTime(int seconds);
    void RemovePendingDelivery(const std::string& itemId);

    void ExecuteOnTick() override;

private:
    Deliveries pendingDeliveries;
};

}  // namespace Stratolance
