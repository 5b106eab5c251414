#pragma once

#include <optional>
#include <span>

#include "engine/base/Json.h"

/// What the journey service says. A journey leads a player through steps, each begun by an analytics event; which one
/// he is at, and when a popup is due, only the service decides. ToString is for logs.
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

/// Replies have the service's own names for enumerators, pushes their numbers. An unknown name counts as 0; none when
/// there is no such number.
std::optional<int> ReadEnumerator(const Engine::Json& json, std::span<const std::string_view> names);

template <class E>
struct ServiceEnum {
    static void Read(const Engine::Json& json, E& value, Engine::JsonReader& reader) {
        const std::optional<int> read = ReadEnumerator(json, ServiceNamesOf(value));
        // Kinds of counters may be added: the client doesn't count.
        if (!read && !std::is_same_v<E, JourneyStepCounterType>) reader.Fail("no such value");
        value = E(read.value_or(0));
    }
    static Engine::Json Write(E value, const Engine::JsonWriter&) { return int(value); }
};

// How journeys are set up

struct JourneyComparison {
    JourneyComparisonType ComparisonType = JourneyComparisonType::Unknown;

    std::string ToString() const;
    void Describe(Engine::Fields& f) { f.As<ServiceEnum<JourneyComparisonType>>("ComparisonType", ComparisonType); }
};

struct JourneyStepTriggerConditionConfig : JourneyComparison {
    /// A parameter of the event.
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
    /// What players of a global counter have in common.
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
    /// JSON, see ParseRewards.
    std::string Rewards;
    std::optional<JourneyStepPopupConfig> Popup;

    using RewardsByName = Engine::OrderedMap<std::string, Engine::OrderedMap<std::string, Engine::Json>>;
    /// The properties of each reward; none when there is no reward, or when the text can't be read.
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
    int64_t StartDate = 0, EndDate = 0;  // Unix seconds; 0 for none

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

// Where the player is in them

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

/// Something for the client to do.
struct PlayerJourneyAction {
    std::string ActionId;
    /// JSON, of a form of its own for each type.
    std::string Payload;
    /// See ActionsType.
    std::string ActionType;
    bool Execute = false;

    bool operator==(const PlayerJourneyAction&) const = default;
    std::string ToString() const;
    void Describe(Engine::Fields& f) {
        f("ActionId", ActionId)("Payload", Payload)("ActionType", ActionType)("Execute", Execute);
    }
};

/// All that the service wants the client to know; replaces what it said before.
struct PlayerJourneys {
    /// Analytics events that it wants to hear of. None: those of before.
    std::optional<std::vector<std::string>> Events;
    std::optional<std::vector<PlayerJourneyAction>> Actions;
    std::vector<PlayerJourneyInstanceState> InstanceStates;

    std::string ToString() const;
    void Describe(Engine::Fields& f) { f("Events", Events)("Actions", Actions)("InstanceStates", InstanceStates); }
};

}  // namespace Harrowen::Platform::Journeys
