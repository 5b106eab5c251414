#pragma once

#include "engine/base/Uuid.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/store/IStore.h"

namespace Harrowen::Platform::Store {

/// Asks the store service. Failures have the code "ResponseError"; so has an answer that comes when another player has
/// logged in.
class StoreHandler {
public:
    explicit StoreHandler(PlatformNetworking networking) : networking(std::move(networking)) {}

    template <class Value>
    using Answer = Engine::Task<StoreReply<Value>>;
    /// None when it was accepted.
    using Confirmation = Engine::Task<std::optional<Utilities::Error>>;

    static constexpr const char* ErrorCode = "ResponseError";
    static constexpr const char* AnotherPlayer = "Another player has logged in";

    /// For whom it asks.
    std::string PlayerId() const { return networking.PlayerId(); }
    Answer<StoreContent> RequestStoreContent(std::optional<PlatformNetworkingOptions> options = {}) const;
    Answer<PendingOrders> RequestPendingOrders() const;
    /// For the game's currencies. With the same key it is the same purchase, however often it is asked.
    Answer<Content> BuyProduct(const Product& product, const PurchaseParams& params,
                               const std::string& key = Engine::NewUuid()) const;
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
    Engine::Task<PlatformResponse> Get(Path path, std::optional<PlatformNetworkingOptions> options = {}) const;
    Engine::Task<PlatformResponse> Change(Path path, const Engine::Json& body, const char* method = "POST",
                                          const std::string& key = Engine::NewUuid()) const;

    const PlatformNetworking networking;
};

}  // namespace Harrowen::Platform::Store
