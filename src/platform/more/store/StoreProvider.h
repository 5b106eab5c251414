#pragma once

#include "engine/world/Ref.h"
#include "platform/more/store/StoreParts.h"

namespace Harrowen::Platform::Store {

/// Updates the store's cache with the catalogue and orders of the store service and the prices of the billing service.
/// If a request fails, the cache stays unchanged.
class StoreProvider : public Engine::Object {
public:
    explicit StoreProvider(StoreParts& store) : store(store) {}

    /// Requests the first catalogue. Repeats the request until it succeeds, is refused or times out.
    StoreAnswer<StoreContent> RequestInitializationData();
    StoreAnswer<StoreContent> RequestStoreContent(std::optional<PlatformNetworkingOptions> options = {});
    /// Call it when a purchase starts, and keep the returned object until it ends. A catalogue that arrives meanwhile
    /// may not include the purchase yet. So each product keeps the lower of its old and new stock, and the catalogue is
    /// requested again afterwards.
    std::shared_ptr<void> DuringPurchase();
    StoreAnswer<PendingOrders> RequestPendingOrders();
    /// Copies the prices from the billing service.
    void UpdateLocalizedPrices();

private:
    /// Requests prices for the SKUs of a new catalogue from the billing service, which knows only those of the previous
    /// one.
    Engine::Task<> LearnPrices(Engine::TaskSource<> learnt);
    /// Caches only the prices of products in the catalogue.
    void SetLocalizedPrices(const Engine::OrderedMap<std::string, LocalizedPrice>& prices);

    void AskAgainIfOutdated();
    void KeepLowerStocks(StoreContent& content) const;

    StoreParts& store;
    int purchasesUnderWay = 0, purchasesEnded = 0;
    bool isOutdated = false;
};

/// Returns the SKUs in the catalogue, as the billing service needs them.
std::vector<ProductConfiguration> ProductsForBilling(const StoreContent& catalogue);

}  // namespace Harrowen::Platform::Store
