/*
 * Reports buying, upgrading and collecting from military contracts. ContractEvent fills in the
 * parameters taken from a ContractLevel, then each method adds its own costs, level or amount and
 * sends the event.
 */
#include "analytics/AnalyticsEvent.h"

namespace Stratolance {

// Returns the event unsent so that callers can go on chaining. Cycle carries secondsToFill, so its
// unit is seconds.
static AnalyticsEvent ContractEvent(const char* id, const AnalyticsManager::ContractLevel& level) {
    AnalyticsEvent event(id);
    event("ContractId", level.contractId)("RewardedItemId", level.rewardedItemId);
    event("Capacity", level.capacity)("Cycle", level.secondsToFill);
    return event;
}

void AnalyticsManager::PurchasedMilitaryContract(const ContractLevel& bought) {
    ContractEvent("PurchasedMilitaryContract", bought)("CostHard", bought.costHard)("CostSoft", bought.costSoft).Send();
}
// The level number is passed separately, because the costs and capacity come from the
// ContractLevel while upgradedLevel is reported as given.
void AnalyticsManager::UpgradedMilitaryContract(const ContractLevel& bought, int upgradedLevel) {
    AnalyticsEvent event = ContractEvent("UpgradedMilitaryContract", bought);
    event("UpgradedLevel", upgradedLevel)("CostHard", bought.costHard)("CostSoft", bought.costSoft).Send();
}
void AnalyticsManager::CollectedMilitaryContractRewards(const ContractLevel& level, int levelNumber,
                                                        int amountCollected) {
    ContractEvent("CollectedMilitaryContractRewards", level)("Level", levelNumber)("AmountCollected", amountCollected)
        .Send();
}

}  // namespace Stratolance
