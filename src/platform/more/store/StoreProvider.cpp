#include "platform/more/store/StoreProvider.h"

namespace Harrowen::Platform::Store {
namespace {

bool LacksPrice(const Product& product) {
    return product.IsIap() && !product.LocalizedPrice;
}

/// Completes the task after five seconds, because the billing service may never answer.
Engine::Task<> GiveUpLater(Engine::TaskSource<> waiting) {
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(5));
    waiting.Complete();
}

}  // namespace

std::vector<ProductConfiguration> ProductsForBilling(const StoreContent& catalogue) {
    std::vector<ProductConfiguration> products;
    for (const auto& [sku, facts] : catalogue.ProductSkus) {
        products.push_back({sku, facts.IsNonConsumable ? ProductType::NonConsumableInAppPurchase
                                                       : ProductType::ConsumableInAppPurchase});
    }
    return products;
}

StoreAnswer<StoreContent> StoreProvider::RequestInitializationData() {
    return RequestStoreContent(
        PlatformNetworkingOptions{.ExponentialBackoffMaxAttempts = INT32_MAX, .MaxRetryIntervalInSeconds = 64});
}

StoreAnswer<StoreContent> StoreProvider::RequestStoreContent(std::optional<PlatformNetworkingOptions> options) {
    const int before = purchasesEnded;
    auto reply = co_await store.Handler.RequestStoreContent(options);
    if (reply.error) co_return reply;
    if (purchasesUnderWay > 0 || purchasesEnded != before) {
        KeepLowerStocks(*reply.value);
        isOutdated = true;
        AskAgainIfOutdated();
    }
    store.Cache.StoreContent = *reply;
    store.Analytics.StoreContentUpdated(*reply);
    if (!store.Cache.LocalizedPrices.empty()) SetLocalizedPrices(store.Cache.LocalizedPrices);
    if (store.Purchases->IsInitialized() && std::ranges::any_of(store.Cache.StoreContent.Products, LacksPrice)) {
        const Engine::TaskSource<> learnt;
        LearnPrices(learnt);
        GiveUpLater(learnt);
        co_await learnt.GetTask();
    }
    co_return StoreReply<StoreContent>{store.Cache.StoreContent, {}};
}

std::shared_ptr<void> StoreProvider::DuringPurchase() {
    ++purchasesUnderWay;
    return std::shared_ptr<void>(nullptr, [self = Engine::Ref<StoreProvider>(this)](void*) {
        if (!self) return;
        --self->purchasesUnderWay;
        ++self->purchasesEnded;
        self->AskAgainIfOutdated();
    });
}

void StoreProvider::AskAgainIfOutdated() {
    if (purchasesUnderWay == 0 && std::exchange(isOutdated, false)) RequestStoreContent();
}

void StoreProvider::KeepLowerStocks(StoreContent& content) const {
    for (Product& product : content.Products) {
        if (const Product* known = store.Cache.StoreContent.Find(product.Id)) {
            product.Supply = std::min(product.Supply, known->Supply);
        }
    }
}

StoreAnswer<PendingOrders> StoreProvider::RequestPendingOrders() {
    store.Logger.LogDebug("Requesting PendingOrders from server.");
    const auto reply = co_await store.Handler.RequestPendingOrders();
    if (reply) {
        store.Cache.PendingOrders = *reply;
        store.Cache.PendingOrdersPlayer = store.Handler.PlayerId();
    }
    co_return reply;
}

Engine::Task<> StoreProvider::LearnPrices(Engine::TaskSource<> learnt) {
    const auto loaded = co_await store.Purchases->RequestProducts(ProductsForBilling(store.Cache.StoreContent));
    if (loaded) UpdateLocalizedPrices();
    learnt.Complete();
}

void StoreProvider::UpdateLocalizedPrices() {
    Engine::OrderedMap<std::string, LocalizedPrice> prices;
    for (const Platform::Product& product : store.Purchases->GetProductsList()) {
        store.Logger.LogInfo("Localized price " + product.price + " found for SKU " + product.sku + ".");
        prices[product.sku] = {product.sku, product.price, product.priceValue, product.currencyCode};
    }
    SetLocalizedPrices(prices);
}

void StoreProvider::SetLocalizedPrices(const Engine::OrderedMap<std::string, LocalizedPrice>& prices) {
    if (prices.empty()) return store.Logger.LogWarning("Missing localized prices for products.");
    Engine::OrderedMap<std::string, LocalizedPrice> needed;
    for (Product& product : store.Cache.StoreContent.Products) {
        const std::string& sku = product.Price.Sku;
        if (!product.IsIap()) continue;
        store.Logger.LogInfo("Loading localized prices for product " + product.Id + " with " + sku + " price SKU.");
        if (const LocalizedPrice* price = prices.Find(sku)) {
            product.LocalizedPrice = needed[sku] = *price;
        } else {
            store.Logger.LogWarning("Store content product " + sku + " does not have localized price");
        }
    }
    store.Cache.LocalizedPrices = std::move(needed);
}

}  // namespace Harrowen::Platform::Store
