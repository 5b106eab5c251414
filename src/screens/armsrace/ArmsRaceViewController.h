#pragma once

#include "screens/armsrace/ArmsRaceActionView.h"
#include "screens/armsrace/ArmsRaceLeaderboardView.h"
#include "screens/armsrace/ArmsRaceMilestonesView.h"
#include "screens/armsrace/ArmsRaceRewards.h"
#include "screens/common/TimerCountdownView.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

class ArmsRaceView final : public TopBarView {
public:
    Engine::Ref<Engine::Button> eventInfoButton, calendarButton, outerEventMilestoneButton;
    Engine::Ref<TimerCountdownView> innerEventDurationCountdownView;
    Engine::Ref<ArmsRaceMilestonesView> innerEventMilestones;
    Engine::Ref<ArmsRaceLeaderboardView> leaderboardView;
    Engine::Event<const ArmsRaceAction&> OnMoreClicked;

    void SetupInnerEvent(const InnerEvent& event, int64_t score);
    /// Shows the progress towards the next milestone of the whole race.
    void SetupOuterEventMilestoneCard(const ArmsRaceProgress& race);
    void SetupActions(std::vector<ArmsRaceAction> newActions);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> headerEventName, outerEventScore, innerEventScore;
    Engine::Ref<Engine::Image> outerEventScoreSlider, outerEventBackgroundImage, innerEventBackgroundImage;
    Engine::Ref<Engine::Entity> outerEventClaimable, innerEventActionsParent;
    Engine::Ref<ArmsRaceActionView> actionTemplate;
    Engine::Sprite outerEventCollectedSprite{"hud-panel"}, outerEventOpenSprite{"offer"};
    /// Indexed by the event's category.
    std::vector<Engine::Sprite> innerEventCategoryBackgrounds{"background-desert", "background-archipelago",
                                                              "background-volcano"};
    std::vector<ArmsRaceAction> actions;
    std::vector<Engine::Ref<ArmsRaceActionView>> rows;
    Engine::Subscriptions clicks;
};

/// The arms race. Shows what earns points in the running event, the milestones of that event and of the whole race, and
/// the leaderboard.
class ArmsRaceViewController final : public TopBarViewControllerImplementation<ArmsRaceView> {
public:
    explicit ArmsRaceViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "arms_race_title") {}

private:
    void Present() override;
    /// Shows the running event. Does nothing in the time between two events.
    void UpdateView();
    /// Shows the leaderboard as it is now. A newer one appears when the page is opened again, so that the list never
    /// changes while the player reads it.
    void SetupLeaderboard();
    void ShowRulesPopup();
    void ShowCalendarPopup();
    void ShowMorePopup(const ArmsRaceAction& action);

    ArmsRaceRewards rewards{*this, *this};
};

}  // namespace Stratolance
