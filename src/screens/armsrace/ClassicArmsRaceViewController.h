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

/// Returns one line for each action that earns points in the event.
std::vector<std::string> ClassicScoreActionTexts(const InnerEvent& event, const OuterEvent& race);

/// An older version of the arms race screen, with everything on one page. The server's configuration decides which
/// version is used.
class ClassicArmsRaceViewController final : public TopBarViewControllerImplementation<ClassicArmsRaceView> {
public:
    explicit ClassicArmsRaceViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "arms_race_title") {
        SetViewName("ArmsRaceView");
    }

private:
    void Present() override;
    void UpdateRace();
    void UpdateInnerEvent();
    void UpdateLeaderboard();
    void UpdateTimesLeft();
    void ShowCalendar();

    /// Id of the event that is shown. Empty between two events.
    std::string innerEventShown;
    ArmsRaceRewards rewards{*this, *this};
};

}  // namespace Stratolance
