#pragma once

#include "engine/ui/ScrollArea.h"
#include "metagame/armsrace/MetagameArmsRaceCache.h"
#include "screens/armsrace/ArmsRaceActionView.h"
#include "screens/armsrace/ArmsRaceMilestonesView.h"
#include "screens/armsrace/ArmsRaceRewards.h"
#include "screens/common/TimerCountdownView.h"
#include "screens/common/TopBarViewController.h"

/// What opens over the arms race.
namespace Stratolance {

class ArmsRacePopupView : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override { fields("closeButton", closeButton)("backdrop", backdrop); }
};

/// Closes by its button, by a click beside it and by the back key.
template <class View>
class ArmsRacePopup : public ViewControllerImplementation<View> {
protected:
    void Present() override { this->CloseOnClick({this->view->closeButton, this->view->backdrop}); }
};

// The milestones of the whole race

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

// When which event runs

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

class ArmsRaceCalendarPopupView final : public ArmsRacePopupView {
public:
    // Both in the player's time

    /// Day by day.
    void Setup(const MetagameArmsRaceCache& race);
    /// Race by race, and day by day in each.
    void SetupRaces(const MetagameArmsRaceCache& race, const ArmsRaceConfig& config);
    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;

private:
    Engine::Routine ScrollToToday();

    Engine::Ref<Engine::ScrollArea> scroll;
    /// Which part of the days is over, from 0 on the first to 1 on the last.
    float shareOver = 0;
    Engine::Ref<Engine::Entity> dailyEventsContainer;
    Engine::Ref<ArmsRaceCalendarDailyEventView> dayTemplate;
};

// What the running event is about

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

// The kinds that a line of what earns points stands for

class ArmsRaceScoreActionsMorePopupView final : public ArmsRacePopupView {
public:
    Engine::Ref<Engine::Entity> contentParent;
    Engine::Ref<ArmsRaceActionView> rowTemplate;
    void Describe(Engine::Fields& fields) override;
};

}  // namespace Stratolance
