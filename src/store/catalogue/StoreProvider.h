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

/// Keeps the store's catalogue and what waits to be claimed, and tells the billing what is sold.
class StoreProvider final : public Engine::Object {
public:
    StoreProvider(IMetagameRequestHandler& requestHandler, IIap& iap, std::shared_ptr<IapPayload> payload);

    /// The login's hook: brings the catalogue and starts the billing.
    void OnAuthenticateOrCreate(const Authentication::Player& player,
                                const protos::v1::AuthenticateOrCreateHookResponse& reply);

    const Models::StoreContent& GetStore() const { return *store; }
    /// Null for an unknown id.
    std::shared_ptr<const Models::Product> GetProduct(std::string_view productId) const {
        return store->GetProduct(productId);
    }
    const std::vector<Models::IapOrder>& PendingOrders() const { return pendingOrders; }
    /// Null when the product was not picked for this player.
    const Models::DynamicOffer* GetDynamicOfferForProduct(std::string_view productId) const;

    // From the server. A failure leaves everything as it was.

    Engine::Task<MetagameReply<std::shared_ptr<const Models::StoreContent>>> GetStoreContent();
    Engine::Task<MetagameReply<std::vector<Models::IapOrder>>> GetPendingOrders();

    /// The billing has told its prices; raised even when it sells nothing.
    Engine::Event<> PricesAvailable;
    /// With new pending orders.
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
