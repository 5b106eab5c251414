/*
 * Runs the popup: Present connects the buttons and shows the rewards, then KeepTime refreshes the
 * offer every second until it is no longer available. The popup then closes by itself, but not
 * while a view that it presented, such as the shop, is still open.
 */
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
    StoreCellContent bonus = DescribeFirstPurchaseBonus(*this);
    while (bonus.available) {
        co_await Engine::RealSeconds(1);
        // Read again on each pass, since the loop condition checks this copy. If the bonus is
        // already unavailable when the popup opens, the loop is skipped.
        bonus = DescribeFirstPurchaseBonus(*this);
        view->innerView->Setup(bonus);
    }
    // The player may still be in the shop or looking at the bonus.
    auto free = WaitUntilNoViewIsPresented([this] { Close(); });
    co_await std::move(free);
}

}  // namespace Stratolance
