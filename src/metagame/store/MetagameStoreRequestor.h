#pragma once

#include "metagame/requests/MetagameRequestor.h"
#include "metagame/store/StoreAdapters.h"

namespace Stratolance {

/// What a purchase with real money brought; exactly one of the two counts.
struct StorePurchase {
    /// None without an error: it is paid, but the client can't read what it brought until the next login.
    std::vector<StoreDeliveredItem> deliveredItems;
    std::optional<MetagameError> error;

    /// The player has said no when he was to pay. He needs no message about that.
    bool WasDeclined() const;
    /// Of the text that tells the player about the error.
    const char* FailureKey() const;
};

/// The shop: fetches its catalogue and sells for real money.
class MetagameStoreRequestor final : public Engine::Object, private MetagameServices {
public:
    MetagameStoreRequestor(const MetagameServices& services, Harrowen::Store::IIap& iap);

    /// Its login hook brings the first catalogue.
    Harrowen::Store::StoreProvider& Provider() { return storeProvider; }
    const Harrowen::Store::IIap& Iap() const { return iap; }

    /// Whether the billing has told the prices.
    bool PricesLoaded() const { return pricesLoaded; }
    /// As the billing tells it, else as the server does; empty for a product without.
    std::string PriceOf(const Harrowen::Store::Models::Product& product) const;

    /// Without an error the cache of purchasable items is up to date.
    Engine::Task<std::optional<MetagameError>> GetStoreContent(bool forceUpdate = false);
    /// The placement is where in the game it began.
    Engine::Task<StorePurchase> BuyProduct(std::string productId, std::string placement);
    /// What was paid for earlier has come. The player has it already.
    Engine::Event<const std::vector<StoreDeliveredItem>&> PendingPurchaseSucceeded;

    /// Quality ids and what was in the boxes.
    static std::vector<std::pair<std::string, Reward>> GetLootboxes(const std::vector<StoreDeliveredItem>& items);
    static Reward SumStoreDeliveredItemsRewards(const std::vector<StoreDeliveredItem>& items);
    /// 0 for a SKU that doesn't tell.
    static float GetUsdPriceBySKU(std::string_view sku);

private:
    std::vector<StoreDeliveredItem> HandleSuccessPurchase(const Harrowen::Store::Purchase& purchase,
                                                          const std::string& sku, bool subscription);
    /// Uses up the bonus on the first pack of a currency, which the server has given with it.
    void HandleFirstCurrencyPackPurchase(const std::string& sku);

    Harrowen::Store::IIap& iap;
    StoreWallet wallet;
    StoreItemDeliver deliverer;
    StoreAttemptPurchaseHooks hooks;
    Harrowen::Store::StoreProvider storeProvider;
    Harrowen::Store::AttemptPurchaseHandler purchaseHandler;
    bool pricesLoaded = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
