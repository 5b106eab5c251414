#include "screens/store/BuyForMoney.h"

#include "libs/localization/LocalizationManager.h"
#include "metagame/platform/PlatformSetup.h"
#include "screens/ViewControllerFactory.h"

namespace Stratolance {

Engine::Task<StorePurchase> BuyForMoney(MetagameStoreRequestor& store, Engine::Ref<ViewController> screen,
                                        std::string productId, std::string placement) {
    StorePurchase purchase = co_await store.BuyProduct(std::move(productId), std::move(placement));
    const bool isSeen = screen && !screen->Dismissed();
    if (!purchase.error && !isSeen) store.PendingPurchaseSucceeded(purchase.deliveredItems);
    co_return purchase;
}

void TellPurchaseResult(ViewController& screen, ViewControllerFactory& factory, const char* messageKey) {
    screen.View()->StartRoutine(screen.WaitUntilNoViewIsPresented([&screen, &factory, messageKey] {
        screen.PresentViewController(
            factory.CreatePurchaseResultPopup(Dravo::LocalizationManager::GetLocalizedString(messageKey)));
    }));
}

Engine::Subscription TellPopupPurchaseResults(ViewController& screen, ViewControllerFactory& factory) {
    using Harrowen::Platform::PurchaseErrorType;
    return PlatformSetup::PopupPurchaseFailed().Subscribe([&screen, &factory](PurchaseErrorType error) {
        if (error == PurchaseErrorType::UserCanceled) return;
        TellPurchaseResult(screen, factory,
                           error == PurchaseErrorType::PurchasePending ? "purchaseArrivesLater"
                           : error == PurchaseErrorType::NoAnswer      ? "purchaseUnanswered"
                                                                       : "purchaseFailed");
    });
}

}  // namespace Stratolance
