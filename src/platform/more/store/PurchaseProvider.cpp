/*
 * Routes a purchase to real money or game currency and keeps payment, delivery and confirmation in
 * order. Real money is paid through iap, then the order is delivered and claimed through claims.
 * Game currency is spent and the content given before the store service is asked at all. Both
 * paths lower the cached supply once the content is delivered.
 */
#include "platform/more/store/PurchaseProvider.h"

namespace Harrowen::Platform::Store {

std::optional<Utilities::Error> ValidateProduct(const StoreContent& catalogue, const std::string& productId) {
    const Product* product = catalogue.Find(productId);
    if (!product) return Errors::ProductNotFound;
    // A limited product with Supply 0 is refused; without IsSupplyLimited the same 0 is ignored.
    if (product->IsSupplyLimited && product->Supply < 1) return Errors::ProductSupplyLimitReached;
    return std::nullopt;
}

StoreAnswer<Content> PurchaseProvider::Buy(PurchaseParams params) {
    if (const auto error = ValidateProduct(store.Cache.StoreContent, params.ProductId)) {
        co_return StoreReply<Content>{{}, error};
    }
    // Find can't return null here, since ValidateProduct has just found the product and nothing is
    // awaited in between.
    co_return co_await Buy(*store.Cache.StoreContent.Find(params.ProductId), params);
}

// Doesn't validate the product, because offers aren't in the catalogue and would fail with
// ProductNotFound.
StoreAnswer<Content> PurchaseProvider::Buy(Product product, PurchaseParams params) {
    return product.IsIap() ? BuyWithMoney(std::move(product), std::move(params))
                           : BuyWithCurrency(std::move(product), std::move(params));
}

StoreAnswer<Content> PurchaseProvider::BuyWithMoney(Product product, PurchaseParams params) {
    // Remembered because the player may change while the payment is open.
    const std::string buyer = store.Handler.PlayerId();
    const auto stocksChange = catalogue.DuringPurchase();
    const auto order = co_await iap.BuyProduct(product, std::move(params));
    if (order.error) co_return StoreReply<Content>{{}, order.error};
    if (store.Handler.PlayerId() != buyer) {  // the store service keeps the order for the player who paid
        co_return StoreReply<Content>{{},
                                      Errors::PurchaseFailed.WithMetadata({{"error", StoreHandler::AnotherPlayer},
                                                                           {"TransactionID", order->TransactionId}})};
    }
    if (!claims.HasDelivered(*order)) {  // false if the billing service reported the same payment again
        // Returning before the claim leaves the order unconfirmed, so the service keeps listing it
        // as pending.
        if (const auto error = claims.Deliver(*order, "PurchaseWithIAPFailedToDeliverContent")) {
            co_return StoreReply<Content>{{}, error};
        }
        // Skipped for a repeated payment, which would otherwise lower the supply twice for one
        // sale.
        DecreaseProductSupply(product);
    }
    co_return co_await claims.ClaimProductOrder(*order, false);
}

StoreAnswer<Content> PurchaseProvider::BuyWithCurrency(Product product, PurchaseParams params) {
    const CurrencyAmounts& price = product.Price.Currencies;
    const std::string& placement =
        params.AnalyticsPlacement ? params.Placement() : AnalyticsPlacement::OptimisticPurchaseCharging.Value;
    const auto during = store.Options.Charger->DuringPurchase();
    if (!store.Options.Charger->SpendCurrencies(price, placement)) {
        co_return StoreReply<Content>{{}, Errors::InsufficientCurrencies};
    }
    try {
        store.Options.ContentGiver->Give(EnrichContentWithPurchase(product.Content, nullptr));
    } catch (const std::exception& error) {
        store.Options.Charger->Refund(price);
        const IapOrder nothing{{"", product.Id}, "", "", product.Content};
        co_return StoreReply<Content>{
            {}, DeliveryError("PurchaseWithVirtualCurrencyFailedToDeliverContent", error, nothing)};
    }
    // Lowered before the service answers and not raised again if it refuses, because the player
    // keeps the content.
    DecreaseProductSupply(product);

    store.Logger.LogDebug("Buying product " + product.Id + " using currencies.");
    const auto stocksChange = catalogue.DuringPurchase();
    co_return co_await store.Handler.BuyProduct(product, params);
}

void PurchaseProvider::DecreaseProductSupply(const Product& product) {
    // The game may have received a new catalogue without the product. Offers are never in the catalogue.
    if (store.Cache.DecreaseProductSupply(product.Id) || !product.Source.empty()) return;
    store.Logger.LogWarning("Product " + product.Id + " was bought, but has left the catalogue");
}

}  // namespace Harrowen::Platform::Store
