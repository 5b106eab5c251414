#pragma once

#include "metagame/requests/MetagameRequestor.h"
#include "metagame/store/StoreAdapters.h"

namespace Stratolance {

/// Result of a real-money purchase: the delivered items, or an error.
struct StorePurchase {
    /// May be empty without an error: the purchase is paid, but its items only arrive later, at the latest with the
    /// next login.
    std::vector<StoreDeliveredItem> deliveredItems;
    std::optional<MetagameError> error;

    /// Returns true if the player cancelled the payment. Don't show an error in that case.
    bool WasDeclined() const;
    /// Returns the localization key of the error message.
    const char* FailureKey() const;
};

/// Fetches the store's catalogue and sells its real-money products.
class MetagameStoreRequestor final : public Engine::Object, private MetagameServices {
public:
    MetagameStoreRequestor(const MetagameServices& services, Harrowen::Store::IIap& iap);

    /// Returns the provider of the catalogue. MetagameRequestorCollection registers its login hook, which receives the
    /// first catalogue.
    Harrowen::Store::StoreProvider& Provider() { return storeProvider; }
    const Harrowen::Store::IIap& Iap() const { return iap; }

    /// Returns a product of the latest catalogue. Null if there is none with this SKU.
    std::shared_ptr<const Harrowen::Store::Models::Product> ProductWithSku(std::string_view sku) const {
        return storeProvider.GetStore().GetProductWithSku(sku);
    }
    /// Returns whether the phone's store has sent its prices.
    bool PricesLoaded() const { return pricesLoaded; }
    /// Returns the price as text, in the currency of the phone's store. Empty if that store doesn't know the product.
    std::string PriceOf(const Harrowen::Store::Models::Product& product) const;

    /// Fetches the catalogue into the purchasable items cache, unless the cached one is still valid. Returns an error
    /// if that failed. Without forceUpdate, it waits for a running request instead of sending another one.
    Engine::Task<std::optional<MetagameError>> GetStoreContent(bool forceUpdate = false);
    /// Starts a purchase. `placement` names the place in the game where it began, for analytics.
    Engine::Task<StorePurchase> BuyProduct(std::string productId, std::string placement);
    /// Returns whether the server sells this player the product with this SKU now. Ask it before a purchase that
    /// doesn't begin with BuyProduct. The server isn't asked about subscriptions, which players can always extend.
    Engine::Task<bool> CanBuy(std::string sku);
    /// Raised when an earlier payment has been completed. The items are already in the player's caches.
    Engine::Event<const std::vector<StoreDeliveredItem>&> PendingPurchaseSucceeded;

    /// Returns the quality and the contents of each lootbox among the items.
    static std::vector<std::pair<std::string, Reward>> GetLootboxes(const std::vector<StoreDeliveredItem>& items);
    static Reward SumStoreDeliveredItemsRewards(const std::vector<StoreDeliveredItem>& items);

private:
    /// Returns an approximate price for analytics. 0 if the SKU doesn't tell it.
    static float GetUsdPriceBySKU(std::string_view sku);
    Engine::Task<std::optional<MetagameError>> FetchStoreContent();
    std::vector<StoreDeliveredItem> HandleSuccessPurchase(const Harrowen::Store::Purchase& purchase,
                                                          const std::string& sku, bool subscription);
    /// If the product is a currency pack, marks the player's bonus for their first pack as used.
    void HandleFirstCurrencyPackPurchase(const std::string& sku);

    Harrowen::Store::IIap& iap;
    StoreWallet wallet;
    StoreItemDeliver deliverer;
    StoreAttemptPurchaseHooks hooks;
    Harrowen::Store::StoreProvider storeProvider;
    Harrowen::Store::AttemptPurchaseHandler purchaseHandler;
    /// The latest request for the catalogue.
    Engine::Task<std::optional<MetagameError>> fetching;
    bool pricesLoaded = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance
