#pragma once

#include <memory>

#include "platform/api/Error.h"
#include "platform/api/IAnalytics.h"
#include "platform/more/store/StoreContent.h"

namespace Harrowen::Platform::Store {

/// Sends analytics events about each step of a purchase. Does nothing once `analytics` was destroyed. Use it only on
/// the main thread.
class StoreAnalytics {
public:
    explicit StoreAnalytics(std::weak_ptr<IAnalytics> analytics) : analytics(std::move(analytics)) {}

    void StoreContentUpdated(const StoreContent& content) const;

    /// One attempt of the player to buy a product, including conversions and additional purchases.
    struct Attempt {
        std::string ProductId, PurchaseId;
        /// Place in the game where the attempt started.
        std::string Placement;
    };
    void BuyProductAttempted(const Attempt& attempt) const;
    /// supplementaryIapProductId is the real-money product that the player bought to get missing currencies. Empty if
    /// they didn't need one.
    void BuyProductSucceeded(const Attempt& attempt, bool convertedCurrencies,
                             const std::string& supplementaryIapProductId) const;
    void BuyProductFailed(const Attempt& attempt, const std::string& reason) const;

    struct Purchase {
        std::string ProductId, PurchaseId, Sku, TransactionId;
        Store::Content Content;
        /// Only the first currency is reported.
        CurrencyAmounts CurrencyCost;
        double SkuReferencePrice = 0;
    };
    void PurchaseInfo(const Purchase& purchase) const;

    // Real-money purchases
    struct Iap {
        std::string ProductId, Sku;
    };
    void BuyProductStarted(const Iap& iap, const std::string& placement) const;
    void ConcurrentIapNotAllowed(const Iap& iap) const;
    void CreateIntentionToBuySucceeded(const Iap& iap) const;
    void CreateIntentionToBuyFailed(const Iap& iap, const Utilities::Error& error) const;
    void IapStarted(const Iap& iap, const std::string& placement) const;
    void IapSucceeded(const Iap& iap, const std::string& transactionId) const;
    void IapFailed(const Iap& iap, const std::string& transactionId, const Utilities::Error& error) const;
    void ClaimProductOrderStarted(const IapOrder& order) const;
    void ClaimProductOrderSucceeded(const IapOrder& order) const;
    void ClaimProductOrderFailed(const IapOrder& order, const Utilities::Error& error) const;

    // The billing service
    void InitializeIap(const std::vector<std::string>& skus) const;
    void IapInitializationSucceeded() const;
    void IapInitializationFailed(const Utilities::Error& error) const;

private:
    void Send(const google::protobuf::Message& event) const;

    const std::weak_ptr<IAnalytics> analytics;
};

}  // namespace Harrowen::Platform::Store
