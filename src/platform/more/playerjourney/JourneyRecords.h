#pragma once

#include <optional>
#include <span>

#include "engine/base/Json.h"

/// Messages of the journey service. A journey leads the player through steps, and each step starts with an analytics
/// event. Only the service decides which step a player has reached and when to show a popup. ToString is meant for
/// logs.
namespace Harrowen::Platform::Journeys {

enum class JourneyComparisonType {
    Unknown,
    GreaterThanOrEqual,
    LessThanOrEqual,
    Equal,
    NotEqual,
    GreaterThan,
    LessThan,
    Contains
};
enum class JourneyStepCounterType { Unknown, Individual, Global };
enum class JourneyState { Unknown, Eligible, PartOf, Finished };
enum class PopupState { NotMatchingConditions, ToBeShown };

std::span<const std::string_view> ServiceNamesOf(JourneyComparisonType);
std::span<const std::string_view> ServiceNamesOf(JourneyStepCounterType);
std::span<const std::string_view> ServiceNamesOf(JourneyState);
std::span<const std::string_view> ServiceNamesOf(PopupState);

/// Reads an enumerator, which the service sends as a name in answers and as a number in pushed messages. Returns 0 for
/// an unknown name and null for an invalid number.
std::optional<int> ReadEnumerator(const Engine::Json& json, std::span<const std::string_view> names);

template <class E>
struct ServiceEnum {
    static void Read(const Engine::Json& json, E& value, Engine::JsonReader& reader) {
        const std::optional<int> read = ReadEnumerator(json, ServiceNamesOf(value));
        // The service may add new kinds of counters. The client can ignore them, because it doesn't count anything
        // itself.
        if (!read && !std::is_same_v<E, JourneyStepCounterType>) reader.Fail("no such value");
        value = E(read.value_or(0));
    }
    static Engine::Json Write(E value, const Engine::JsonWriter&) { return int(value); }
};

// Configuration of journeys

struct JourneyComparison {
    JourneyComparisonType ComparisonType = JourneyComparisonType::Unknown;

    std::string ToString() const;
    void Describe(Engine::Fields& f) { f.As<ServiceEnum<JourneyComparisonType>>("ComparisonType", ComparisonType); }
};

struct JourneyStepTriggerConditionConfig : JourneyComparison {
    /// Name of the event parameter to compare.
    std::string Variable;
    std::string TargetValue;

    std::string ToString() const;
    void Describe(Engine::Fields& f) {
        f("Variable", Variable)("TargetValue", TargetValue);
        JourneyComparison::Describe(f);
    }
};

struct JourneyStepCounterConditionConfig : JourneyComparison {
    std::string TargetValue;

    std::string ToString() const;
    void Describe(Engine::Fields& f) {
        f("TargetValue", TargetValue);
        JourneyComparison::Describe(f);
    }
};

struct JourneyStepCounterConfig {
    JourneyStepCounterType CounterType = JourneyStepCounterType::Unknown;
    std::string EventName;
    /// Property that players must share to increase the same global counter.
    std::string GroupBy;
    std::vector<JourneyStepCounterConditionConfig> Conditions;

    std::string ToString() const;
    void Describe(Engine::Fields& f) {
        f.As<ServiceEnum<JourneyStepCounterType>>("CounterType", CounterType);
        f("EventName", EventName)("GroupBy", GroupBy)("Conditions", Conditions);
    }
};

struct JourneyStepPopupConfig {
    std::string ActionId, PopupId;

    std::string ToString() const;
    void Describe(Engine::Fields& f) { f("ActionId", ActionId)("PopupId", PopupId); }
};

struct JourneyStepConfig {
    std::string TriggerEventName;
    std::vector<JourneyStepTriggerConditionConfig> TriggerConditions;
    std::vector<JourneyStepCounterConfig> Counters;
    /// JSON text. Use ParseRewards to read it.
    std::string Rewards;
    std::optional<JourneyStepPopupConfig> Popup;

    using RewardsByName = Engine::OrderedMap<std::string, Engine::OrderedMap<std::string, Engine::Json>>;
    /// Returns the properties of each reward by its name. Null if there are no rewards or the text can't be parsed.
    std::optional<RewardsByName> ParseRewards() const;
    std::string ToString() const;
    void Describe(Engine::Fields& f) {
        f("TriggerEventName", TriggerEventName)("TriggerConditions", TriggerConditions)("Counters", Counters);
        f("Rewards", Rewards)("Popup", Popup);
    }
};

struct JourneyConfig {
    std::string JourneyId, JourneyName;
    std::vector<JourneyStepConfig> Steps;
    int64_t StartDate = 0, EndDate = 0;  // Unix time in seconds; 0 if unlimited

    std::optional<Engine::DateTime> ParseStartDateToUtcDateTime() const;
    std::optional<Engine::DateTime> ParseEndDateToUtcDateTime() const;
    std::string ToString() const;
    void Describe(Engine::Fields& f) {
        f("JourneyId", JourneyId)("JourneyName", JourneyName)("Steps", Steps);
        f("StartDate", StartDate)("EndDate", EndDate);
    }
};

struct JourneyConfigs {
    std::vector<JourneyConfig> List;

    std::string ToString() const;
    void Describe(Engine::Fields& f) { f("journeyConfigs", List); }
};

// The player's progress

struct PlayerJourneyIndividualCounterInstanceState {
    std::string EventName, Counter;

    std::string ToString() const;
    void Describe(Engine::Fields& f) { f("EventName", EventName)("Counter", Counter); }
};

struct PlayerJourneyGlobalCounterInstanceState {
    std::string EventName, Counter, GroupBy, GroupId;

    std::string ToString() const;
    void Describe(Engine::Fields& f) {
        f("EventName", EventName)("Counter", Counter)("GroupBy", GroupBy)("GroupId", GroupId);
    }
};

struct PlayerJourneyPopupInstanceState {
    std::string PopupId, ActionId;
    PopupState State = PopupState::NotMatchingConditions;

    std::string ToString() const;
    void Describe(Engine::Fields& f) {
        f("PopupId", PopupId)("ActionId", ActionId).As<ServiceEnum<PopupState>>("State", State);
    }
};

struct PlayerJourneyInstanceState {
    std::string JourneyId;
    JourneyState State = JourneyState::Unknown;
    int CurrentStepIndex = 0;
    std::vector<PlayerJourneyIndividualCounterInstanceState> IndividualCounters;
    std::vector<PlayerJourneyGlobalCounterInstanceState> GlobalCounters;
    std::vector<PlayerJourneyPopupInstanceState> Popups;

    std::string ToString() const;
    void Describe(Engine::Fields& f) {
        f("JourneyId", JourneyId).As<ServiceEnum<JourneyState>>("State", State)("CurrentStepIndex", CurrentStepIndex);
        f("IndividualCounters", IndividualCounters)("GlobalCounters", GlobalCounters)("Popups", Popups);
    }
};

/// Something that the service wants the client to do.
struct PlayerJourneyAction {
    std::string ActionId;
    /// JSON text whose format depends on the action's type.
    std::string Payload;
    /// One of the constants in ActionsType.
    std::string ActionType;
    bool Execute = false;

    bool operator==(const PlayerJourneyAction&) const = default;
    std::string ToString() const;
    void Describe(Engine::Fields& f) {
        f("ActionId", ActionId)("Payload", Payload)("ActionType", ActionType)("Execute", Execute);
    }
};

/// The complete state of the player's journeys. Replaces the previous one.
struct PlayerJourneys {
    /// Names of the analytics events to report to the service. Null if the previous list stays valid.
    std::optional<std::vector<std::string>> Events;
    std::optional<std::vector<PlayerJourneyAction>> Actions;
    std::vector<PlayerJourneyInstanceState> InstanceStates;

    std::string ToString() const;
    void Describe(Engine::Fields& f) { f("Events", Events)("Actions", Actions)("InstanceStates", InstanceStates); }
};

}  // namespace Harrowen::Platform::Journeys
