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
    /// Times at which the event runs. If empty, it never runs.
    std::optional<RepeatableRushLiveOps> liveOpsInfo;

    void Describe(Engine::Fields& fields);
    bool IsAvailable() const;
};

/// Events by name. EventsData lists the names.
struct EventsConfig : Engine::OrderedMap<std::string, EventConfig> {};

}  // namespace Stratolance

template <>
struct Engine::JsonForm<Stratolance::EventsConfig> {
    static void Read(const Json& json, Stratolance::EventsConfig& events, JsonReader& reader);
    static Json Write(const Stratolance::EventsConfig& events, const JsonWriter& writer);
};

namespace Stratolance {

/// Parameters of the event in which aircraft and upgrades are cheaper and delivered faster.
struct JetRushMetadata {
    // Fractions by which prices and delivery times are reduced.
    double costDiscount = 0, timeReduction = 0;

    JetRushMetadata() = default;
    explicit JetRushMetadata(const EventMetadata& metadata);
    int CostDiscountPercentage() const { return Engine::Saturate<int>(costDiscount * 100); }
    int TimeReductionPercentage() const { return Engine::Saturate<int>(timeReduction * 100); }
};

/// Parameters of the event in which matches give more experience and soft currency.
struct BattleRushMetadata {
    // Additional fractions, such as 0.5 for 50 % more.
    double xp = 0, soft = 0;

    BattleRushMetadata() = default;
    explicit BattleRushMetadata(const EventMetadata& metadata);
    int XpPercentage() const { return Engine::Saturate<int>(xp * 100); }
    int SoftPercentage() const { return Engine::Saturate<int>(soft * 100); }
};

/// Bonuses for lootboxes of one quality during the supply rush. Additional fractions, such as 0.5 for 50 % more.
struct LootboxBonuses {
    std::string quality;
    double soft = 0, hard = 0, items = 0;
};

/// Parameters of the event in which lootboxes contain more.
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

    /// Finds a quality in any letter case. Returns an entry without bonuses if it has none.
    LootboxBonuses GetByQualityId(std::string_view qualityId) const;
    bool HasBonus(std::string_view qualityId) const;

private:
    std::array<LootboxBonuses, 5> lootboxes{{{"Bronze"}, {"Silver"}, {"Gold"}, {"Platinum"}, {"Diamond"}}};
};

/// An event with its parameters in typed form.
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

/// Configuration of the recurring rush events.
class EventsData : public RemoteConfigurableData<EventsConfig> {
public:
    static constexpr const char* JetRushKey = "JetRush";
    static constexpr const char* JetRushSplitServerKey = "JetRushSplitServer";
    static constexpr const char* BattleRushKey = "BattleRush";
    static constexpr const char* SupplyRushKey = "SupplyRush";

    /// Returns the jet rush for players of this game server, or empty if the event isn't configured. Pass null for the
    /// oldest server. Newer servers have their own schedule, which depends on when they were created.
    std::optional<Stratolance::JetRushConfig> JetRushConfig(const protos::SplitServer* currentServer) const;
    std::optional<Stratolance::BattleRushConfig> BattleRushConfig() const;
    std::optional<Stratolance::SupplyRushConfig> SupplyRushConfig() const;
    /// Returns all configured events by their key. Jet rush is always stored under JetRushKey.
    EventsConfig GetAllEvents(const protos::SplitServer* currentServer) const;
    /// Removes the reduction of delivery times from all events. Used in the new economy.
    void KeepDeliveryTimes();

protected:
    void Repair(EventsConfig& events) const override;

private:
    std::optional<EventConfig> JetRush(const protos::SplitServer* currentServer) const;
};

}  // namespace Stratolance
