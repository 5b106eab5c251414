#pragma once

#include <deque>

#include "engine/ui/Control.h"
#include "screens/common/TopBarViewController.h"
#include "screens/lootbox/LootboxOpeningCeremony.h"
#include "screens/rewards/LootboxRewardCeremony.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class LootboxOpeningView final : public RegularView {
public:
    Engine::Ref<Engine::Button> screenButton, skipToSummaryButton, skipAllButton;
    Engine::Ref<Engine::Text> currentLootboxIndexText;
    /// Hints shown while the box flies in and when a reward has been revealed.
    Engine::Ref<Engine::Entity> tapToSkip, tapToContinueText;
    /// Shows how many rewards are still in the box.
    Engine::Ref<Engine::Entity> itemsRemainingPanel;
    Engine::Ref<Engine::Text> itemsRemainingText;
    Engine::Ref<LootboxOpeningCeremony> openingCeremony;
    Engine::Ref<LootboxRewardCeremony> rewardCeremony;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override;
    void OnDisable() override;
};

struct LootboxOpeningOptions {
    /// Box to open. Null to show only the rewards.
    const Lootbox* lootbox = nullptr;
    bool displaySkipToSummary = false, displaySkipAll = false;
    /// Position in a series of boxes, starting at 0, and the length of the series. Both are 0 for a single box.
    int currentLootboxIndex = 0, totalLootboxAmount = 0;
    bool speedUpAnimation = false;
};

/// Shows the opening of one lootbox: it flies in, waits until its rewards are known, opens, and reveals them one by one
/// and finally all together. Taps continue or skip an animation. At the end, the screen closes itself and raises
/// AfterDismiss.
class LootboxOpeningViewController final : public ViewControllerImplementation<LootboxOpeningView>,
                                           private ScreenServices {
public:
    Engine::Event<> SkipAllPressed;

    LootboxOpeningViewController(const ScreenServices& services, const LootboxOpeningOptions& options);

    void SetupWithRewards(const Reward& reward);

private:
    void Present() override;
    void Dismiss() override { SetVisibleUpwards(true); }
    void Back() override { HandleScreenTap(); }
    Engine::Routine WaitRewards();
    void ShowFirstPrize();
    void ShowNextPrize();
    void HandleScreenTap();
    void HandleSkipToSummary();
    void HandleSkipAll();

    LootboxOpeningOptions options;
    Reward rewards;
    /// What the next taps show: the remaining rewards, then the pages of the summary.
    std::deque<std::function<void()>> actionQueue;
    int summaryPages = 0;
    bool displayedFirstPrize = false;
};

}  // namespace Stratolance
