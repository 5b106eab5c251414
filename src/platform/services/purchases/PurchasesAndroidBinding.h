#pragma once

#include "engine/base/Event.h"
#include "engine/device/Device.h"
#include "engine/world/Ref.h"
#include "engine/world/Task.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/services/purchases/PurchaseTypes.h"

namespace Harrowen::Platform {

/// The way to the device's billing. It answers later, with messages to an entity; those reach the binding made last.
class PurchasesAndroidBinding : public Engine::Object {
public:
    PurchasesAndroidBinding(std::string deviceId, PlatformLogger logger);

    /// An error when the device can't sell.
    Engine::Task<std::optional<PurchaseError>> Initialize(const PurchasesOptions& options);
    void SetPlayerId(const std::string& playerId);
    void SetPayload(const PurchaseMetadata& payload);

    // One at a time

    Engine::Task<PurchasesReply<Purchase>> BuyProduct(const PurchaseParams& params);
    Engine::Task<PurchasesReply<Purchase>> BuySubscription(const PurchaseParams& params,
                                                           const std::string& replacedSku);
    /// Refuses the one that is running. What the store still reports of it comes as a pending purchase.
    void AbandonPurchase(const PurchaseError& reason) { FinishPurchase({{}, reason}); }

    Engine::Task<PurchasesReply<std::vector<Purchase>>> RestorePurchases();
    /// In the form of BillingTexts.
    std::string GetProductsList() const;
    /// Gives the SKUs that aren't sold.
    Engine::Task<PurchasesReply<std::vector<std::string>>> RequestProducts();
    Engine::Task<PurchasesReply<std::vector<std::string>>> RequestProducts(
        const std::vector<ProductConfiguration>& products);
    std::string GetCountryCode() const;
    std::string GetStoreUrl() const;

    /// Another purchase than the one that is running.
    Engine::Event<const Purchase&> PendingPurchaseSucceeded;
    Engine::Event<const Purchase&> PaymentOk;

    /// Refuses everything that waits for an answer.
    void Abandon(const PurchaseError& reason);
    /// What the billing tells.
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
    // Each message answers all of them
    std::vector<InitializeSource> initializations;
    std::vector<RestoreSource> restores;
    std::vector<ProductsSource> productRequests;
};

}  // namespace Harrowen::Platform
