#pragma once

#include "metagame/cup/MetagameStratoCupCache.h"
#include "screens/common/TopBarViewController.h"
#include "screens/events/StratoCupRewards.h"
#include "screens/offers/GenericOfferItem.h"
#include "screens/rewards/RewardDeliveryPresenter.h"

namespace Stratolance {

/// A range of places and what it earns.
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
    Engine::Ref<Engine::Text> descriptionText, bulletPointsText;
    Engine::Ref<Engine::Entity> rewardsContainer;
    Engine::Ref<StratoCupRewardItem> rewardItemTemplate;
    /// Heads the rows of one kind.
    Engine::Ref<Engine::Text> dividerTemplate;

    /// When it begins and ends.
    void Setup(const RepeatableStratoCupLiveOps& newSchedule) { schedule = newSchedule; }
    /// How far it has come, and where the player stands.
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

/// The cup: what gives points, how the player stands, what there is to win, and his winnings once it is over.
class StratoCupViewController final : public TopBarViewControllerImplementation<StratoCupView> {
public:
    explicit StratoCupViewController(const ScreenServices& services);

private:
    void Present() override;
    void SetupRewardItems(const Cup& cup);
    void ClaimRewards();

    std::optional<Cup> activeCup;
    RewardDeliveryPresenter deliveryPresenter{*this, *this};
    /// The server hasn't answered yet.
    bool claiming = false;
};

}  // namespace Stratolance
