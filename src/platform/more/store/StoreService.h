#pragma once

#include "platform/more/store/AttemptPurchaseProvider.h"

namespace Harrowen::Platform::Store {

/// The platform's store. What is under way when it ends goes no further: whoever waits hears NotInitialized, and what
/// was paid with real money is among the pending orders of the next one.
class StoreService final : public IStore, public Engine::Object {
public:
    /// Fills in the adapters that the parts' options lack.
    explicit StoreService(StoreParts parts);

    /// Gets the catalogue and starts the billing with it. May be tried again when it failed.
    Engine::Task<> Initialize();
    bool IsInitialized() const override { return isInitialized; }

    Engine::Task<StoreReply<StoreContent>> RequestStoreContent() override;
    const StoreContent& GetStoreContent() const override { return store.Cache.StoreContent; }
    Engine::Task<StoreReply<std::vector<Order>>> RequestPendingOrders() override;
    std::vector<Order> GetPendingOrders() const override;
    Engine::Task<StoreReply<std::vector<Order>>> ClaimPendingOrders() override;
    Engine::Task<StoreReply<Content>> Buy(PurchaseParams params) override;
    Engine::Task<StoreReply<Content>> Buy(Product offer, PurchaseParams params) override;

private:
    bool AssertInitialized() const;
    void Finish(const std::optional<Utilities::Error>& error);
    StoreAnswer<std::vector<Order>> AskForPendingOrders();
    StoreAnswer<std::vector<Order>> ClaimAll();

    StoreParts store;
    StoreProvider catalogue{store};
    ClaimProductOrderProvider claims{store};
    PurchaseProvider purchases{store, catalogue, claims};
    AttemptPurchaseProvider attempts{store, purchases};
    bool isInitialized = false, isInitializing = false;
};

}  // namespace Harrowen::Platform::Store
