#pragma once

#include <array>
#include <optional>
#include <string>

#include "data/Parameters.h"
#include "data/RemoteConfigurableData.h"
#include "data/time/RepeatableLiveOpsInfo.h"

namespace protos {
class SplitServer;
}

namespace Stratolance {

using EventMetadata = Parameters;

struct EventConfig {
    std::string eventType;
    EventMetadata metadata;
    /// An event without a schedule never runs.
    std::optional<RepeatableRushLiveOps> liveOpsInfo;

    void Describe(Engine::Fields& fields);
    bool IsAvailable() const;
};

/// By name. Only those that EventsData names are ever read.
struct EventsConfig : Engine::OrderedMap<std::string, EventConfig> {};

/// Cheaper and faster aircraft and upgrades.
struct JetRushMetadata {
    // Fractions taken off prices and delivery times
    double costDiscount = 0, timeReduction = 0;

    JetRushMetadata() = default;
    explicit JetRushMetadata(const EventMetadata& metadata);
    int CostDiscountPercentage() const { return Engine::Saturate<int>(costDiscount * 100); }
    int TimeReductionPercentage() const { return Engine::Saturate<int>(timeReduction * 100); }
};

/// More experience and soft currency from matches.
struct BattleRushMetadata {
    // Extra fractions
    double xp = 0, soft = 0;

    BattleRushMetadata() = default;
    explicit BattleRushMetadata(const EventMetadata& metadata);
    int XpPercentage() const { return Engine::Saturate<int>(xp * 100); }
    int SoftPercentage() const { return Engine::Saturate<int>(soft * 100); }
};

/// What the supply rush adds to lootboxes of one quality, as extra fractions.
struct LootboxBonuses {
    std::string quality;
    double soft = 0, hard = 0, items = 0;
};

/// Richer lootboxes.
class SupplyRushMetadata {
public:
    SupplyRushMetadata() = default;
    explicit SupplyRushMetadata(const EventMetadata& metadata);

    const std::array<LootboxBonuses, 5>& Lootboxes() const { return lootboxes; }
    const LootboxBonuses& Bronze() const { return lootboxes[0]; }
    const LootboxBonuses& Silver() const { return lootboxes[1]; }
    const LootboxBonuses& Gold() const { return lootboxes[2]; }
    const LootboxBonuses& Platinum() const { return lootboxes[3]; }
    const LootboxBonuses& Diamond() const { return lootboxes[4]; }

    /// In any letter case; an empty entry for a quality without bonuses of its own.
    LootboxBonuses GetByQualityId(std::string_view qualityId) const;
    bool HasBonus(std::string_view qualityId) const;

private:
    std::array<LootboxBonuses, 5> lootboxes{{{"Bronze"}, {"Silver"}, {"Gold"}, {"Platinum"}, {"Diamond"}}};
};

/// An event whose parameters have been understood.
template <class Metadata>
struct RushConfig {
    std::string eventType;
    Metadata metadata;
    std::optional<RepeatableRushLiveOps> liveOpsInfo;

    explicit RushConfig(const EventConfig& event)
        : eventType(event.eventType), metadata(event.metadata), liveOpsInfo(event.liveOpsInfo) {}
    bool IsAvailable() const;
};
using JetRushConfig = RushConfig<JetRushMetadata>;
using BattleRushConfig = RushConfig<BattleRushMetadata>;
using SupplyRushConfig = RushConfig<SupplyRushMetadata>;

/// The rush events.
class EventsData : public RemoteConfigurableData<EventsConfig> {
public:
    static constexpr const char* JetRushKey = "JetRush";
    static constexpr const char* JetRushSplitServerKey = "JetRushSplitServer";
    static constexpr const char* BattleRushKey = "BattleRush";
    static constexpr const char* SupplyRushKey = "SupplyRush";

    /// Servers of the new kind run it shifted by their own age. The player's server may be null.
    std::optional<Stratolance::JetRushConfig> JetRushConfig(const protos::SplitServer* currentServer) const;
    std::optional<Stratolance::BattleRushConfig> BattleRushConfig() const;
    std::optional<Stratolance::SupplyRushConfig> SupplyRushConfig() const;
    /// Those that are configured, under the first, third and fourth key.
    EventsConfig GetAllEvents(const protos::SplitServer* currentServer) const;
    /// No event shortens them.
    void KeepDeliveryTimes();

protected:
    void Repair(EventsConfig& events) const override;

private:
    std::optional<EventConfig> JetRush(const protos::SplitServer* currentServer) const;
};

}  // namespace Stratolance
