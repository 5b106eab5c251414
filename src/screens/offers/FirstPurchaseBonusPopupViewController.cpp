#include "screens/offers/FirstPurchaseBonusPopupViewController.h"

#include "screens/store/StoreViewController.h"

namespace Stratolance {

const Engine::RegisterComponents<FirstPurchaseBonusPopupView, FirstPurchaseOfferCellView> registered;

void FirstPurchaseBonusPopupView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("closeButton", closeButton)("goToStoreButton", goToStoreButton)("backdrop", backdrop)("innerView",
                                                                                                 innerView);
}

void FirstPurchaseBonusPopupViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
    subscriptions += view->goToStoreButton->OnClick.Subscribe(
        [this] { PresentViewController(factory.CreateStoreViewController()); });
    view->innerView->SetupWithRewards(*this);
    view->innerView->StartAnimationWithDelay(0);
    view->StartRoutine(KeepTime());
}

Engine::Routine FirstPurchaseBonusPopupViewController::KeepTime() {
    for (;;) {
        co_await Engine::RealSeconds(1);
        view->innerView->Setup(DescribeFirstPurchaseBonus(*this));
    }
}

}  // namespace Stratolance
