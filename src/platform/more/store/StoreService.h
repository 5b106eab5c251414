#pragma once

#include "platform/more/store/AttemptPurchaseProvider.h"

namespace Harrowen::Platform::Store {

/// The platform's store. If it is destroyed during a request, the request fails with NotInitialized. Purchases that
/// were already paid for with real money are then among the pending orders of the next run.
class StoreService final : public IStore, public Engine::Object {
public:
    /// Replaces adapters that are missing in the options by those in NullAdapters.h.
    explicit StoreService(StoreParts parts);

    /// Requests the catalogue and starts the billing service. StoreInitialized is called once, when both have answered.
    /// Can be called again after a failure.
    Engine::Task<> Initialize();
    /// Initializes the store, or requests the catalogue again if it is initialized already. Call it after each login,
    /// because the catalogue depends on the player.
    void InitializeOrUpdate();
    bool IsInitialized() const override { return isInitialized; }

    Engine::Task<StoreReply<StoreContent>> RequestStoreContent() override;
    const StoreContent& GetStoreContent() const override;
    Engine::Task<StoreReply<std::vector<Order>>> RequestPendingOrders() override;
    std::vector<Order> GetPendingOrders() const override;
    Engine::Task<StoreReply<std::vector<Order>>> ClaimPendingOrders() override;
    Engine::Task<StoreReply<Content>> Buy(PurchaseParams params) override;
    Engine::Task<StoreReply<Content>> Buy(Product offer, PurchaseParams params) override;

private:
    bool AssertInitialized() const;
    /// Returns what prevents the store from selling everything.
    Engine::Task<std::optional<Utilities::Error>> Open();
    StoreAnswer<std::vector<Order>> AskForPendingOrders();
    StoreAnswer<std::vector<Order>> ClaimAll();

    StoreParts store;
    StoreProvider catalogue{store};
    ClaimProductOrderProvider claims{store};
    PurchaseProvider purchases{store, catalogue, claims};
    AttemptPurchaseProvider attempts{store, purchases};
    bool isInitialized = false, isInitializing = false;
    /// True if InitializeOrUpdate was called while the store was being initialized.
    bool mustUpdate = false;
};

}  // namespace Harrowen::Platform::Store
