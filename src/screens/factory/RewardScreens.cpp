#include "screens/ViewControllerFactory.h"
#include "screens/lootbox/LootboxOpeningViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"

namespace Stratolance {

std::unique_ptr<LootboxOpeningViewController> ViewControllerFactory::CreateLootboxOpeningViewController(
    const Lootbox* box, bool displaySkipToSummary, bool displaySkipAll, int currentLootboxIndex, int totalLootboxAmount,
    bool speedUpAnimation) {
    return std::make_unique<LootboxOpeningViewController>(
        Services(), LootboxOpeningOptions{box, displaySkipToSummary, displaySkipAll, currentLootboxIndex,
                                          totalLootboxAmount, speedUpAnimation});
}

std::unique_ptr<RewardsSummaryViewController> ViewControllerFactory::CreateRewardsSummaryViewController(
    bool speedUpAnimation) {
    return std::make_unique<RewardsSummaryViewController>(Services(), speedUpAnimation);
}

std::unique_ptr<RewardsSummaryViewController>
ViewControllerFactory::CreateStratoConquestRewardsSummaryViewController() {
    return std::make_unique<RewardsSummaryViewController>(Services(), true,
                                                          Engine::MakeView<StratoConquestRewardsSummaryView>());
}

}  // namespace Stratolance
