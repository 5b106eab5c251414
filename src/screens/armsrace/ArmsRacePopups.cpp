/*
 * Fills the arms race's popups from the race cache and configuration. The milestones popup redraws
 * when the cache calls its observer, and hands card presses to its rewards member. The calendar
 * can be filled from one race or from all of them; either way it adds a row for each day, puts the
 * events inside, and computes shareOver, which the routine started in OnEnable uses to scroll. The
 * rules popup shows one event and closes when its countdown ends.
 */
#include "screens/armsrace/ArmsRacePopups.h"

#include <algorithm>

#include "core/utilities/FormatUtils.h"
#include "libs/clock/AppDateTime.h"

namespace Stratolance {

const Engine::RegisterComponents<ArmsRaceOuterMilestonesPopupView, ArmsRaceCalendarDailySubEventView,
                                 ArmsRaceCalendarDailyEventView, ArmsRaceCalendarView, ArmsRaceEventRulesPopupView,
                                 ArmsRaceScoreActionsMorePopupView>
    registered;

// Milestones of the whole race

void ArmsRaceOuterMilestonesPopupView::Describe(Engine::Fields& fields) {
    // The base call binds closeButton and backdrop, which ArmsRacePopup::Present needs.
    ArmsRacePopupView::Describe(fields);
    fields("milestones", milestones);
}

void ArmsRaceOuterMilestonesPopup::Present() {
    ArmsRacePopup::Present();
    subscriptions += caches.armsRace->AddCacheObserverCallback([this](const MetagameArmsRaceCache& race) {
        const OuterEvent* config = race.GetArmsRaceOuterEventConfig();
        // Without a configuration, the popup keeps what it showed before.
        if (!config) return;
        const OuterEventInfo& info = *race.CurrentOuterEventInfo();
        // hasClaimButtons stays false, so a press on the card itself claims the rewards.
        view->milestones->Setup(*this, {config->outerEventMilestoneRewards, info.score, info.milestoneStatus}, true);
    });
    subscriptions += view->milestones->OnMilestoneClicked.Subscribe([this](const ArmsRaceMilestone& milestone) {
        // Ignores presses while the popup is closing, so that no claim starts from it.
        if (!IsClosing()) rewards.ClaimOrShow(milestone, true);
    });
}

// Calendar of events

void ArmsRaceCalendarDailySubEventView::Describe(Engine::Fields& fields) {
    fields("startTimeText", startTimeText)("eventThemeText", eventThemeText)("highlightBorder", highlightBorder);
}

void ArmsRaceCalendarDailySubEventView::Setup(const std::string& startsAt, const std::string& theme,
                                              bool isCurrentlyLive) {
    startTimeText->SetText(startsAt);
    eventThemeText->SetText(theme);
    highlightBorder->SetActive(isCurrentlyLive);
}

void ArmsRaceCalendarDailyEventView::Describe(Engine::Fields& fields) {
    fields("eventDayText", eventDayText)("subEventsContainer", subEventsContainer);
    fields("subEventTemplate", subEventTemplate);
}

void ArmsRaceCalendarView::Describe(Engine::Fields& fields) {
    ArmsRacePopupView::Describe(fields);
    fields("scroll", scroll)("dailyEventsContainer", dailyEventsContainer)("dayTemplate", dayTemplate);
}

void ArmsRaceCalendarView::OnEnable() {
    ArmsRacePopupView::OnEnable();
    // The routine reads shareOver one frame later, so Setup or SetupRaces must have run by then.
    StartRoutine(ScrollToToday());
}

Engine::Routine ArmsRaceCalendarView::ScrollToToday() {
    co_await Engine::NextFrame{};  // The days are laid out after one frame.
    // The scroll position counts from the bottom: a shareOver of 0 gives 1, the top, and 0.25
    // gives 0.75.
    scroll->SetVerticalPosition(1 - shareOver);
}

// Asks for the offset at the given moment rather than now, as the two can differ across a clock
// change.
static Engine::DateTime ToLocalTime(Engine::DateTime utc) {
    return utc + Engine::World::Current().Time().LocalOffset(utc);
}

void ArmsRaceCalendarDailyEventView::Add(const InnerEventInfo& event, const InnerEvent& config) {
    const Engine::DateTime now = AppDateTime::UtcNow();
    // The live check compares UTC with UTC, and just the displayed time is converted. Both ends
    // are inclusive, so an event is still highlighted at the exact moment it ends.
    AddRow(*subEventTemplate, *subEventsContainer)
        .Setup(ToLocalTime(event.startDate).ToString("HH:mm"), config.LocalizedEventTheme(),
               event.startDate <= now && now <= event.endDate);
}

void ArmsRaceCalendarView::Setup(const MetagameArmsRaceCache& race) {
    const auto days = race.GetDailyInnerEvents();
    const auto today = days.find(ToLocalTime(AppDateTime::UtcNow()).Date());
    // With five days and today the third, shareOver is 2 / 4 = 0.5. A single day would divide by
    // zero. If today isn't in the calendar, shareOver keeps its value, initially 0.
    if (today != days.end() && days.size() > 1) {
        shareOver = float(std::distance(days.begin(), today)) / float(days.size() - 1);
    }
    for (auto& [date, events] : days) {
        ArmsRaceCalendarDailyEventView& day = AddRow(*dayTemplate, *dailyEventsContainer);
        day.eventDayText->SetText(FormatUtils::FormatDay(date));
        for (auto& [event, config] : events) {
            day.Add(*event, *config);
        }
    }
}

void ArmsRaceCalendarView::SetupRaces(const MetagameArmsRaceCache& race, const ArmsRaceConfig& config) {
    // Finds an event's configuration by id. The pointers lead into config and are used during this
    // call alone. If an id repeats, the last one wins.
    std::map<std::string, const InnerEvent*> known;
    for (auto& outer : config.armsRaceOuterEvents) {
        for (const InnerEvent& event : outer->armsRaceInnerEvents) known[event.innerEventId] = &event;
    }
    const Engine::DateTime today = ToLocalTime(AppDateTime::UtcNow()).Date();
    int days = 0, daysOver = 0;
    for (const OuterEventInfo& outer : race.CalendarOuterEventInfo()) {
        ArmsRaceCalendarDailyEventView* day = nullptr;
        Engine::DateTime date;
        for (const InnerEventInfo& event : outer.innerEvents) {
            const auto found = known.find(event.innerEventId);
            // Events without a configuration are skipped before a day is added, so they leave no
            // empty day.
            if (found == known.end()) continue;
            const Engine::DateTime start = ToLocalTime(event.startDate).Date();
            // day starts as null for each race, so two races that share a date get separate rows.
            // Events must be in order of start, or a date would appear more than once.
            if (!day || start != date) {
                date = start;
                day = &AddRow(*dayTemplate, *dailyEventsContainer);
                day->eventDayText->SetText(FormatUtils::FormatDate(date));
                ++days;
                if (date < today) ++daysOver;
            }
            day->Add(event, *found->second);
        }
    }
    // Seven days with three over give 3 / 6 = 0.5. If all seven are over, the minimum limits the
    // result to 6 / 6 = 1.
    if (days > 1) shareOver = float(std::min(daysOver, days - 1)) / float(days - 1);
}

// Rules of the running event

void ArmsRaceEventRulesPopupView::Describe(Engine::Fields& fields) {
    ArmsRacePopupView::Describe(fields);
    fields("titleText", titleText)("descriptionText", descriptionText)("countdownView", countdownView);
}

void ArmsRaceEventRulesPopup::Present() {
    ArmsRacePopup::Present();
    view->titleText->SetText(event.LocalizedEventTheme());
    view->descriptionText->SetText(event.LocalizedEventRules());
    // The popup closes by itself at endsAt, so the rules don't outlast their event.
    view->countdownView->SetupWithTimer(endsAt, [this] { Close(); });
}

// The kinds of an action, with the points that each earns

void ArmsRaceScoreActionsMorePopupView::Describe(Engine::Fields& fields) {
    // As in the other popups, the close controls are bound by the base class.
    ArmsRacePopupView::Describe(fields);
    fields("contentParent", contentParent)("rowTemplate", rowTemplate);
}

}  // namespace Stratolance
