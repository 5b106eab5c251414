#include "platform/more/store/PurchaseProvider.h"

#include "engine/base/Format.h"
#include "engine/base/Uuid.h"

namespace Harrowen::Platform::Store {
namespace {

enum class Decision { Bought, Refused, Unknown };

/// Returns what the service decided, even if the rest of its answer is invalid.
Decision DecisionOf(const StoreReply<Content>& reply) {
    if (reply) return Decision::Bought;
    const std::string* text = reply.error->Metadata.Find("statusCode");
    const int status = text ? Engine::ParseInteger(*text).value_or(0) : 0;
    if (status / 100 == 2) return Decision::Bought;
    // With these status codes the service didn't look at the purchase itself. An earlier attempt whose answer was lost
    // may still have succeeded.
    constexpr int NotLookedAt[] = {401, 408, 425, 429};
    return status / 100 == 4 && std::ranges::count(NotLookedAt, status) == 0 ? Decision::Refused : Decision::Unknown;
}

}  // namespace

std::optional<Utilities::Error> ValidateProduct(const StoreContent& catalogue, const std::string& productId) {
    const Product* product = catalogue.Find(productId);
    if (!product) return Errors::ProductNotFound;
    if (product->IsSupplyLimited && product->Supply < 1) return Errors::ProductSupplyLimitReached;
    return std::nullopt;
}

StoreAnswer<Content> PurchaseProvider::Buy(PurchaseParams params) {
    if (const auto error = ValidateProduct(store.Cache.StoreContent, params.ProductId)) {
        co_return StoreReply<Content>{{}, error};
    }
    const auto buying = Buy(*store.Cache.StoreContent.Find(params.ProductId), params);
    co_return co_await buying;
}

StoreAnswer<Content> PurchaseProvider::Buy(Product product, PurchaseParams params) {
    return product.IsIap() ? BuyWithMoney(std::move(product), std::move(params))
                           : BuyWithCurrency(std::move(product), std::move(params));
}

StoreAnswer<Content> PurchaseProvider::BuyWithMoney(Product product, PurchaseParams params) {
    const std::string buyer = store.Handler.PlayerId();
    const auto stocksChange = catalogue.DuringPurchase();
    const auto paying = iap.BuyProduct(product, std::move(params));
    const auto order = co_await paying;
    if (order.error) co_return StoreReply<Content>{{}, order.error};
    if (store.Handler.PlayerId() != buyer) {  // the store service keeps the order for the player who paid
        co_return StoreReply<Content>{{},
                                      Errors::PurchaseFailed.WithMetadata({{"error", StoreHandler::AnotherPlayer},
                                                                           {"TransactionID", order->TransactionId}})};
    }
    if (!claims.HasDelivered(*order)) {  // false if the billing service reported the same payment again
        if (const auto error = claims.Deliver(*order, "PurchaseWithIAPFailedToDeliverContent")) {
            co_return StoreReply<Content>{{}, error};
        }
        DecreaseProductSupply(product);
    }
    const auto claimed = claims.ClaimProductOrder(*order, false);
    co_return co_await claimed;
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
            {}, DeliveryError("500", "PurchaseWithVirtualCurrencyFailedToDeliverContent", error.what(), "", nothing)};
    }
    DecreaseProductSupply(product);

    const UnansweredPurchase purchase{Engine::NewUuid(), store.Handler.PlayerId(), product, params.CustomMetadata};
    UnansweredPurchases::Add(purchase);
    const auto asked = AskForApproval(purchase);
    co_return co_await asked;
}

StoreAnswer<Content> PurchaseProvider::AskForApproval(UnansweredPurchase purchase) {
    const Product& product = purchase.Product;
    store.Logger.LogDebug("Buying product " + product.Id + " using currencies.");
    const auto during = store.Options.Charger->DuringPurchase();
    auto stocksChange = catalogue.DuringPurchase();
    asking.insert(purchase.Key);
    const auto asked = store.Handler.BuyProduct(product, {product.Id, {}, purchase.CustomMetadata}, purchase.Key);
    StoreReply<Content> reply = co_await asked;
    asking.erase(purchase.Key);
    const Decision decision = DecisionOf(reply);
    if (decision != Decision::Unknown) UnansweredPurchases::Remove(purchase.Key);
    if (decision == Decision::Refused) {
        store.Options.ContentGiver->TakeBack(EnrichContentWithPurchase(product.Content, nullptr));
        store.Options.Charger->Refund(product.Price.Currencies);
    }
    stocksChange.reset();
    if (reply.error) catalogue.RequestStoreContent();  // prices and stocks may have changed
    if (decision == Decision::Bought && reply.error) reply = {product.Content, {}};
    // The player keeps the content. AskAgain asks for the confirmation until the service answers.
    if (decision == Decision::Unknown) reply.error->Metadata[Errors::Unconfirmed] = "purchase";
    co_return reply;
}

void PurchaseProvider::AskAgain() {
    for (const UnansweredPurchase& purchase : UnansweredPurchases::Load()) {
        if (purchase.Player == store.Handler.PlayerId() && !asking.contains(purchase.Key)) Settle(purchase);
    }
}

Engine::Task<> PurchaseProvider::Settle(UnansweredPurchase purchase) {
    const auto asked = AskForApproval(std::move(purchase));
    const auto reply = co_await asked;
    if (reply) catalogue.RequestStoreContent();  // the cached stocks may be older than the purchase
}

void PurchaseProvider::DecreaseProductSupply(const Product& product) {
    // The game may have received a new catalogue without the product. Offers are never in the catalogue.
    if (store.Cache.DecreaseProductSupply(product.Id) || !product.Source.empty()) return;
    store.Logger.LogWarning("Product " + product.Id + " was bought, but has left the catalogue");
}

}  // namespace Harrowen::Platform::Store
