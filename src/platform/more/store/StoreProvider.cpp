#include "platform/more/store/StoreProvider.h"

namespace Harrowen::Platform::Store {

StoreAnswer<StoreContent> StoreProvider::RequestInitializationData() {
    return RequestStoreContent(
        PlatformNetworkingOptions{.ExponentialBackoffMaxAttempts = INT32_MAX, .MaxRetryIntervalInSeconds = 64});
}

StoreAnswer<StoreContent> StoreProvider::RequestStoreContent(std::optional<PlatformNetworkingOptions> options) {
    const auto asked = store.Handler.RequestStoreContent(options);
    const auto reply = co_await asked;
    if (reply.error) co_return reply;
    store.Cache.StoreContent = *reply;
    store.Analytics.StoreContentUpdated(*reply);
    if (!store.Cache.LocalizedPrices.empty()) SetLocalizedPrices(store.Cache.LocalizedPrices);
    co_return StoreReply<StoreContent>{store.Cache.StoreContent, {}};
}

StoreAnswer<PendingOrders> StoreProvider::RequestPendingOrders() {
    store.Logger.LogDebug("Requesting PendingOrders from server.");
    const auto asked = store.Handler.RequestPendingOrders();
    const auto reply = co_await asked;
    if (reply) store.Cache.PendingOrders = *reply;
    co_return reply;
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
