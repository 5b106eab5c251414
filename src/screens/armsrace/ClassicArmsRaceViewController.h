#pragma once

#include "screens/armsrace/ArmsRaceLeaderboardView.h"
#include "screens/armsrace/ArmsRaceMilestonesView.h"
#include "screens/armsrace/ArmsRaceRewards.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

class ClassicArmsRaceView final : public TopBarView {
public:
    Engine::Ref<Engine::Button> calendarButton;
    Engine::Ref<Engine::Text> innerEventTimeLeftValue, outerEventTimeLeftValue, innerEventScoreValue,
        outerEventScoreValue, outerEventLeaderboardPosition, leaderboardScore, eventTier;
    Engine::Ref<ArmsRaceMilestonesView> innerEventMilestones, outerEventMilestones;
    Engine::Ref<ArmsRaceLeaderboardView> leaderboardView;
    Engine::Event<> OnUpdate;

    void SetupActions(const std::vector<std::string>& texts);
    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override { OnUpdate(); }

private:
    Engine::Ref<Engine::Entity> innerActionContentParent;
    Engine::Ref<Engine::Text> actionTemplate;
};

/// What the actions of an event earn, one line each.
std::vector<std::string> ClassicScoreActionTexts(const InnerEvent& event, const OuterEvent& race);

/// The arms race on one page, for servers that want it so.
class ClassicArmsRaceViewController final : public TopBarViewControllerImplementation<ClassicArmsRaceView> {
public:
    explicit ClassicArmsRaceViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "arms_race_title") {}

private:
    void Present() override;
    void UpdateRace();
    void UpdateInnerEvent();
    void UpdateLeaderboard();
    void UpdateTimesLeft();
    void ShowCalendar();

    /// Of the event that is shown; empty between two of them.
    std::string innerEventShown;
    ArmsRaceRewards rewards{*this, *this};
};

}  // namespace Stratolance
