// The battle pass and its popups, and the military contracts.
#include "screens/ViewControllerFactory.h"
#include "screens/battlepass/BattlePassAircraftSelectorPopupViewController.h"
#include "screens/battlepass/BattlePassMissionsViewController.h"
#include "screens/battlepass/BattlePassPopupViewController.h"
#include "screens/battlepass/BattlePassViewController.h"
#include "screens/contracts/MilitaryContractsMoreInfoViewController.h"
#include "screens/contracts/MilitaryContractsPurchaseViewController.h"
#include "screens/contracts/MilitaryContractsViewController.h"

namespace Stratolance {

std::unique_ptr<BattlePassViewController> ViewControllerFactory::CreateBattlePassViewController() {
    return std::make_unique<BattlePassViewController>(Services());
}

std::unique_ptr<BattlePassPopupViewController> ViewControllerFactory::CreateBattlePassPopupViewController(
    int64_t battlePassId) {
    return std::make_unique<BattlePassPopupViewController>(Services(), battlePassId);
}

std::unique_ptr<BattlePassAircraftSelectorPopupViewController>
ViewControllerFactory::CreateBattlePassAircraftSelectorPopupViewController(
    const PaintJobConfig& paintJob, std::function<void(const std::string& aircraftId)> onConfirm) {
    return std::make_unique<BattlePassAircraftSelectorPopupViewController>(Services(), paintJob, std::move(onConfirm));
}

std::unique_ptr<BattlePassMissionsViewController> ViewControllerFactory::CreateBattlePassMissionsViewController(
    int64_t battlePassId) {
    return std::make_unique<BattlePassMissionsViewController>(Services(), battlePassId);
}

std::unique_ptr<MilitaryContractsViewController> ViewControllerFactory::CreateMilitaryContractsViewController() {
    return std::make_unique<MilitaryContractsViewController>(Services());
}

std::unique_ptr<MilitaryContractsPurchaseViewController>
ViewControllerFactory::CreateMilitaryContractsPurchaseViewController(const std::string& contractId) {
    return std::make_unique<MilitaryContractsPurchaseViewController>(Services(), contractId);
}

std::unique_ptr<MilitaryContractsMoreInfoViewController>
ViewControllerFactory::CreateMilitaryContractsMoreInfoViewController() {
    return std::make_unique<MilitaryContractsMoreInfoViewController>();
}

}  // namespace Stratolance
