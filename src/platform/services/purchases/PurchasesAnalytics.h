#pragma once

#include <functional>
#include <memory>

#include "engine/base/Uuid.h"
#include "platform/api/IAnalytics.h"
#include "platform/services/purchases/PurchaseTypes.h"

namespace Harrowen::Platform {

/// A purchase through a web checkout. It may end in a later run of the game.
struct BuyFlowAnalyticsData {
    std::string productId, purchaseLocation, localCurrency, price, transactionId, transactionDate, store;

    void Describe(Engine::Fields& fields);
    AnalyticsParameters Parameters() const;
};

/// Sends analytics events about the initialization of the purchases, and about every step of a web checkout. Purchases
/// through the device's store aren't reported here. Sends nothing once `analytics` has been destroyed.
class PurchasesAnalytics {
public:
    /// Returns the products, which contain the prices.
    using ProductsRetriever = std::function<std::vector<Product>()>;
    explicit PurchasesAnalytics(std::weak_ptr<IAnalytics> analytics, ProductsRetriever productsRetriever = {});

    void SendStartInitEvent();
    void SendSuccessInitEvent();
    void SendFailedInitEvent(const PurchaseError& error);
    /// Reports that `method` was called before the initialization.
    void SendNotInitEvent(const std::string& method);

    // Steps of a web checkout. Its product and price are stored by transaction id until it has succeeded or failed.

    void OnPurchaseStarted(const std::string& sku, const std::string& purchaseLocation,
                           const std::string& transactionId, StoreType store, const std::string& productId);
    void OnCheckoutUrlRequestFailed(const std::string& transactionId, const PurchaseError& error);
    /// The player has paid, but the payment isn't validated yet.
    void OnPaymentSucceeded(const std::string& sku, const std::string& transactionId, int64_t transactionTimestamp,
                            StoreType store);
    void OnPaymentFailed(const std::string& transactionId, const PurchaseError& error);
    void OnPurchaseCanceled(const std::string& transactionId);
    void OnPurchaseSucceeded(const std::string& transactionId);
    void OnPurchaseFailed(const std::string& transactionId, const PurchaseError& error);

private:
    AnalyticsParameters Finished() const;
    void Send(const std::string& step, const AnalyticsParameters& parameters) const;

    BuyFlowAnalyticsData& SetUp(const std::string& sku, const std::string& purchaseLocation,
                                const std::string& transactionId, StoreType store, const std::string& productId);
    void SendStep(const char* step, const std::string& transactionId, const PurchaseError* error = nullptr) const;
    void Forget(const std::string& transactionId);
    void Load();
    void Save() const;

    const std::weak_ptr<IAnalytics> analytics;
    std::string flowId;
    int64_t startTime = 0;  // Unix milliseconds
    ProductsRetriever productsRetriever;
    /// Unfinished purchases by transaction id.
    Engine::OrderedMap<std::string, BuyFlowAnalyticsData> buyFlowData;
};

}  // namespace Harrowen::Platform
