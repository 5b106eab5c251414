#pragma once

#include "engine/world/Ref.h"
#include "platform/more/store/StoreParts.h"

namespace Harrowen::Platform::Store {

/// Fills the store's cache: with what the service tells, and with the billing's prices. What fails leaves it as it was.
class StoreProvider : public Engine::Object {
public:
    explicit StoreProvider(StoreParts& store) : store(store) {}

    /// The first catalogue, which is worth some patience: only a refusal or a time-out ends it without one.
    StoreAnswer<StoreContent> RequestInitializationData();
    StoreAnswer<StoreContent> RequestStoreContent(std::optional<PlatformNetworkingOptions> options = {});
    /// While anybody has what this gives, stocks change. A catalogue from that time may not know it yet: the lower
    /// stocks count, until the service is asked again at the end.
    std::shared_ptr<void> DuringPurchase();
    StoreAnswer<PendingOrders> RequestPendingOrders();
    /// Takes the billing's.
    void UpdateLocalizedPrices();

private:
    /// The billing learnt from an earlier catalogue what is sold.
    Engine::Task<> LearnPrices(Engine::TaskSource<> learnt);
    /// The cache keeps those that the catalogue needs, also for the next one.
    void SetLocalizedPrices(const Engine::OrderedMap<std::string, LocalizedPrice>& prices);

    void AskAgainIfOutdated();
    void KeepLowerStocks(StoreContent& content) const;

    StoreParts& store;
    int purchasesUnderWay = 0, purchasesEnded = 0;
    bool isOutdated = false;
};

/// What the billing has to know of a catalogue.
std::vector<ProductConfiguration> ProductsForBilling(const StoreContent& catalogue);

}  // namespace Harrowen::Platform::Store
