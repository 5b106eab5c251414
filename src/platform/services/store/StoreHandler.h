#pragma once

#include "platform/core/networking/PlatformNetworking.h"
#include "platform/services/store/IStore.h"

namespace Harrowen::Platform::Store {

/// Asks the store service. Failures have the code "ResponseError".
class StoreHandler {
public:
    explicit StoreHandler(PlatformNetworking networking) : networking(std::move(networking)) {}

    template <class Value>
    using Answer = Engine::Task<StoreReply<Value>>;
    /// None when it was accepted.
    using Confirmation = Engine::Task<std::optional<Utilities::Error>>;

    Answer<StoreContent> RequestStoreContent(std::optional<PlatformNetworkingOptions> options = {}) const;
    Answer<PendingOrders> RequestPendingOrders() const;
    /// For the game's currencies.
    Answer<Content> BuyProduct(const Product& product, const PurchaseParams& params) const;
    /// Before it is bought for real money.
    Confirmation IntentToBuy(const Product& product, const std::string& sku) const;
    /// After it was.
    Answer<Content> ClaimProductOrder(const IapOrder& order) const;

    // For StoreCheats
    Confirmation Subscribe(const std::string& sku) const;
    Confirmation RenewSubscription(const std::string& transactionId) const;
    Confirmation EndSubscription(const std::string& transactionId) const;
    Confirmation RestoreSubscription(const std::string& transactionId) const;

private:
    using Path = std::initializer_list<std::string_view>;
    Engine::Task<PlatformResponse> Change(Path path, const Engine::Json& body, const char* method = "POST") const;

    const PlatformNetworking networking;
};

}  // namespace Harrowen::Platform::Store
