#pragma once

#include "platform/services/purchases/ExternalPurchases.h"
#include "platform/services/purchases/PurchasesAnalytics.h"
#include "platform/services/purchases/PurchasesAndroidBinding.h"
#include "platform/services/purchases/PurchasesData.h"

namespace Harrowen::Platform {

/// Sells for real money: tells products and prices, buys and restores. Whoever has to hear how a purchase ends, also
/// when the platform has ended, keeps this object until then. Main thread only.
class Purchases : public Engine::Object {
public:
    /// Without a way to the services only the device sells.
    Purchases(PurchasesIdentity identity, const PlatformLogger& logger,
              std::optional<PlatformNetworking> networking = {});

    /// Buying works from now on, the rest once this has ended without an error.
    Engine::Task<std::optional<PurchaseError>> Initialize(PurchasesOptions options);
    bool IsInitialized() const { return isInitialized; }
    /// The store has told its products; they are in GetProductsList.
    Engine::Event<> ProductsLoaded;
    /// Another one sells from now on. Who waits for an answer gets an error.
    void End();
    void SetPlayer(PurchasesIdentity value);

    /// One at a time. The subscription to replace may be empty. A web checkout ends when its page is open: what is paid
    /// there comes as PaymentSucceeded.
    Engine::Task<PurchasesReply<Purchase>> Buy(PurchaseParams params, std::string replacedSku = {});
    /// What the player owns.
    Engine::Task<PurchasesReply<std::vector<Purchase>>> RestorePurchases();

    /// Until the store has answered, those of the last run.
    std::vector<Product> GetProductsList() const;
    Engine::Task<PurchasesReply<LoadedProducts>> RequestProducts();
    Engine::Task<PurchasesReply<LoadedProducts>> RequestProducts(std::vector<ProductConfiguration> products);
    std::string GetCountryCode() const { return binding.GetCountryCode(); }
    std::string GetStoreUrl() const { return binding.GetStoreUrl(); }

    /// Purchases that nobody waits for. Whoever subscribes first also hears those that came before.
    class Reports {
    public:
        Engine::Subscription Subscribe(std::function<void(const Purchase&)> handler);
        /// Hears the same, before the others, and leaves what came before to whoever subscribes.
        Engine::Subscription Watch(std::function<void(const Purchase&)> handler);
        void Raise(const Purchase& purchase);
        const std::vector<Purchase>& Unheard() const { return unheard; }

    private:
        Engine::Event<const Purchase&> watched, event;
        std::vector<Purchase> unheard;
    };
    Reports PendingPurchaseSucceeded;
    /// Paid on a web page, or confirmed by the store.
    Reports PaymentSucceeded;

private:
    PurchaseMetadata PayloadOf(const PurchaseParams& params) const;
    LoadedProducts Loaded(std::vector<std::string> unavailable);
    PurchaseError Report(PurchaseError error) const;

    PurchasesIdentity identity;
    const PlatformLogger logger;
    PurchasesAnalytics analytics{[this] { return GetProductsList(); }};
    PurchasesAndroidBinding binding;
    const std::optional<PlatformNetworking> networking;
    StripePurchases stripe;
    AghanimPurchases aghanim;
    Engine::OrderedMap<std::string, ProductType> productTypes;
    std::shared_ptr<PurchaseMetadata> defaultCustomMetadata = std::make_shared<PurchaseMetadata>();
    bool isInitialized = false, isProcessingPurchase = false, hasEnded = false;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Platform
