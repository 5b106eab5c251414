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
    /// While a page stands
    Engine::Ref<Engine::Entity> tapToContinueText;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override {
        RegularView::Describe(fields);
        fields("screenButton", screenButton)("ceremony", ceremony)("tapToContinueText", tapToContinueText);
    }
};

/// The one at the end of a conquest.
class StratoConquestRewardsSummaryView final : public RewardsSummaryView {};

/// Shows what the player has just received, a page of cards at a time; a tap turns the page, the last one closes.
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
