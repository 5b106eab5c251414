#pragma once

#include "store/catalogue/StoreContent.h"
#include "store/purchases/AskServer.h"
#include "store/purchases/IIap.h"

namespace Harrowen::Authentication {
struct Player;
}
namespace protos::v1 {
class AuthenticateOrCreateHookResponse;
class DynamicOffer;
}  // namespace protos::v1

namespace Harrowen::Store {

/// Holds the store's catalogue and the orders that must still be claimed. Passes the ids of the real-money products to
/// the billing service.
class StoreProvider final : public Engine::Object {
public:
    StoreProvider(IMetagameRequestHandler& requestHandler, IIap& iap, std::shared_ptr<IapPayload> payload);

    /// Called after each login: stores the catalogue that came with it and starts the billing service.
    void OnAuthenticateOrCreate(const Authentication::Player& player,
                                const protos::v1::AuthenticateOrCreateHookResponse& reply);

    const Models::StoreContent& GetStore() const { return *store; }
    /// Returns null if there is no such product.
    std::shared_ptr<const Models::Product> GetProduct(std::string_view productId) const {
        return store->GetProduct(productId);
    }
    /// Announces a real-money purchase to the server. Returns the server's error if the player can't buy the product.
    Engine::Task<std::optional<MetagameError>> AnnouncePurchase(std::shared_ptr<const Models::Product> product) const;
    /// Returns the paid orders that must still be claimed, as of the last answer from the server.
    const std::vector<Models::IapOrder>& PendingOrders() const { return pendingOrders; }
    /// Returns null if the server didn't choose this product for the player.
    const Models::DynamicOffer* GetDynamicOfferForProduct(std::string_view productId) const;

    // These functions fetch new data from the server. If that fails, the old data stays.

    Engine::Task<MetagameReply<std::shared_ptr<const Models::StoreContent>>> GetStoreContent();
    Engine::Task<MetagameReply<std::vector<Models::IapOrder>>> GetPendingOrders();

    /// Raised when the billing service has reported its prices, even if it sells nothing.
    Engine::Event<> PricesAvailable;
    /// Raised when GetStoreContent has received a new catalogue and new pending orders.
    Engine::Event<> StoreContentUpdated;

private:
    IMetagameRequestHandler& requestHandler;
    IIap& iap;
    std::shared_ptr<IapPayload> payload;
    std::shared_ptr<const Models::StoreContent> store = std::make_shared<Models::StoreContent>();
    std::vector<Models::IapOrder> pendingOrders;
    std::vector<Models::DynamicOffer> dynamicOffers;
    Engine::Subscriptions subscriptions;
};

}  // namespace Harrowen::Store
