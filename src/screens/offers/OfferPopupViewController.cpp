/*
 * Shows one offer in a popup, lets the player move on to its neighbours and sells the visible one.
 * Setup chooses a product and waits for its template; only when that has loaded does ShowOffer
 * make it the product that can be bought. A timer and each tap on the purchase button compare the
 * visible content with the current offer. A purchase goes through HandleIap to either an error
 * message or the deliveries, after which the popup closes.
 */
#include "screens/offers/OfferPopupViewController.h"

#include "core/audio/FeedbackManager.h"
#include "libs/logging/Logger.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "screens/offers/OfferUtils.h"
#include "screens/offers/PremiumCalendarPurchase.h"
#include "screens/store/BuyForMoney.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {

const Engine::RegisterComponents<OfferPopupView> registered;

// OfferPopupView

void OfferPopupView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("backgroundButton", backgroundButton)("inputBlocker", inputBlocker)("contentContainer", contentContainer);
    fields("buttonLeft", buttonLeft)("buttonRight", buttonRight);
    fields("arrowLeft", arrowLeft)("arrowRight", arrowRight);
}

void OfferPopupView::OnCreate() {
    buttonLeft->OnClick.Add([this] { OnLeftClicked(); });
    buttonRight->OnClick.Add([this] { OnRightClicked(); });
}

void OfferPopupView::HandleInstantiatedObject(const Engine::EntityTemplate& offerTemplate) {
    // The children must be destroyed at once: the loop below ends only when the count has fallen
    // to zero, so a postponed destruction would keep it running forever.
    Engine::Entity& container = contentContainer->Owner();
    while (container.ChildCount() > 0) container.Child(0).DestroyNow();
    Engine::Entity& content = offerTemplate.Make(&container);
    Engine::RectTransform::Of(content).Fill();
    content.SetActive(true);
    offerCellView = content.Get<Stratolance::OfferCellView>();
}

void OfferPopupView::SetArrowButtonsVisibility(bool isVisible) {
    for (auto& button : {buttonLeft, buttonRight}) {
        button->Owner().SetActive(isVisible);
        // The button is activated first, because its motion starts a routine right away only on an
        // active entity. A button without a motion simply appears.
        auto* motion = button->Get<OfferArrowButtonMotion>();
        if (isVisible && motion) motion->StartWithDelay(StartDelay);
    }
}

// OfferPopupViewController

void OfferPopupViewController::Present() {
    CloseOnClick({view->backgroundButton});
    subscriptions += view->OnLeftClicked.Subscribe([this] { ShowNeighbour(previousProduct); });
    subscriptions += view->OnRightClicked.Subscribe([this] { ShowNeighbour(nextProduct); });
    view->StartRoutine(KeepTime());
}

Engine::Task<> OfferPopupViewController::Setup(StoreProduct newProduct, bool enableCarrousel) {
    product = std::move(newProduct);
    const std::string name = StoreItemHelper::GetText(StoreItemHelper::GetStoreProductMetadata(*product), "prefabKey");
    // Without a template name there is nothing to load, so the visible offer and the arrows stay
    // as they are.
    if (name.empty()) co_return;
    UpdateNextAndPreviousProducts(enableCarrousel);
    popupHandle.Dispose();
    const AddressableAssetHandle<Engine::EntityTemplate> handle(
        OfferUtils::GetOfferTemplateAddressableName(name, OfferTemplateType::Popup));
    // Marks this call as the latest one. If the player taps an arrow twice quickly, the second
    // call replaces the handle; when the first resumes, its own handle no longer matches and it
    // leaves the popup alone.
    popupHandle = handle;
    const Engine::EntityTemplate offerTemplate = co_await handle.Task();
    // The player may have gone on to another offer while this one was loading.
    if (!view || !(popupHandle == handle)) co_return;
    if (offerTemplate) {
        ShowOffer(offerTemplate);
    } else {
        view->StartRoutine(WaitAndDismiss());
    }
}

void OfferPopupViewController::ShowOffer(const Engine::EntityTemplate& offerTemplate) {
    view->HandleInstantiatedObject(offerTemplate);
    shownProduct = product;
    OfferCellView& cell = *view->OfferCellView();
    cell.Setup(*this, *shownProduct);
    cell.StartAnimationWithDelay(0);
    // The previous cell has been destroyed, so its subscriptions are dropped before those of the
    // new cell are added.
    cellClicks.Clear();
    cellClicks += cell.OnCloseClicked.Subscribe([this] { Close(); });
    cellClicks += cell.OnPurchaseClick.Subscribe([this] {
        FeedbackManager::PlayGeneralButton();
        // The offer may have changed or ended in the moment of the tap. Show that to the player before they buy.
        const StoreCellContent seen = view->OfferCellView()->Content();
        // The content seen at the tap was copied, because this call may set up the cell anew. If
        // the price went from 4.99 to 9.99, the tap only updates the cell, and the player has to
        // tap again to buy.
        ShowChanges();
        const StoreCellContent& now = view->OfferCellView()->Content();
        if (now.price == seen.price && now.available) HandleIap(shownProduct);
    });
}

// Setup runs before the popup is presented, so loading may fail while there is nothing to close
// yet. Hence the wait.
Engine::Routine OfferPopupViewController::WaitAndDismiss() {
    while (!Presented()) co_await Engine::NextFrame();
    co_await Engine::EndOfFrame();
    Close();
}

Engine::Routine OfferPopupViewController::KeepTime() {
    while (true) {
        co_await Engine::RealSeconds(1);
        if (shownProduct) ShowChanges();
    }
}

// Needs a shown offer, as both the product and the cell are null before. The cell is set up again
// only if its content differs, although the timer calls this every second.
void OfferPopupViewController::ShowChanges() {
    shownProduct = CurrentOffer(*this, shownProduct);
    OfferCellView& cell = *view->OfferCellView();
    const StoreCellContent now = DescribeOffer(*this, *shownProduct);
    if (now != cell.Content()) cell.Setup(now);
}

// The carousel

void OfferPopupViewController::UpdateNextAndPreviousProducts(bool enableCarrousel) {
    const auto offers = caches.purchasableItems->AvailableOffers();
    const int count = int(offers.size());
    view->SetArrowButtonsVisibility(enableCarrousel && count != 1);
    if (count == 0) return;
    // The catalogue may have been fetched again, with new objects for the same offers.
    const auto at = std::ranges::find_if(offers, [&](auto& offer) { return offer->id == product->id; });
    // An offer that is no longer listed gets -1, so its next neighbour is the first offer and its
    // previous one the last. Among three offers, index 2 leads on to 0 and back to 1, and index 0
    // leads back to 2.
    const int index = at == offers.end() ? -1 : int(at - offers.begin());
    nextProduct = offers[size_t((index + 1) % count)];
    previousProduct = offers[size_t(index <= 0 ? count - 1 : index - 1)];
}

void OfferPopupViewController::ShowNeighbour(const StoreProduct& neighbour) {
    FeedbackManager::PlayGeneralButton();
    // The reference points to nextProduct or previousProduct, which Setup overwrites. Setup takes
    // its product by value, so it has its own copy by then.
    if (neighbour) Setup(neighbour, true);
}

// Buying

Engine::Task<> OfferPopupViewController::HandleIap(StoreProduct bought) {
    // Stops a second tap from starting another purchase. The product is passed by value, since the
    // timer may replace shownProduct while the purchase is awaited.
    if (std::exchange(isBuying, true)) co_return;
    view->SetInputBlockerVisible(true);
    StorePurchase purchase = co_await BuyForMoney(*requestors->store, this, bought->id, OfferPopupPlacement);
    if (purchase.error) {
        isBuying = false;  // after a success it stays true until the popup closes
        HandleIapError(purchase);
    } else {
        HandleIapCompleted(std::move(purchase.deliveredItems));
    }
}

void OfferPopupViewController::HandleIapError(const StorePurchase& purchase) {
    view->SetInputBlockerVisible(false);
    // A player who declined needs no message; with the blocker gone, they can try again.
    if (purchase.WasDeclined()) return;
    view->OfferCellView()->ShowPurchaseFeedback(false);
    TellPurchaseResult(*this, factory, purchase.FailureKey());
}

Engine::Task<> OfferPopupViewController::HandleIapCompleted(std::vector<StoreDeliveredItem> itemsDelivered) {
    view->SetInputBlockerVisible(false);
    ShowDeliveries(*this, *this, deliveryPresenter, std::move(itemsDelivered), [this] { Close(); });
    // Runs without waiting for the deliveries to be shown. A failure is only logged, because the
    // purchase itself has succeeded.
    if (const auto error = co_await requestors->store->GetStoreContent(true)) Logger::LogError(error->ToString());
}

}  // namespace Stratolance
