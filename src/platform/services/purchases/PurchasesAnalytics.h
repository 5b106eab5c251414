#pragma once

#include <functional>

#include "engine/base/Uuid.h"
#include "libs/analytics/Analytics.h"
#include "platform/services/purchases/PurchaseTypes.h"

namespace Harrowen::Platform {

/// One purchase in a web checkout, which may end in a later run of the game.
struct BuyFlowAnalyticsData {
    std::string productId, purchaseLocation, localCurrency, price, transactionId, transactionDate, store;

    void Describe(Engine::Fields& fields);
    Dravo::AnalyticsParameters Parameters() const;
};

/// Reports how the start of the purchases goes, and every step of a web checkout. Those of the device's store are
/// reported by others.
class PurchasesAnalytics {
public:
    /// Knows the prices.
    using ProductsRetriever = std::function<std::vector<Product>()>;
    explicit PurchasesAnalytics(ProductsRetriever productsRetriever = {});

    void SendStartInitEvent();
    void SendSuccessInitEvent();
    void SendFailedInitEvent(const PurchaseError& error);
    /// An operation that needs what was never started.
    void SendNotInitEvent(const std::string& method);

    // Web checkouts, by transaction. Its product and price are remembered until it has succeeded or failed

    void OnPurchaseStarted(const std::string& sku, const std::string& purchaseLocation,
                           const std::string& transactionId, StoreType store, const std::string& productId);
    void OnCheckoutUrlRequestFailed(const std::string& transactionId, const PurchaseError& error);
    /// Paid, but nobody has checked it yet.
    void OnPaymentSucceeded(const std::string& sku, const std::string& transactionId, int64_t transactionTimestamp,
                            StoreType store);
    void OnPaymentFailed(const std::string& transactionId, const PurchaseError& error);
    void OnPurchaseCanceled(const std::string& transactionId);
    void OnPurchaseSucceeded(const std::string& transactionId);
    void OnPurchaseFailed(const std::string& transactionId, const PurchaseError& error);

private:
    Dravo::AnalyticsParameters Finished() const;

    BuyFlowAnalyticsData& SetUp(const std::string& sku, const std::string& purchaseLocation,
                                const std::string& transactionId, StoreType store, const std::string& productId);
    void SendStep(const char* step, const std::string& transactionId, const PurchaseError* error = nullptr) const;
    void Forget(const std::string& transactionId);
    void Load();
    void Save() const;

    std::string flowId;
    int64_t startTime = 0;  // Unix milliseconds
    ProductsRetriever productsRetriever;
    /// By transaction id.
    Engine::OrderedMap<std::string, BuyFlowAnalyticsData> buyFlowData;
};

}  // namespace Harrowen::Platform
