// What runs for a while.
#include "data/RemoteConfigCollection.h"
#include "screens/events/RushPopups.h"

namespace Stratolance {

std::unique_ptr<JetRushPopupViewController> ViewControllerFactory::CreateJetRushViewController() {
    auto rush = configCollection.Events().JetRushConfig(cacheCollection->player->Server());
    return std::make_unique<JetRushPopupViewController>(Services(), std::move(rush).value());
}

std::unique_ptr<BattleRushPopupViewController> ViewControllerFactory::CreateBattleRushPopupViewController() {
    return std::make_unique<BattleRushPopupViewController>(configCollection.Events().BattleRushConfig().value());
}

std::unique_ptr<SupplyRushPopupViewController> ViewControllerFactory::CreateSupplyRushPopupViewController() {
    return std::make_unique<SupplyRushPopupViewController>(configCollection.Events().SupplyRushConfig().value());
}

}  // namespace Stratolance
