#include "platform/more/playerjourney/JourneyRecords.h"

#include <algorithm>

#include "engine/base/Format.h"

namespace Harrowen::Platform::Journeys {
namespace {

template <class T>
std::string Indented(const T& value) {
    return Engine::IndentedJsonText(Engine::ToJson(value));
}

std::optional<Engine::DateTime> DateOf(int64_t unixSeconds) {
    return unixSeconds == 0 ? std::nullopt : std::optional(Engine::DateTime::FromUnixSeconds(unixSeconds));
}

}  // namespace

std::span<const std::string_view> ServiceNamesOf(JourneyComparisonType) {
    static constexpr std::string_view Names[] = {"UNKNOWN_COMPARISON_TYPE",
                                                 "GREATER_THAN_OR_EQUAL",
                                                 "LESS_THAN_OR_EQUAL",
                                                 "EQUAL",
                                                 "NOT_EQUAL",
                                                 "GREATER_THAN",
                                                 "LESS_THAN",
                                                 "CONTAINS"};
    return Names;
}
std::span<const std::string_view> ServiceNamesOf(JourneyStepCounterType) {
    static constexpr std::string_view Names[] = {"UNKNOWN_COUNTER_TYPE", "INDIVIDUAL", "GLOBAL"};
    return Names;
}
std::span<const std::string_view> ServiceNamesOf(JourneyState) {
    static constexpr std::string_view Names[] = {"UNKNOWN_STATE", "STATE_ELIGIBLE", "STATE_PART_OF", "STATE_FINISHED"};
    return Names;
}
std::span<const std::string_view> ServiceNamesOf(PopupState) {
    static constexpr std::string_view Names[] = {"POPUP_STATE_NOT_MATCHING_CONDITIONS", "POPUP_STATE_TO_BE_SHOWN"};
    return Names;
}

std::optional<int> ReadEnumerator(const Engine::Json& json, std::span<const std::string_view> names) {
    std::optional<int64_t> number;
    if (json.is_string()) {
        const std::string& text = json.get_ref<const std::string&>();
        const auto found = std::ranges::find(names, text);
        number = found == names.end() ? Engine::ParseInteger<int64_t>(text).value_or(0) : found - names.begin();
    } else if (json.is_number_integer()) {
        number = json.get<int64_t>();
    }
    return number && *number >= 0 && *number < int64_t(names.size()) ? std::optional(int(*number)) : std::nullopt;
}

std::optional<JourneyStepConfig::RewardsByName> JourneyStepConfig::ParseRewards() const {
    try {
        auto rewards = Engine::FromJson<RewardsByName>(Rewards);
        return rewards.empty() ? std::nullopt : std::optional(std::move(rewards));
    } catch (const Engine::JsonError&) {
        return std::nullopt;
    }
}

std::optional<Engine::DateTime> JourneyConfig::ParseStartDateToUtcDateTime() const {
    return DateOf(StartDate);
}
std::optional<Engine::DateTime> JourneyConfig::ParseEndDateToUtcDateTime() const {
    return DateOf(EndDate);
}

std::string JourneyComparison::ToString() const {
    return Engine::Format("ComparisonType={0}", Engine::EnumName(ComparisonType));
}
std::string JourneyStepTriggerConditionConfig::ToString() const {
    return "Variable=" + Variable + ", TargetValue=" + TargetValue + ", " + JourneyComparison::ToString();
}
std::string JourneyStepCounterConditionConfig::ToString() const {
    return "TargetValue=" + TargetValue + ", " + JourneyComparison::ToString();
}
std::string JourneyStepCounterConfig::ToString() const {
    return Engine::Format("CounterType={0}, EventName={1}, GroupBy={2}, Conditions=[{3}]",
                          Engine::EnumName(CounterType), EventName, GroupBy, Indented(Conditions));
}
std::string JourneyStepPopupConfig::ToString() const {
    return "ActionId=" + ActionId + ", PopupId=" + PopupId;
}
std::string JourneyStepConfig::ToString() const {
    return Engine::Format("TriggerEventName={0}, TriggerConditions={1}, Counters={2}, Rewards={3}, Popup={4}",
                          TriggerEventName, Indented(TriggerConditions), Indented(Counters), Rewards,
                          Popup ? Popup->ToString() : "");
}
std::string JourneyConfig::ToString() const {
    return Engine::Format("JourneyId={0}, JourneyName={1}, Steps={2}, StartDate={3}, EndDate={4}", JourneyId,
                          JourneyName, Indented(Steps), StartDate, EndDate);
}
std::string JourneyConfigs::ToString() const {
    return "List=" + Indented(List);
}

std::string PlayerJourneyIndividualCounterInstanceState::ToString() const {
    return "EventName=" + EventName + ", Counter=" + Counter;
}
std::string PlayerJourneyGlobalCounterInstanceState::ToString() const {
    return "EventName=" + EventName + ", Counter=" + Counter + ", GroupBy=" + GroupBy + ", GroupId=" + GroupId;
}
std::string PlayerJourneyPopupInstanceState::ToString() const {
    return Engine::Format("PopupId={0}, ActionId={1}, State={2}", PopupId, ActionId, Engine::EnumName(State));
}
std::string PlayerJourneyInstanceState::ToString() const {
    return Engine::Format(
        "JourneyId={0}, State={1}, CurrentStepIndex={2}, IndividualCounters={3}, GlobalCounters={4}, Popups={5}",
        JourneyId, Engine::EnumName(State), CurrentStepIndex, Indented(IndividualCounters), Indented(GlobalCounters),
        Indented(Popups));
}
std::string PlayerJourneyAction::ToString() const {
    return Engine::Format("ActionId={0}, Payload={1}, ActionType={2}, Execute={3}", ActionId, Payload, ActionType,
                          Execute);
}
std::string PlayerJourneys::ToString() const {
    return "Events=" + Indented(Events) + ", Actions=" + Indented(Actions) +
           ", InstanceStates=" + Indented(InstanceStates);
}

}  // namespace Harrowen::Platform::Journeys
