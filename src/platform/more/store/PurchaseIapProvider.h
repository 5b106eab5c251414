#pragma once

#include "engine/world/Ref.h"
#include "platform/more/store/StoreParts.h"

namespace Harrowen::Platform::Store {

/// Has the player pay with real money, one product at a time: first the store service hears of it, then the billing
/// asks him.
class PurchaseIapProvider : public Engine::Object {
public:
    explicit PurchaseIapProvider(StoreParts& store);

    /// The order that was paid and is to be delivered and claimed.
    StoreAnswer<IapOrder> BuyProduct(Product product, PurchaseParams params);
    bool IsIapPendingInSession() const { return isIapPendingInSession; }
    Engine::Event<bool> OnIapPendingInSessionChanged;

private:
    StoreAnswer<IapOrder> BuyOnce(Product product, PurchaseParams params);
    PurchaseMetadata GenerateCustomPayload(const Product& product, const PurchaseParams& params) const;
    StoreAnswer<IapOrder> TriggerInAppPurchase(Product product, PurchaseParams params);
    Engine::Task<> AskBilling(IapOrder order, Platform::PurchaseParams params);
    /// Also tells of purchases that nobody here asked for.
    void IapOnPurchaseEvent(const Purchase& purchase);
    void SetIapPending(bool value);

    StoreParts& store;
    bool isIapPendingInSession = false;
    /// What the billing asks the player for, and who waits for it.
    struct Completion {
        IapOrder Order;
        Engine::TaskSource<StoreReply<IapOrder>> Source;
    };
    std::optional<Completion> buyCompletion;
    Engine::Subscription pendingPurchases;
};

}  // namespace Harrowen::Platform::Store
