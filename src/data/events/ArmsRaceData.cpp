/*
 * Turns the server's description of arms races into plain structs and answers questions about
 * them. LoadFromProto is the entry: it passes each outer event down through ConvertOuterEvent,
 * ConvertInnerEvent, ConvertMilestones and ConvertRewards, which build the nested values from the
 * outside in. The text methods of InnerEvent put an action's id into a localization key, so a new
 * action needs matching texts but no code here. The Describe methods pair each field with its
 * external name.
 */
#include "data/events/ArmsRaceData.h"

#include "data/Services.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/logging/Logger.h"
#include "protocol/social/arms_race.pb.h"

using Dravo::LocalizationPreprocess;
using Stratolance::Services::GetLocalizedString;
using Stratolance::Services::GetLocalizedStringWithPreprocessing;

namespace Stratolance {
namespace {

// A template, so that the rewards of milestones and of final places share one conversion. The
// order of the message is kept.
template <class Messages>
std::vector<ArmsRaceReward> ConvertRewards(const Messages& messages) {
    std::vector<ArmsRaceReward> rewards;
    for (auto& message : messages) rewards.push_back({message.id(), message.type(), message.amount()});
    return rewards;
}

template <class Messages>
std::vector<MilestoneReward> ConvertMilestones(const Messages& messages) {
    std::vector<MilestoneReward> milestones;
    // The score is converted explicitly because braces reject a narrowing conversion.
    for (auto& message : messages) milestones.push_back({int(message.score()), ConvertRewards(message.rewards())});
    return milestones;
}

InnerEvent ConvertInnerEvent(const protos::ArmsRaceInnerEventConfig& message) {
    // The two empty braces are scoreActions and milestoneRewards, which are filled below. If an
    // action occurs twice, the later entry wins.
    InnerEvent event{message.inner_event_id(), message.event_name_localization(), {}, {}};
    for (auto& action : message.score_actions()) event.scoreActions[action.key()] = action.value();
    event.milestoneRewards = ConvertMilestones(message.milestone_rewards());
    return event;
}

OuterEvent ConvertOuterEvent(const protos::ArmsRaceOuterEventConfig& message) {
    OuterEvent event;
    event.eventId = message.event_id();
    // Keys are taken over as sent, with 0 for the first place. GetRewardsForPosition does the
    // shift from ranks that start at 1.
    for (auto& place : message.ostrel_rewards()) {
        event.ostrelRewards[place.key()] = ConvertRewards(place.value().rewards());
    }
    event.outerEventMilestoneRewards = ConvertMilestones(message.outer_event_milestone_rewards());
    for (auto& inner : message.arms_race_inner_events()) event.armsRaceInnerEvents.push_back(ConvertInnerEvent(inner));
    // Without this check, a race without a filter would get one with an empty id and tier 0
    // instead of an empty optional.
    if (message.has_filter_info()) event.filterInfo = {message.filter_info().filter_id(), message.filter_info().tier()};
    for (auto& divider : message.action_score_divider()) {
        // A divider of 0 is left out, so the action counts as unlisted, which means a divider of
        // 1. The other dividers are still taken over.
        if (divider.value() == 0) {
            Logger::LogError("The points of {0} can't be divided by 0", divider.key());
        } else {
            event.actionScoreDivider[divider.key()] = divider.value();
        }
    }
    return event;
}

}  // namespace

KnownNames ArmsRaceReward::Types() {
    return {softCurrencyType, hardCurrencyType, genericCurrencyType, consumableType,
            paintJobType,     lootboxType,      milestoneScoreType};
}

void InnerEvent::Describe(Engine::Fields& fields) {
    fields("innerEventId", innerEventId)("eventNameLocalization", eventNameLocalization);
    fields("scoreActions", scoreActions)("milestoneRewards", milestoneRewards);
}

EventCategoryEnum InnerEvent::EventCategory() const {
    // The comparison is exact, so renaming a localization key on the server also moves the event
    // to Arsenal unless it is changed here too.
    if (eventNameLocalization == "arms_race_treasure_surge") return EventCategoryEnum::Treasure;
    if (eventNameLocalization == "arms_race_top_gun_trials") return EventCategoryEnum::TopGun;
    return EventCategoryEnum::Arsenal;  // also used for unknown themes
}

std::string InnerEvent::LocalizedEventTheme() const {
    return GetLocalizedStringWithPreprocessing(eventNameLocalization, LocalizationPreprocess::AllUpperCase);
}
std::string InnerEvent::LocalizedEventRules() const {
    return GetLocalizedStringWithPreprocessing("arms_race_inner_event_rules", LocalizationPreprocess::AllUpperCase);
}
// For "match_kill", the key is "arms_race_match_kill_action_unit". The amount is grouped and has
// at most two decimals in the style of the selected language: in English, 1000 becomes "1,000" and
// 2.5 stays "2.5". English is also used while there is no LocalizationManager.
std::string InnerEvent::GetScoreActionUnit(std::string_view actionId, double amount) const {
    const LocalizationManager* texts = LocalizationManager::Instance();
    const auto& numbers = Engine::NumberCulture::Of(texts ? texts->SelectedLanguage() : "en");
    return GetLocalizedString(Engine::Format("arms_race_{0}_action_unit", actionId),
                              {Engine::FormatValue(amount).ToString("#,0.##", numbers)});
}
std::string InnerEvent::GetScoreActionNewDescription(std::string_view actionId) const {
    return GetLocalizedString(Engine::Format("arms_race_{0}_description", actionId));
}

// Values below 1 get two decimals, so 0.5 becomes "0.50", while 2 becomes "2" and 1.1 stays "1.1".
// A listed action with 0 points gives "0.00", unlike an unlisted one.
std::string InnerEvent::GetScorePerActionUnit(std::string_view actionId) const {
    const double* points = scoreActions.Find(actionId);
    if (!points) return "0";
    // The values were sent as floats. As a double, 1.1 would be printed as 1.10000002.
    return Engine::FormatValue(float(*points)).ToString(*points < 1 ? "0.00" : "0.#######");
}

void OuterEvent::Describe(Engine::Fields& fields) {
    fields("eventId", eventId)("ostrelRewards", ostrelRewards);
    fields("outerEventMilestoneRewards", outerEventMilestoneRewards)("armsRaceInnerEvents", armsRaceInnerEvents);
    fields("filterInfo", filterInfo)("actionScoreDivider", actionScoreDivider);
}

// Rank 1 looks up key 0. A rank without an entry gives an empty list, and the result is a copy
// that the caller may change.
std::vector<ArmsRaceReward> OuterEvent::GetRewardsForPosition(int64_t position) const {
    auto rewards = ostrelRewards.Find(position - 1);
    return rewards ? *rewards : std::vector<ArmsRaceReward>();
}

void ArmsRaceConfig::Describe(Engine::Fields& fields) {
    fields("enable", enable)("tierToUnlock", tierToUnlock)("armsRaceOuterEvents", armsRaceOuterEvents);
    fields("cacheTimeMilliseconds", cacheTimeMilliseconds)("enableNewView", enableNewView);
}

void ArmsRaceConfig::LoadFromProto(const protos::ArmsRaceConfig& message) {
    enable = message.enable();
    tierToUnlock = message.tier_to_unlock();
    cacheTimeMilliseconds = message.cache_time_milliseconds();
    enableNewView = message.enable_new_view();
    // The settings above are replaced even if the message has no events, so a race can be disabled
    // while its last events stay in memory.
    if (message.arms_race_outer_events().empty()) return;
    armsRaceOuterEvents.clear();
    for (auto& event : message.arms_race_outer_events()) {
        // Each load creates new objects instead of overwriting the old ones, because a screen may
        // still hold a pointer to an old event.
        armsRaceOuterEvents.push_back(std::make_shared<OuterEvent>(ConvertOuterEvent(event)));
    }
}

void ArmsRaceReward::Describe(Engine::Fields& fields) {
    fields("id", id)("type", type)("amount", amount);
}
void MilestoneReward::Describe(Engine::Fields& fields) {
    fields("score", score)("rewards", rewards);
}
void FilterInfo::Describe(Engine::Fields& fields) {
    fields("filterID", filterID)("tier", tier);
}

}  // namespace Stratolance
