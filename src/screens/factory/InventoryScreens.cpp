// Screens of the inventory.
#include "screens/ViewControllerFactory.h"
#include "screens/inventory/UpgradeItemViewController.h"

namespace Stratolance {

// Relies on Services(), so Inject must come first. The consumable given here is the one that the
// screen starts from.
std::unique_ptr<UpgradeItemViewController> ViewControllerFactory::CreateUpgradeItemViewController(
    const Consumable& consumable) {
    return std::make_unique<UpgradeItemViewController>(Services(), consumable);
}

}  // namespace Stratolance
