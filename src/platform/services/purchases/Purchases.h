#pragma once

#include "platform/services/purchases/ExternalPurchases.h"
#include "platform/services/purchases/PurchasesAnalytics.h"
#include "platform/services/purchases/PurchasesAndroidBinding.h"
#include "platform/services/purchases/PurchasesData.h"

namespace Harrowen::Platform {

/// Sells products for real money, provides their prices, and restores earlier purchases. If a purchase is still running
/// when the platform is destroyed, keep this object alive to learn the result. Main thread only.
class Purchases : public Engine::Object {
public:
    /// Without `networking`, only the device's store can be used.
    Purchases(PurchasesIdentity identity, const PlatformLogger& logger,
              std::optional<PlatformNetworking> networking = {}, std::weak_ptr<IAnalytics> analytics = {});

    /// Initializes the stores and loads the products. Buy() can be called before this completes, but RestorePurchases()
    /// fails until then. enabledServices names the platform services that sell through this object, such as "store".
    /// Google's store receives them; Flexion's doesn't.
    Engine::Task<std::optional<PurchaseError>> Initialize(PurchasesOptions options,
                                                          std::vector<std::string> enabledServices = {});
    bool IsInitialized() const { return isInitialized; }
    /// Raised when the store has loaded its products. GetProductsList() then returns them.
    Engine::Event<> ProductsLoaded;
    /// Completes all waiting operations with an error. Call this before another Purchases object is used.
    void End();
    void SetPlayer(PurchasesIdentity value);

    /// Only one purchase at a time. replacedSku is the subscription to replace; it may be empty. With a web checkout,
    /// this completes when the page is open, and PaymentSucceeded reports the payment.
    Engine::Task<PurchasesReply<Purchase>> Buy(PurchaseParams params, std::string replacedSku = {});
    /// Returns everything that the player owns.
    Engine::Task<PurchasesReply<std::vector<Purchase>>> RestorePurchases();

    /// Returns the store's products. Until the store has answered, returns those of the previous run of the game.
    std::vector<Product> GetProductsList() const;
    Engine::Task<PurchasesReply<LoadedProducts>> RequestProducts();
    Engine::Task<PurchasesReply<LoadedProducts>> RequestProducts(std::vector<ProductConfiguration> products);
    std::string GetCountryCode() const { return binding.GetCountryCode(); }
    std::string GetStoreUrl() const { return binding.GetStoreUrl(); }

    /// Reports purchases that no caller waits for. The first subscriber also receives those that were reported before.
    class Reports {
    public:
        Engine::Subscription Subscribe(std::function<void(const Purchase&)> handler);
        /// Like Subscribe, but this handler is called first, and the earlier reports are also kept for the first
        /// subscriber.
        Engine::Subscription Watch(std::function<void(const Purchase&)> handler);
        void Raise(const Purchase& purchase);
        const std::vector<Purchase>& Unheard() const { return unheard; }

    private:
        Engine::Event<const Purchase&> watched, event;
        std::vector<Purchase> unheard;
    };
    Reports PendingPurchaseSucceeded;
    /// Purchases that were paid on a web page, or confirmed by the store.
    Reports PaymentSucceeded;

private:
    PurchaseMetadata PayloadOf(const PurchaseParams& params) const;
    LoadedProducts Loaded(std::vector<std::string> unavailable);
    PurchaseError Report(PurchaseError error) const;

    PurchasesIdentity identity;
    const PlatformLogger logger, payloadLogger;
    PurchasesAnalytics analytics;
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
