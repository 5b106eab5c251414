#pragma once

#include <deque>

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
    /// While a new aircraft stands there alone
    Engine::Ref<Engine::Button> flyButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
};

/// The one at the end of a conquest.
class StratoConquestRewardsSummaryView final : public RewardsSummaryView {};

/// Shows what the player has just received: each new aircraft alone and large, then all of it, a page of cards at a
/// time. A tap leads on, the last one closes.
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
    void ShowNext();
    void HandleScreenTap();
    void Fly();

    bool speedUpAnimation;
    Reward rewards;
    /// Not shown yet
    std::deque<const Aircraft*> newAircraft;
    const Aircraft* shownAircraft = nullptr;
    int pagesLeft = 0;
};

}  // namespace Stratolance
