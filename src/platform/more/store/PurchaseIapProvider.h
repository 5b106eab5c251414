#pragma once

#include "engine/world/Ref.h"
#include "platform/more/store/StoreParts.h"

namespace Harrowen::Platform::Store {

/// Sells one product at a time for real money. Announces the purchase to the store service first, then lets the billing
/// service ask the player for payment.
class PurchaseIapProvider : public Engine::Object {
public:
    explicit PurchaseIapProvider(StoreParts& store);
    ~PurchaseIapProvider() override;

    /// Returns the paid order, which the caller must deliver and claim.
    StoreAnswer<IapOrder> BuyProduct(Product product, PurchaseParams params);
    bool IsIapPendingInSession() const { return isIapPendingInSession; }
    Engine::Event<bool> OnIapPendingInSessionChanged;

private:
    StoreAnswer<IapOrder> BuyOnce(Product product, PurchaseParams params);
    PurchaseMetadata GenerateCustomPayload(const Product& product, const PurchaseParams& params) const;
    StoreAnswer<IapOrder> TriggerInAppPurchase(Product product, PurchaseParams params);
    Engine::Task<> AskBilling(IapOrder order, Platform::PurchaseParams params);
    /// Also called for purchases that this class didn't start.
    void IapOnPurchaseEvent(const Purchase& purchase);
    void SetIapPending(bool value);

    StoreParts& store;
    bool isIapPendingInSession = false;
    /// The purchase that the player is asked to pay for, and the task that waits for it.
    struct Completion {
        IapOrder Order;
        Engine::TaskSource<StoreReply<IapOrder>> Source;
    };
    std::optional<Completion> buyCompletion;
    Engine::Subscription pendingPurchases;
};

}  // namespace Harrowen::Platform::Store
