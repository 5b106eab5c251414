#pragma once

#include "metagame/cup/MetagameStratoCupCache.h"
#include "screens/common/TopBarViewController.h"
#include "screens/events/StratoCupRewards.h"
#include "screens/offers/GenericOfferItem.h"
#include "screens/rewards/RewardDeliveryPresenter.h"

namespace Stratolance {

/// Shows a range of positions and its rewards.
class StratoCupRewardItem final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;

    void Setup(const std::string& text, bool achieved);
    void SetupItems(const ScreenServices& services, const std::vector<SimpleReward>& rewards);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> label;
    Engine::Ref<Engine::Entity> achievedBackground;
    Engine::Ref<SimpleRewardsListView> items;
};

class StratoCupView final : public TopBarView {
public:
    Engine::Ref<Engine::Button> leaderboardButton, claimButton;
    Engine::Ref<Engine::Text> descriptionText, bulletPointsText, rewardsTitleText;
    Engine::Ref<Engine::Entity> rewardsContainer;
    Engine::Ref<StratoCupRewardItem> rewardItemTemplate;
    /// Heading above each kind of ranges: positions ("top 10") and percentages ("top 10%").
    Engine::Ref<Engine::Text> dividerTemplate;
    /// Says that the player gets the rewards of both kinds. Visible if the cup has both.
    Engine::Ref<Engine::Text> bothRewardsText;

    /// Sets when the cup begins and ends.
    void Setup(const RepeatableStratoCupLiveOps& newSchedule) { schedule = newSchedule; }
    /// Shows the cup's state, the player's score and their position.
    void Setup(const MetagameStratoCupCache& cup);

    void Describe(Engine::Fields& fields) override;
    void OnFixedStep() override { UpdateTimeLeft(); }

private:
    void SetupLeaderboardGroupValues(int64_t score, int64_t absolutePosition, double relativePosition);
    void UpdateTimeLeft();

    Engine::Ref<Engine::Entity> scorePanel;
    Engine::Ref<Engine::Text> scoreText, absolutePositionText, relativePositionText, timeLeftLabel, timeLeftText,
        claimButtonText;
    std::optional<RepeatableStratoCupLiveOps> schedule;
    StratoCupState currentStratoCupState = StratoCupState::None;
};

/// The Strato Cup's page. Shows what scores points, the player's position and the rewards, which can be claimed once
/// the cup is over.
class StratoCupViewController final : public TopBarViewControllerImplementation<StratoCupView> {
public:
    explicit StratoCupViewController(const ScreenServices& services);

private:
    void Present() override;
    void SetupRewardItems(const Cup& cup);
    void ClaimRewards();

    std::optional<Cup> activeCup;
    RewardDeliveryPresenter deliveryPresenter{*this, *this};
    /// True while a claim waits for the server's answer.
    bool claiming = false;
};

}  // namespace Stratolance
