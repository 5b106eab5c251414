/*
 * Buys products for real money and tells the player how it went. BuyForMoney waits for the store
 * and reports a success through PendingPurchaseSucceeded if the screen is gone by then. The
 * messages go through Tell, which builds a popup from a localization key. Failures in the
 * platform's popups arrive as events, and their messages are raised above those popups.
 */
#include "screens/store/BuyForMoney.h"

#include "libs/localization/LocalizationManager.h"
#include "metagame/platform/PlatformSetup.h"
#include "platform/services/popups/page/NativePopupRenderer.h"
#include "screens/ViewControllerFactory.h"

namespace Stratolance {

Engine::Task<StorePurchase> BuyForMoney(MetagameStoreRequestor& store, Engine::Ref<ViewController> screen,
                                        std::string productId, std::string placement) {
    const StorePurchase purchase = co_await store.BuyProduct(std::move(productId), std::move(placement));
    // The Ref is tested after the wait, so it tells whether the screen still exists now. With the
    // screen open, the caller handles the returned purchase itself.
    if (!purchase.error && !screen) store.PendingPurchaseSucceeded(purchase.deliveredItems);
    co_return purchase;
}

namespace {

void Tell(ViewController& screen, ViewControllerFactory& factory, const char* messageKey, bool isAbovePopups) {
    auto message = factory.CreatePurchaseResultPopup(Dravo::LocalizationManager::GetLocalizedString(messageKey));
    constexpr int AbovePopups = Harrowen::Platform::Popups::NativePopupRenderer::SortingOrder + 1;
    // The stack order is set once the popup is presented. The capture refers to the popup itself,
    // because the local pointer is moved away on the next line.
    if (isAbovePopups) message->AfterPresent.Add([&shown = *message] { shown.SetStackOrder(AbovePopups); });
    screen.PresentWhenFree(std::move(message));
}

}  // namespace

void TellPurchaseResult(ViewController& screen, ViewControllerFactory& factory, const char* messageKey) {
    Tell(screen, factory, messageKey, false);
}

Engine::Subscription TellPopupPurchaseResults(ViewController& screen, ViewControllerFactory& factory) {
    using Harrowen::Platform::PurchaseErrorType;
    return PlatformSetup::PopupPurchaseFailed().Subscribe([&screen, &factory](PurchaseErrorType error) {
        // Players who cancel know why nothing was bought, so they get no message.
        if (error == PurchaseErrorType::UserCanceled) return;
        Tell(screen, factory,
             error == PurchaseErrorType::PurchasePending    ? "purchaseArrivesLater"
             : error == PurchaseErrorType::NoAnswer         ? "purchaseUnanswered"
             : error == PurchaseErrorType::ProductNotLoaded ? "offerOver"
                                                            : "purchaseFailed",
             true);
    });
}

}  // namespace Stratolance
