/*
 * Carries out purchases, either for real money or for the game's currencies. With money, the
 * payment comes first, then the delivery, then the claim at the service. With currencies, the
 * player is charged and served at once, and the service is asked afterwards. Until it has decided,
 * the purchase stays in UnansweredPurchases, from where AskAgain() can repeat the question. A
 * refusal undoes both the delivery and the charge.
 */
#include "platform/services/store/PurchaseProvider.h"

#include "engine/base/Uuid.h"

namespace Harrowen::Platform::Store {
namespace {

/// The service has decided, and nothing was bought. After other failures nobody knows.
bool IsRefusal(const Utilities::Error& error) {
    // Only a three-character status that begins with 4 counts: "404" is a refusal, while "500" or
    // an absent status leaves the outcome open.
    const std::string* status = error.Metadata.Find("statusCode");
    return status && status->size() == 3 && status->front() == '4';
}

}  // namespace

std::optional<Utilities::Error> ValidateProduct(const StoreContent& catalogue, const std::string& productId) {
    const Product* product = catalogue.Find(productId);
    if (!product) return Errors::ProductNotFound;
    // Supply matters only for limited products: a limited one with Supply 0 is rejected, an
    // unlimited one with Supply 0 passes.
    if (product->IsSupplyLimited && product->Supply < 1) return Errors::ProductSupplyLimitReached;
    return std::nullopt;
}

StoreAnswer<Content> PurchaseProvider::Buy(PurchaseParams params) {
    if (const auto error = ValidateProduct(store.Cache.StoreContent, params.ProductId)) {
        co_return StoreReply<Content>{{}, error};
    }
    // Find() can't return null here, because ValidateProduct() has just found the same id and
    // nothing is awaited in between. The product is passed by value, so the purchase goes on with
    // the same price and content even if the catalogue is replaced meanwhile.
    const auto buying = Buy(*store.Cache.StoreContent.Find(params.ProductId), params);
    co_return co_await buying;
}

StoreAnswer<Content> PurchaseProvider::Buy(Product product, PurchaseParams params) {
    return product.IsIap() ? BuyWithMoney(std::move(product), std::move(params))
                           : BuyWithCurrency(std::move(product), std::move(params));
}

StoreAnswer<Content> PurchaseProvider::BuyWithMoney(Product product, PurchaseParams params) {
    const auto paying = iap.BuyProduct(product, std::move(params));
    const auto order = co_await paying;
    if (order.error) co_return StoreReply<Content>{{}, order.error};
    if (!claims.HasDelivered(*order)) {  // else the billing has reported the same payment again
        // A failed delivery returns before the claim, so an order whose content didn't arrive
        // isn't claimed here.
        if (const auto error = claims.Deliver(*order, "PurchaseWithIAPFailedToDeliverContent")) {
            co_return StoreReply<Content>{{}, error};
        }
        DecreaseProductSupply(product);
    }
    // Also reached for an order that was delivered earlier, so that a repeated report still leads
    // to a claim without giving the content twice.
    const auto claimed = claims.ClaimProductOrder(*order, false);
    co_return co_await claimed;
}

StoreAnswer<Content> PurchaseProvider::BuyWithCurrency(Product product, PurchaseParams params) {
    const CurrencyAmounts& price = product.Price.Currencies;
    const std::string& placement =
        params.AnalyticsPlacement ? params.Placement() : AnalyticsPlacement::OptimisticPurchaseCharging.Value;
    // Held until this coroutine ends. AskForApproval() takes one of its own, since AskAgain()
    // calls it without passing through here.
    const auto during = store.Options.Charger->DuringPurchase();
    if (!store.Options.Charger->SpendCurrencies(price, placement)) {
        co_return StoreReply<Content>{{}, Errors::InsufficientCurrencies};
    }
    try {
        store.Options.ContentGiver->Give(EnrichContentWithPurchase(product.Content, nullptr));
    } catch (const std::exception& error) {
        // The charge is undone before any record exists, so AskAgain() never sees this purchase.
        // The order below has no order id, transaction or SKU and only tells the error which
        // product and content were meant.
        store.Options.Charger->Refund(price);
        const IapOrder nothing{{"", product.Id}, "", "", product.Content};
        co_return StoreReply<Content>{
            {}, DeliveryError("500", "PurchaseWithVirtualCurrencyFailedToDeliverContent", error.what(), "", nothing)};
    }
    DecreaseProductSupply(product);

    // Recorded before the service is asked, so that a purchase whose answer never comes can still
    // be found by AskAgain(). The player's id is stored with it because another player may be
    // active by then.
    const UnansweredPurchase purchase{Engine::NewUuid(), store.Handler.PlayerId(), product, params.CustomMetadata};
    UnansweredPurchases::Add(purchase);
    const auto asked = AskForApproval(purchase);
    co_return co_await asked;
}

// Takes the purchase by value: the coroutine needs its own copy after the wait, when the list that
// AskAgain() loaded may be gone.
StoreAnswer<Content> PurchaseProvider::AskForApproval(UnansweredPurchase purchase) {
    const Product& product = purchase.Product;
    store.Logger.LogDebug("Buying product " + product.Id + " using currencies.");
    const auto during = store.Options.Charger->DuringPurchase();
    // Marks the purchase as being asked about, which keeps AskAgain() from sending a second
    // request while this one is open.
    asking.insert(purchase.Key);
    const auto asked = store.Handler.BuyProduct(product, {product.Id, {}, purchase.CustomMetadata}, purchase.Key);
    const auto reply = co_await asked;
    asking.erase(purchase.Key);
    const bool isRefused = reply.error && IsRefusal(*reply.error);
    // Success and refusal both settle the purchase. After a "503", for example, the record stays
    // and the player keeps the content until a later request is decided.
    if (reply || isRefused) UnansweredPurchases::Remove(purchase.Key);
    if (isRefused) {
        // Must take back the same enriched content that BuyWithCurrency() gave.
        store.Options.ContentGiver->TakeBack(EnrichContentWithPurchase(product.Content, nullptr));
        store.Options.Charger->Refund(product.Price.Currencies);
    }
    if (reply.error) catalogue.RequestStoreContent();  // its prices and stocks may be others now
    co_return reply;
}

void PurchaseProvider::AskAgain() {
    for (const UnansweredPurchase& purchase : UnansweredPurchases::Load()) {
        // Purchases of other players stay recorded until their owner is the current player again.
        if (purchase.Player == store.Handler.PlayerId() && !asking.contains(purchase.Key)) AskForApproval(purchase);
    }
}

void PurchaseProvider::DecreaseProductSupply(const Product& product) {
    // The game may have got another catalogue meanwhile; offers from outside are in none.
    if (store.Cache.DecreaseProductSupply(product.Id) || !product.Source.empty()) return;
    store.Logger.LogWarning("Product " + product.Id + " was bought, but has left the catalogue");
}

}  // namespace Harrowen::Platform::Store
