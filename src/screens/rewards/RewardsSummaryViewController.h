#pragma once

#include "engine/ui/Control.h"
#include "screens/common/TopBarViewController.h"
#include "screens/rewards/LootboxRewardCeremony.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class RewardsSummaryView : public RegularView {
public:
    Engine::Ref<LootboxRewardCeremony> ceremony;
    Engine::Ref<Engine::Button> screenButton;
    /// Visible when a page is complete.
    Engine::Ref<Engine::Entity> tapToContinueText;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// View for the rewards of the Strato Conquest, with a layout file of its own.
class StratoConquestRewardsSummaryView final : public RewardsSummaryView {};

/// Shows what the player has just received, as pages of cards. A tap continues; the last tap closes the screen.
///     auto summary = factory.CreateRewardsSummaryViewController(true);
///     summary->SetRewards(reward);
///     PresentViewController(std::move(summary));
class RewardsSummaryViewController final : public ViewControllerImplementation<RewardsSummaryView>,
                                           private ScreenServices {
public:
    RewardsSummaryViewController(const ScreenServices& services, bool speedUpAnimation);
    RewardsSummaryViewController(const ScreenServices& services, bool speedUpAnimation, RewardsSummaryView& view);

    void SetRewards(const Reward& reward) { rewards = reward; }

private:
    void Present() override;
    void Back() override { HandleScreenTap(); }
    void HandleScreenTap();

    bool speedUpAnimation;
    Reward rewards;
    int pagesLeft = 0;
};

}  // namespace Stratolance
