// The shop and its popups.
#include "screens/ViewControllerFactory.h"
#include "screens/offers/FirstPurchaseBonusPopupViewController.h"
#include "screens/offers/OfferPopupViewController.h"
#include "screens/store/DailyLoginRewardViewController.h"
#include "screens/store/DivAduzPopupViewController.h"
#include "screens/store/IAPPiggyBankViewController.h"
#include "screens/store/StoreViewController.h"

namespace Stratolance {

// The new screen isn't told which part of the store to start with; callers that want a certain
// cell go through HandleStoreCellClick instead, as the hangar's store button does.
std::unique_ptr<StoreViewController> ViewControllerFactory::CreateStoreViewController() {
    return std::make_unique<StoreViewController>(Services());
}

std::unique_ptr<DailyLoginRewardViewController> ViewControllerFactory::CreateDailyLoginRewardViewController() {
    return std::make_unique<DailyLoginRewardViewController>(Services());
}

// The popup comes back without an offer. The caller has to pass one with Setup before presenting
// it, as the hangar does when its offers widget is clicked.
std::unique_ptr<OfferPopupViewController> ViewControllerFactory::CreateOfferPopupViewController() {
    return std::make_unique<OfferPopupViewController>(Services());
}

std::unique_ptr<FirstPurchaseBonusPopupViewController>
ViewControllerFactory::CreateFirstPurchaseBonusPopupViewController() {
    return std::make_unique<FirstPurchaseBonusPopupViewController>(Services());
}

std::unique_ptr<IAPPiggyBankViewController> ViewControllerFactory::CreateIAPPiggyBankViewController() {
    return std::make_unique<IAPPiggyBankViewController>(Services());
}

// No include here is named after this type, so its declaration comes in through one of the others.
// Keep that in mind before removing an include that looks unneeded.
std::unique_ptr<IAPPiggyBankFeatureInfoViewController>
ViewControllerFactory::CreateIAPPiggyBankFeatureInfoViewController() {
    return std::make_unique<IAPPiggyBankFeatureInfoViewController>(Services());
}

std::unique_ptr<DivAduzPopupViewController> ViewControllerFactory::CreateDivAduzPopupViewController() {
    return std::make_unique<DivAduzPopupViewController>(Services());
}

}  // namespace Stratolance
