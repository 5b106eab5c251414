#pragma once

#include "metagame/arena/ArenaInfo.h"
#include "screens/common/TimerCountdownView.h"
#include "screens/common/TopBarViewController.h"
#include "screens/offers/GenericOfferItem.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/tabs/Tab.h"

namespace Stratolance {

/// Shows the rewards for reaching a position for the first time. Faded once the player has reached the position.
class ArenaRankingMilestoneView final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> rewardsButton;

    void Setup(const ScreenServices& services, int position, const std::vector<SimpleReward>& rewards,
               int64_t highestAchievedPosition);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::CanvasGroup> group;
    Engine::Ref<Engine::Text> positionLabel;
    Engine::Ref<SimpleRewardsListView> rewardsList;
};

/// Shows the rewards that a range of final positions earns at the end of the season.
class ArenaSeasonRewardsView final : public Engine::Component {
public:
    /// The look of a row for a single position.
    struct RankDecoration {
        int Position = 0;
        Engine::Color BackgroundColor;
        std::string Decoration;
        void Describe(Engine::Fields& fields) {
            fields("Position", Position)("BackgroundColor", BackgroundColor)("Decoration", Decoration);
        }
    };

    Engine::Ref<Engine::Button> rewardsButton;

    void Setup(const ScreenServices& services, const SeasonalRewardsByRange& range);
    void Describe(Engine::Fields& fields) override;

private:
    void SetupRange(int min, int max);
    void SetupSinglePositionRange(int position);

    Engine::Ref<Engine::Text> rangeLabel, positionLabel;
    Engine::Ref<Engine::Entity> singlePosition;
    Engine::Ref<Engine::Image> backgroundGradient, decorationImage;
    Engine::Ref<SimpleRewardsListView> rewardsList;
    std::vector<RankDecoration> RankDecorations;
};

class ArenaRewardsPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> backdrop, closeButton;
    Engine::Ref<Engine::Text> titleText, milestoneDescription;
    Engine::Ref<Tab> milestonesTab, seasonTab;
    Engine::Ref<Engine::Entity> milestonesPanel, seasonPanel, milestonesContainer, seasonContainer;
    Engine::Ref<ArenaRankingMilestoneView> milestoneTemplate;
    Engine::Ref<ArenaSeasonRewardsView> seasonTemplate;
    Engine::Ref<TimerCountdownView> seasonCountdown;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// Shows the arena's rewards: those for reaching a position for the first time, and those for the final position of the
/// season.
class ArenaRewardsPopupViewController final : public ViewControllerImplementation<ArenaRewardsPopupView>,
                                              ScreenServices {
public:
    explicit ArenaRewardsPopupViewController(const ScreenServices& services) : ScreenServices(services) {
        FadeOutSeconds = UsualFadeOut;
    }

private:
    void Present() override;
    void Back() override;
    void ShowDetailsOnClick(Engine::Button& button, const std::vector<SimpleReward>& rewards);
};

}  // namespace Stratolance
