#pragma once

#include "engine/ui/ScrollArea.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "screens/armsrace/ArmsRaceActionView.h"
#include "screens/armsrace/ArmsRaceMilestonesView.h"
#include "screens/armsrace/ArmsRaceRewards.h"
#include "screens/common/TimerCountdownView.h"
#include "screens/common/TopBarViewController.h"

/// Base class of the arms race's popups.
namespace Stratolance {

class ArmsRacePopupView : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override { fields("closeButton", closeButton)("backdrop", backdrop); }
};

/// Closes when the player presses its close button, the area around the popup, or the back key.
template <class View>
class ArmsRacePopup : public ViewControllerImplementation<View> {
public:
    ArmsRacePopup() {
        this->SoundsAtClick = true;
        this->FadeOutSeconds = this->UsualFadeOut;
    }

protected:
    void Present() override { this->CloseOnClick({this->view->closeButton, this->view->backdrop}); }
};

// Milestones of the whole race

class ArmsRaceOuterMilestonesPopupView final : public ArmsRacePopupView {
public:
    Engine::Ref<ArmsRaceMilestonesView> milestones;
    void Describe(Engine::Fields& fields) override;
};

class ArmsRaceOuterMilestonesPopup final : public ArmsRacePopup<ArmsRaceOuterMilestonesPopupView>, ScreenServices {
public:
    explicit ArmsRaceOuterMilestonesPopup(const ScreenServices& services) : ScreenServices(services) {}

private:
    void Present() override;

    ArmsRaceRewards rewards{*this, *this};
};

// Calendar of events

class ArmsRaceCalendarDailySubEventView final : public Engine::Component {
public:
    void Setup(const std::string& startsAt, const std::string& theme, bool isCurrentlyLive);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> startTimeText, eventThemeText;
    Engine::Ref<Engine::Entity> highlightBorder;
};

class ArmsRaceCalendarDailyEventView final : public Engine::Component {
public:
    Engine::Ref<Engine::Text> eventDayText;

    void Add(const InnerEventInfo& event, const InnerEvent& config);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> subEventsContainer;
    Engine::Ref<ArmsRaceCalendarDailySubEventView> subEventTemplate;
};

class ArmsRaceCalendarView final : public ArmsRacePopupView {
public:
    // The calendar uses the player's local time

    /// Lists the events of the current race by day.
    void Setup(const MetagameArmsRaceCache& race);
    /// Lists the events of all races in the calendar, race by race and day by day.
    void SetupRaces(const MetagameArmsRaceCache& race, const ArmsRaceConfig& config);
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;

private:
    Engine::Routine ScrollToToday();

    Engine::Ref<Engine::ScrollArea> scroll;
    /// Fraction of the days in the calendar that have passed, from 0 on the first day to 1 on the last. The calendar
    /// scrolls to this position.
    float shareOver = 0;
    Engine::Ref<Engine::Entity> dailyEventsContainer;
    Engine::Ref<ArmsRaceCalendarDailyEventView> dayTemplate;
};

// Rules of the running event

class ArmsRaceEventRulesPopupView final : public ArmsRacePopupView {
public:
    Engine::Ref<Engine::Text> titleText, descriptionText;
    Engine::Ref<TimerCountdownView> countdownView;
    void Describe(Engine::Fields& fields) override;
};

class ArmsRaceEventRulesPopup final : public ArmsRacePopup<ArmsRaceEventRulesPopupView> {
public:
    ArmsRaceEventRulesPopup(const InnerEvent& event, Engine::DateTime endsAt) : event(event), endsAt(endsAt) {}

private:
    void Present() override;

    InnerEvent event;
    Engine::DateTime endsAt;
};

// The kinds of an action, with the points that each earns

class ArmsRaceScoreActionsMorePopupView final : public ArmsRacePopupView {
public:
    Engine::Ref<Engine::Entity> contentParent;
    Engine::Ref<ArmsRaceActionView> rowTemplate;
    void Describe(Engine::Fields& fields) override;
};

}  // namespace Stratolance
