// What the player owns and takes along.
#include "screens/ViewControllerFactory.h"
#include "screens/inventory/InventoryViewController.h"
#include "screens/inventory/LoadoutViewController.h"
#include "screens/inventory/MetaItemConfirmationPopupViewController.h"
#include "screens/inventory/MetaItemShortcutPopupViewController.h"
#include "screens/inventory/UpgradeItemViewController.h"
#include "screens/stars/StarUpViewController.h"

namespace Stratolance {

std::unique_ptr<InventoryViewController> ViewControllerFactory::CreateInventoryViewController() {
    return std::make_unique<InventoryViewController>(Services());
}

std::unique_ptr<LoadoutViewController> ViewControllerFactory::CreateLoadoutViewController() {
    return std::make_unique<LoadoutViewController>(Services());
}

std::unique_ptr<UpgradeItemViewController> ViewControllerFactory::CreateUpgradeItemViewController(
    const Consumable& consumable) {
    return std::make_unique<UpgradeItemViewController>(Services(), consumable);
}

std::unique_ptr<MetaItemShortcutPopupViewController>
ViewControllerFactory::CreateMetaItemShortcutPopupViewController() {
    return std::make_unique<MetaItemShortcutPopupViewController>(Services());
}

std::unique_ptr<MetaItemConfirmationPopupViewController>
ViewControllerFactory::CreateMetaItemConfirmationPopupViewController() {
    return std::make_unique<MetaItemConfirmationPopupViewController>();
}

std::unique_ptr<StarUpViewController> ViewControllerFactory::CreateStarUpViewController() {
    return std::make_unique<StarUpViewController>(Services());
}

}  // namespace Stratolance
