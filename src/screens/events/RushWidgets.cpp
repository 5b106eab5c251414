/*
 * Shows the running rush events one at a time in a single spot, with a countdown to the end of the
 * visible one. EventsWidget::Setup pairs each available event with the child widget of the same
 * event type, and that widget takes its percentages from the metadata and stores the end time.
 * OnFixedStep then rotates the display and refreshes the countdown. The methods share
 * widgetsToDisplay and currentIndex, and DisplayNext and UpdateTimeLeft rely on their callers to
 * check that the list isn't empty.
 */
#include "screens/events/RushWidgets.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<JetRushWidget, BattleRushWidget, SupplyRushWidget, EventsWidget> registered;

/// Hides the group if the percentage is 0.
void ShowRushShare(Engine::Entity& group, Engine::Text& text, int percentage, const char* after = "") {
    // Negative values hide the group too. A percentage of 25 with the suffix " OFF" reads "25%
    // OFF".
    group.SetActive(percentage > 0);
    text.SetText(std::to_string(percentage) + "%" + after);
}

}  // namespace

void EventWidget::Setup(const EventConfig& event) {
    endDate = event.liveOpsInfo->GetExpiredAt();
}

void JetRushWidget::Setup(const EventConfig& event) {
    const JetRushMetadata rush(event.metadata);
    constexpr const char* Off = " <size=22>OFF";  // the same in every language
    ShowRushShare(*costDiscount, *costDiscountText, rush.CostDiscountPercentage(), Off);
    ShowRushShare(*timeReduction, *timeReductionText, rush.TimeReductionPercentage(), Off);
    // The base class stores the end date, without which the countdown would have nothing to count
    // to.
    EventWidget::Setup(event);
}

void BattleRushWidget::Setup(const EventConfig& event) {
    const BattleRushMetadata rush(event.metadata);
    ShowRushShare(*xpBonus, *xpBonusText, rush.XpPercentage());
    ShowRushShare(*softBonus, *softBonusText, rush.SoftPercentage());
    EventWidget::Setup(event);
}

void EventsWidget::Describe(Engine::Fields& fields) {
    fields("switchInterval", switchInterval)("button", button)("timeRemainingText", timeRemainingText);
    fields("jetRush", jetRush)("battleRush", battleRush)("supplyRush", supplyRush)("indicators", indicators);
}

void EventsWidget::OnCreate() {
    button->OnClick.Add([this] {
        // The index is read at the time of the click, so the event reported is the one then
        // visible.
        if (!widgetsToDisplay.empty()) OnClick(widgetsToDisplay[currentIndex]->EventType());
    });
}

void EventsWidget::Setup(const EventsConfig& events) {
    const Engine::Ref<EventWidget> widgets[] = {jetRush.Get(), battleRush.Get(), supplyRush.Get()};
    // Widgets left from an earlier Setup may belong to events that are over.
    for (auto& widget : widgets) widget->Hide();
    widgetsToDisplay.clear();
    for (auto& [name, event] : events) {
        if (!event.IsAvailable()) continue;
        for (auto& widget : widgets) {
            if (widget->EventType() != event.eventType) continue;
            widget->Setup(event);
            widgetsToDisplay.push_back(widget);
        }
    }
    Owner().SetActive(!widgetsToDisplay.empty());
    // With three events the index starts at 2, and (2 + 1) % 3 makes DisplayNext show number 0.
    // For an empty list the subtraction wraps around, so the index must not be used then.
    currentIndex = widgetsToDisplay.size() - 1;  // DisplayNext continues with the first one
    if (!widgetsToDisplay.empty()) DisplayNext();
}

void EventsWidget::DisplayNext() {
    widgetsToDisplay[currentIndex]->Hide();
    currentIndex = (currentIndex + 1) % widgetsToDisplay.size();
    widgetsToDisplay[currentIndex]->Display();
    // A single event needs no indicators.
    const size_t shown = widgetsToDisplay.size() > 1 ? std::min(widgetsToDisplay.size(), indicators.size()) : 0;
    for (size_t i = 0; i < indicators.size(); ++i) {
        indicators[i]->Owner().SetActive(i < shown);
        // If there are fewer indicators than events, they are reused: with 3 events and 2
        // indicators, index 2 lights indicator 0. Checking i < shown first also avoids a modulo by
        // zero.
        if (i < shown) indicators[i]->SetIndicatorActive(i == currentIndex % shown);
    }
    UpdateTimeLeft();
}

void EventsWidget::OnFixedStep() {
    if (widgetsToDisplay.empty()) return;
    timeElapsed += Engine::World::Current().Time().FixedDelta();
    if (timeElapsed > switchInterval) {
        timeElapsed = 0;
        DisplayNext();
    }
    UpdateTimeLeft();
}

void EventsWidget::UpdateTimeLeft() {
    const Engine::TimeSpan left = widgetsToDisplay[currentIndex]->EndDate() - AppDateTime::UtcNow();
    // An event that ends while the widget is visible stays in the rotation as expired until the
    // next Setup.
    timeRemainingText->SetText(left <= Engine::TimeSpan() ? CapitalText("expired")
                                                          : TextUtils::GetIconMesh(TextUtils::IconClock) + " " +
                                                                FormatUtils::TimeSpanShort(left));
}

void JetRushWidget::Describe(Engine::Fields& fields) {
    fields("costDiscount", costDiscount)("timeReduction", timeReduction);
    fields("costDiscountText", costDiscountText)("timeReductionText", timeReductionText);
}
void BattleRushWidget::Describe(Engine::Fields& fields) {
    fields("xpBonus", xpBonus)("softBonus", softBonus)("xpBonusText", xpBonusText)("softBonusText", softBonusText);
}

}  // namespace Stratolance
