#pragma once

#include <map>

#include "store/catalogue/StoreProvider.h"

namespace Harrowen::Store {

/// Buys products with real money: first the metagame server hears of it, then the billing asks the player.
class PurchaseIapProvider final : public Engine::Object {
public:
    PurchaseIapProvider(IIap& iap, IMetagameRequestHandler& requestHandler, const StoreProvider& storeProvider);

    /// The order that was paid and is to be claimed. Only one purchase at a time, but for subscriptions.
    Engine::Task<MetagameReply<Models::IapOrder>> BuyProduct(std::shared_ptr<const Models::Product> product,
                                                             std::string placement);
    bool IsIapPendingInSession() const { return isIapPendingInSession; }
    Engine::Event<bool> OnIapPendingInSessionChanged;
    /// A purchase that nobody here waits for.
    Engine::Event<const Transaction&> PendingPurchaseSucceeded;

private:
    Engine::Task<MetagameReply<Models::IapOrder>> BuyOnce(std::shared_ptr<const Models::Product> product,
                                                          std::string placement);
    Engine::Task<Transaction> Completion(const std::string& sku);
    void SetIapPending(bool value);
    void OnPurchase(const Transaction& transaction);
    void ReportOffer(const std::string& productId, const Transaction& transaction) const;

    IIap& iap;
    IMetagameRequestHandler& requestHandler;
    const StoreProvider& storeProvider;
    bool isIapPendingInSession = false;
    /// By SKU: the billing doesn't say more about whom it answers.
    std::map<std::string, Engine::TaskSource<Transaction>> buyCompletion;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Store
