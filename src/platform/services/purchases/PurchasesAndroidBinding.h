#pragma once

#include "engine/base/Event.h"
#include "engine/device/Device.h"
#include "engine/world/Ref.h"
#include "engine/world/Task.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/purchases/PurchaseTypes.h"

namespace Harrowen::Platform {

/// Calls the device's billing service. Its answers arrive later, as messages to an entity, which passes them on to the
/// binding that was created last.
class PurchasesAndroidBinding : public Engine::Object {
public:
    PurchasesAndroidBinding(std::string deviceId, PlatformLogger logger);

    /// Returns an error if the device can't sell anything.
    Engine::Task<std::optional<PurchaseError>> Initialize(const PurchasesOptions& options,
                                                          const std::vector<std::string>& enabledServices);
    void SetPlayerId(const std::string& playerId);
    void SetPayload(const PurchaseMetadata& payload);

    // Only one purchase at a time

    Engine::Task<PurchasesReply<Purchase>> BuyProduct(const PurchaseParams& params);
    Engine::Task<PurchasesReply<Purchase>> BuySubscription(const PurchaseParams& params,
                                                           const std::string& replacedSku);
    /// Ends the running purchase with an error. If the store still reports it later, PendingPurchaseSucceeded is
    /// raised.
    void AbandonPurchase(const PurchaseError& reason) { FinishPurchase({{}, reason}); }

    Engine::Task<PurchasesReply<std::vector<Purchase>>> RestorePurchases();
    /// Returns the products as text for BillingTexts::ParseProductList().
    std::string GetProductsList() const;
    /// Returns the SKUs that the store doesn't sell.
    Engine::Task<PurchasesReply<std::vector<std::string>>> RequestProducts();
    Engine::Task<PurchasesReply<std::vector<std::string>>> RequestProducts(
        const std::vector<ProductConfiguration>& products);
    std::string GetCountryCode() const;
    std::string GetStoreUrl() const;

    /// Raised for a successful purchase that BuyProduct() and BuySubscription() aren't waiting for.
    Engine::Event<const Purchase&> PendingPurchaseSucceeded;
    Engine::Event<const Purchase&> PaymentOk;

    /// Completes all waiting operations with an error.
    void Abandon(const PurchaseError& reason);
    /// Handles a message from the device's billing service.
    void OnMessage(std::string_view name, const std::string& text);

private:
    bool HasBilling() const;
    Engine::Json Call(const char* method, const std::vector<Engine::Json>& arguments = {}) const;
    Engine::Task<PurchasesReply<Purchase>> StartPurchase(const char* method, const std::string& sku,
                                                         const std::vector<Engine::Json>& arguments);
    void FinishPurchase(PurchasesReply<Purchase> reply);
    void OnPurchaseSuccess(const std::string& text);
    void OnPurchasesRestoreFinished(const std::string& text);

    using InitializeSource = Engine::TaskSource<std::optional<PurchaseError>>;
    using PurchaseSource = Engine::TaskSource<PurchasesReply<Purchase>>;
    using RestoreSource = Engine::TaskSource<PurchasesReply<std::vector<Purchase>>>;
    using ProductsSource = Engine::TaskSource<PurchasesReply<std::vector<std::string>>>;

    std::string billingClass, deviceId;
    const PlatformLogger logger;
    StoreType store = StoreType::Native;
    std::string currentPurchaseSku;
    std::optional<PurchaseSource> purchase;
    // One message from the billing service completes all operations of its kind
    std::vector<InitializeSource> initializations;
    std::vector<RestoreSource> restores;
    std::vector<ProductsSource> productRequests;
};

}  // namespace Harrowen::Platform
