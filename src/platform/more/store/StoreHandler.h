#pragma once

#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/store/IStore.h"

namespace Harrowen::Platform::Store {

/// Sends the requests to the store service. Failures have the code "ResponseError", including answers that arrive after
/// another player has logged in.
class StoreHandler {
public:
    explicit StoreHandler(PlatformNetworking networking) : networking(std::move(networking)) {}

    template <class Value>
    using Answer = Engine::Task<StoreReply<Value>>;
    /// Null if the request was accepted.
    using Confirmation = Engine::Task<std::optional<Utilities::Error>>;

    static constexpr const char* ErrorCode = "ResponseError";
    static constexpr const char* AnotherPlayer = "Another player has logged in";

    /// Id of the player for whom requests are sent.
    std::string PlayerId() const { return networking.PlayerId(); }
    Answer<StoreContent> RequestStoreContent(std::optional<PlatformNetworkingOptions> options = {}) const;
    Answer<PendingOrders> RequestPendingOrders() const;
    /// Buys a product with in-game currency.
    Answer<Content> BuyProduct(const Product& product, const PurchaseParams& params) const;
    /// Announces a real-money purchase to the service. Call it before the player pays.
    Confirmation IntentToBuy(const Product& product, const std::string& sku) const;
    /// Confirms the delivery of a real-money purchase.
    Answer<Content> ClaimProductOrder(const IapOrder& order) const;

    // For StoreCheats
    Confirmation Subscribe(const std::string& sku) const;
    Confirmation RenewSubscription(const std::string& transactionId) const;
    Confirmation EndSubscription(const std::string& transactionId) const;
    Confirmation RestoreSubscription(const std::string& transactionId) const;

private:
    using Path = std::initializer_list<std::string_view>;
    Engine::Task<PlatformResponse> Get(Path path, std::optional<PlatformNetworkingOptions> options = {}) const;
    Engine::Task<PlatformResponse> Change(Path path, const Engine::Json& body, const char* method = "POST") const;

    const PlatformNetworking networking;
};

}  // namespace Harrowen::Platform::Store
