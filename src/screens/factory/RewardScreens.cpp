#include "screens/lootbox/LootboxDropRatePopupViewController.h"
#include "screens/lootbox/LootboxInventoryViewController.h"
#include "screens/lootbox/LootboxOpeningViewController.h"
#include "screens/lootbox/LootboxPopupViewController.h"
#include "screens/quests/QuestsViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"

namespace Stratolance {

std::unique_ptr<LootboxInventoryViewController> ViewControllerFactory::CreateLootboxInventoryViewController() {
    return std::make_unique<LootboxInventoryViewController>(Services());
}

std::unique_ptr<LootboxDropRatePopupViewController> ViewControllerFactory::CreateLootboxDropRatePopupViewController() {
    return std::make_unique<LootboxDropRatePopupViewController>(Services());
}

std::unique_ptr<LootboxSlotsFullPopupViewController>
ViewControllerFactory::CreateLootboxSlotsFullPopupViewController() {
    return std::make_unique<LootboxSlotsFullPopupViewController>();
}

std::unique_ptr<LootboxPopupViewController> ViewControllerFactory::CreateLootboxPopupViewController() {
    return std::make_unique<LootboxPopupViewController>(Services());
}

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

std::unique_ptr<QuestsViewController> ViewControllerFactory::CreateQuestsViewController() {
    return std::make_unique<QuestsViewController>(Services());
}

}  // namespace Stratolance
