// Popups of the battle pass and the military contracts.
#include "screens/ViewControllerFactory.h"
#include "screens/battlepass/BattlePassAircraftSelectorPopupViewController.h"
#include "screens/battlepass/BattlePassMissionsViewController.h"
#include "screens/battlepass/BattlePassPopupViewController.h"
#include "screens/contracts/MilitaryContractsPurchaseViewController.h"

namespace Stratolance {

// The popup is tied to one battle pass by its id. The caller owns the returned controller, as with
// the other methods here.
std::unique_ptr<BattlePassPopupViewController> ViewControllerFactory::CreateBattlePassPopupViewController(
    int64_t battlePassId) {
    return std::make_unique<BattlePassPopupViewController>(Services(), battlePassId);
}

// The selector takes the paint job to be applied and a callback that accepts an aircraft id. The
// callback is moved on, so whatever it captures must stay valid for as long as the popup may call
// it.
std::unique_ptr<BattlePassAircraftSelectorPopupViewController>
ViewControllerFactory::CreateBattlePassAircraftSelectorPopupViewController(
    const PaintJobConfig& paintJob, std::function<void(const std::string& aircraftId)> onConfirm) {
    return std::make_unique<BattlePassAircraftSelectorPopupViewController>(Services(), paintJob, std::move(onConfirm));
}

// Takes the id of a battle pass, like the popup above.
std::unique_ptr<BattlePassMissionsViewController> ViewControllerFactory::CreateBattlePassMissionsViewController(
    int64_t battlePassId) {
    return std::make_unique<BattlePassMissionsViewController>(Services(), battlePassId);
}

// Contracts are identified by a string, unlike battle passes, which have a number.
std::unique_ptr<MilitaryContractsPurchaseViewController>
ViewControllerFactory::CreateMilitaryContractsPurchaseViewController(const std::string& contractId) {
    return std::make_unique<MilitaryContractsPurchaseViewController>(Services(), contractId);
}

}  // namespace Stratolance
