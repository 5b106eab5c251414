/*
 * Builds the screens that open lootboxes and sum up rewards, each on the shared Services() and
 * owned by the caller.
 */
#include "screens/ViewControllerFactory.h"
#include "screens/lootbox/LootboxOpeningViewController.h"
#include "screens/rewards/RewardsSummaryViewController.h"

namespace Stratolance {

std::unique_ptr<LootboxOpeningViewController> ViewControllerFactory::CreateLootboxOpeningViewController(
    const LootboxOpeningOptions& options) {
    return std::make_unique<LootboxOpeningViewController>(Services(), options);
}

std::unique_ptr<RewardsSummaryViewController> ViewControllerFactory::CreateRewardsSummaryViewController(
    bool speedUpAnimation) {
    return std::make_unique<RewardsSummaryViewController>(Services(), speedUpAnimation);
}

// Uses the same controller as the ordinary summary, but fixes speedUpAnimation to true and passes
// a view of its own. The two-argument call above leaves the view to the constructor.
std::unique_ptr<RewardsSummaryViewController>
ViewControllerFactory::CreateStratoConquestRewardsSummaryViewController() {
    return std::make_unique<RewardsSummaryViewController>(Services(), true,
                                                          Engine::MakeView<StratoConquestRewardsSummaryView>());
}

}  // namespace Stratolance
