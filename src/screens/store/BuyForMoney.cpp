#include "screens/store/BuyForMoney.h"

#include "libs/localization/LocalizationManager.h"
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

}  // namespace Stratolance
