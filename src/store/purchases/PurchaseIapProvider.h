#pragma once

#include <map>

#include "store/catalogue/StoreProvider.h"

namespace Harrowen::Store {

/// Makes real-money purchases: first announces the purchase to the metagame server, then starts the payment.
class PurchaseIapProvider final : public Engine::Object {
public:
    PurchaseIapProvider(IIap& iap, const StoreProvider& storeProvider);

    /// Buys a product and returns the paid order, which must still be claimed. Fails if another purchase is in
    /// progress. For a subscription, only another purchase of the same subscription matters.
    Engine::Task<MetagameReply<Models::IapOrder>> BuyProduct(std::shared_ptr<const Models::Product> product,
                                                             std::string placement);
    bool IsIapPendingInSession() const { return isIapPendingInSession; }
    Engine::Event<bool> OnIapPendingInSessionChanged;
    /// Raised for successful purchases that no call of BuyProduct is waiting for.
    Engine::Event<const Transaction&> PendingPurchaseSucceeded;

private:
    Engine::Task<MetagameReply<Models::IapOrder>> BuyOnce(std::shared_ptr<const Models::Product> product,
                                                          std::string placement);
    Engine::Task<Transaction> Completion(const std::string& sku);
    void SetIapPending(bool value);
    void OnPurchase(const Transaction& transaction);
    void ReportOffer(const std::string& productId, const Transaction& transaction) const;

    IIap& iap;
    const StoreProvider& storeProvider;
    bool isIapPendingInSession = false;
    /// Callers waiting for a purchase, by SKU. The billing service's answers contain no other id.
    std::map<std::string, Engine::TaskSource<Transaction>> buyCompletion;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Store
