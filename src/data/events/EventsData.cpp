/*
 * Reads the configuration of the recurring rush events and hands it out in typed form. The
 * JsonForm at the end fills a map of EventConfig by name, in which parameters stay untyped. The
 * methods of EventsData look up an entry and turn it into a RushConfig, whose metadata constructor
 * picks the numbers it knows and uses 0 for missing ones. Callers get copies, so adapting the jet
 * rush to a game server leaves the stored configuration unchanged.
 */
#include "data/events/EventsData.h"

#include "data/KnownNames.h"
#include "data/Services.h"
#include "engine/base/Text.h"
#include "protocol/account_match/split_server.pb.h"

namespace Stratolance {
namespace {

/// JSON form of an event's parameters. Finds misspelt names in the game's own files, which are read with strict
/// options.
struct RushParameters {
    static void Read(const Engine::Json& json, EventMetadata& metadata, Engine::JsonReader& reader) {
        reader.Read(json, metadata);
        if (reader.Options().strict) Check(json, reader);
    }
    static Engine::Json Write(const EventMetadata& metadata, const Engine::JsonWriter& writer) {
        return writer.Write(metadata);
    }

private:
    // Calls itself for nested objects, since lootbox bonuses are grouped by quality: for {"Gold":
    // {"Soft": 0.5}} it checks "Gold" and then "Soft". One list serves all levels and events, so a
    // new parameter must be added to it whichever event uses it.
    static void Check(const Engine::Json& parameters, const Engine::JsonReader& reader) {
        for (const auto& [name, value] : parameters.items()) {
            RequireKnownName(name,
                             {"CostDiscount", "TimeReduction", "Xp", "Soft", "Hard", "Items", "Bronze", "Silver",
                              "Gold", "Platinum", "Diamond"},
                             value, reader.Path());
            if (value.is_object()) Check(value, reader);
        }
    }
};

bool IsRunning(const std::optional<RepeatableRushLiveOps>& schedule) {
    return schedule && schedule->IsActive(Services::UtcNow());
}

KnownNames EventNames() {
    return {EventsData::JetRushKey, EventsData::JetRushSplitServerKey, EventsData::BattleRushKey,
            EventsData::SupplyRushKey};
}
using EventsByName = Engine::OrderedMap<std::string, EventConfig>;

}  // namespace

void EventConfig::Describe(Engine::Fields& fields) {
    fields.As<KnownName<EventNames>>("EventType", eventType).As<RushParameters>("Metadata", metadata);
    fields("LiveOpsInfo", liveOpsInfo);
}

bool EventConfig::IsAvailable() const {
    return IsRunning(liveOpsInfo);
}
template <class Metadata>
bool RushConfig<Metadata>::IsAvailable() const {
    return IsRunning(liveOpsInfo);
}
// The body of IsAvailable is only visible in this file, so each kind of RushConfig must be
// instantiated here. Without its line, other files that call the method would fail to link.
template struct RushConfig<JetRushMetadata>;
template struct RushConfig<BattleRushMetadata>;
template struct RushConfig<SupplyRushMetadata>;

JetRushMetadata::JetRushMetadata(const EventMetadata& metadata)
    : costDiscount(metadata.GetNumber("CostDiscount", 0)), timeReduction(metadata.GetNumber("TimeReduction", 0)) {}

BattleRushMetadata::BattleRushMetadata(const EventMetadata& metadata)
    : xp(metadata.GetNumber("Xp", 0)), soft(metadata.GetNumber("Soft", 0)) {}

SupplyRushMetadata::SupplyRushMetadata(const EventMetadata& metadata) {
    // Goes through the five fixed qualities rather than the parameters, so the positions that
    // Bronze() to Diamond() rely on never change. A quality that isn't configured keeps its
    // bonuses of 0.
    for (LootboxBonuses& box : lootboxes) {
        const Engine::Json* bonuses = metadata.Find(box.quality);
        if (!bonuses) continue;
        if (!bonuses->is_object()) {
            Engine::Log(Engine::LogLevel::Info, "[SupplyRushMetadata] " + box.quality + " bonuses configs not found");
            continue;
        }
        // Pairs each parameter name with the field that it fills, so that missing names leave
        // their field at 0.
        for (auto [name, value] : {std::pair("Soft", &box.soft), {"Hard", &box.hard}, {"Items", &box.items}}) {
            if (bonuses->contains(name)) *value = ToNumber((*bonuses)[name], name, 0);
        }
    }
}

LootboxBonuses SupplyRushMetadata::GetByQualityId(std::string_view qualityId) const {
    for (const LootboxBonuses& box : lootboxes) {
        if (Engine::EqualIgnoringCase(box.quality, qualityId)) return box;
    }
    // The quality of this entry is empty too, so callers can't read the requested id back from it.
    return {};
}

bool SupplyRushMetadata::HasBonus(std::string_view qualityId) const {
    LootboxBonuses box = GetByQualityId(qualityId);
    return box.soft + box.hard + box.items > 0;
}

std::optional<EventConfig> EventsData::JetRush(const protos::SplitServer* currentServer) const {
    // No server and a legacy server both use the ordinary entry. There is no fallback to it if a
    // newer server's entry is missing.
    bool split = currentServer && !currentServer->is_legacy();
    const EventConfig* event = RemoteConfig().Find(split ? JetRushSplitServerKey : JetRushKey);
    if (!event) return std::nullopt;
    EventConfig result = *event;
    if (split) {
        // Hides the separate entry from callers, who see the same event type on every server.
        result.eventType = JetRushKey;
        if (auto& schedule = result.liveOpsInfo) {
            // Moves the start so that it is as far from the server's creation as the configured
            // start is from the reference time. With a start of 1000, a reference of 500 and a
            // creation at 800, the shift is 300 and the event starts at 1300. The old start is
            // read before both fields are overwritten.
            int64_t age = currentServer->creation_timestamp_unix() - currentServer->liveops_reference_unix();
            schedule->startUnix = schedule->startDateUnix = schedule->GetStartUnix() + age;
        }
    }
    return result;
}

std::optional<JetRushConfig> EventsData::JetRushConfig(const protos::SplitServer* currentServer) const {
    std::optional<EventConfig> event = JetRush(currentServer);
    return event ? std::optional<Stratolance::JetRushConfig>(*event) : std::nullopt;
}
std::optional<BattleRushConfig> EventsData::BattleRushConfig() const {
    const EventConfig* event = RemoteConfig().Find(BattleRushKey);
    return event ? std::optional<Stratolance::BattleRushConfig>(*event) : std::nullopt;
}
std::optional<SupplyRushConfig> EventsData::SupplyRushConfig() const {
    const EventConfig* event = RemoteConfig().Find(SupplyRushKey);
    return event ? std::optional<Stratolance::SupplyRushConfig>(*event) : std::nullopt;
}

EventsConfig EventsData::GetAllEvents(const protos::SplitServer* currentServer) const {
    EventsConfig all;
    // Events that aren't configured are left out, so callers must expect missing keys.
    if (auto event = JetRush(currentServer)) all[JetRushKey] = std::move(*event);
    for (const char* key : {BattleRushKey, SupplyRushKey}) {
        if (const EventConfig* event = RemoteConfig().Find(key)) all[key] = *event;
    }
    return all;
}

void EventsData::KeepDeliveryTimes() {
    ChangeConfig([](EventsConfig& events) {
        // Without the parameter, JetRushMetadata falls back to a time reduction of 0. The price
        // discount stays.
        for (auto& [name, event] : events) event.metadata.erase("TimeReduction");
    });
}

void EventsData::Repair(EventsConfig& events) const {
    for (auto& [name, event] : events) {
        // The name goes along as a label for the schedule. Events without a schedule are skipped
        // and simply never run.
        if (event.liveOpsInfo) event.liveOpsInfo->Repair("Event " + name);
    }
}

}  // namespace Stratolance

void Engine::JsonForm<Stratolance::EventsConfig>::Read(const Json& json, Stratolance::EventsConfig& events,
                                                       JsonReader& reader) {
    using namespace Stratolance;
    // The cast to the base map selects the reader for known keys, which works on the map and not
    // on EventsConfig.
    KnownKeys<EventNames>::Read(json, static_cast<EventsByName&>(events), reader);
}
Engine::Json Engine::JsonForm<Stratolance::EventsConfig>::Write(const Stratolance::EventsConfig& events,
                                                                const JsonWriter& writer) {
    // Without the cast, the writer would choose this same JsonForm again and never finish.
    return writer.Write(static_cast<const Stratolance::EventsByName&>(events));
}
