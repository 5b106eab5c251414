// The shop and its popups.
#include "screens/ViewControllerFactory.h"
#include "screens/store/DailyLoginRewardViewController.h"
#include "screens/store/StoreViewController.h"

namespace Stratolance {

std::unique_ptr<StoreViewController> ViewControllerFactory::CreateStoreViewController() {
    return std::make_unique<StoreViewController>(Services());
}

std::unique_ptr<DailyLoginRewardViewController> ViewControllerFactory::CreateDailyLoginRewardViewController() {
    return std::make_unique<DailyLoginRewardViewController>(Services());
}

}  // namespace Stratolance
