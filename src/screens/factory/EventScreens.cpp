// Screens of limited events.
#include "data/RemoteConfigCollection.h"
#include "screens/ViewControllerFactory.h"
#include "screens/events/RewardDetailsPopupViewController.h"
#include "screens/events/RushPopups.h"
#include "screens/events/StratoCupEventDetailsPopupViewController.h"

namespace Stratolance {

// The jet rush config is looked up by the player's server, so the caches from Inject are needed
// even before Services() is called.
std::unique_ptr<JetRushPopupViewController> ViewControllerFactory::CreateJetRushViewController() {
    auto rush = configCollection.Events().JetRushConfig(cacheCollection->player->Server());
    // There is no fallback for a missing config: value() needs one, so call this only when the
    // rush is configured for that server.
    return std::make_unique<JetRushPopupViewController>(Services(), std::move(rush).value());
}

// Needs an existing battle rush config. The popup gets that config alone and no services, so it
// does not depend on Inject.
std::unique_ptr<BattleRushPopupViewController> ViewControllerFactory::CreateBattleRushPopupViewController() {
    return std::make_unique<BattleRushPopupViewController>(configCollection.Events().BattleRushConfig().value());
}

// Follows the same rule as the battle rush popup: the supply rush config must be present when this
// is called.
std::unique_ptr<SupplyRushPopupViewController> ViewControllerFactory::CreateSupplyRushPopupViewController() {
    return std::make_unique<SupplyRushPopupViewController>(configCollection.Events().SupplyRushConfig().value());
}

std::unique_ptr<StratoCupEventDetailsPopupViewController>
ViewControllerFactory::CreateStratoCupEventDetailsPopupViewController(const std::string& gameModeKey) {
    return std::make_unique<StratoCupEventDetailsPopupViewController>(Services(), gameModeKey);
}

std::unique_ptr<RewardDetailsPopupViewController> ViewControllerFactory::CreateRewardDetailsPopupViewController(
    const std::vector<SimpleReward>& rewards) {
    return std::make_unique<RewardDetailsPopupViewController>(Services(), rewards);
}

}  // namespace Stratolance
