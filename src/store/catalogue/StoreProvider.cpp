/*
 * Connects the metagame server's catalogue to the billing service. A login or GetStoreContent
 * replaces the catalogue as a whole and hands its SKUs to the billing service, whose events then
 * lead to PricesAvailable. Pending orders and dynamic offers are kept beside the catalogue and
 * come from later requests, not from the login. The requests are coroutines that change the
 * members only after a successful answer.
 */
#include "store/catalogue/StoreProvider.h"

#include <google/protobuf/empty.pb.h>

#include "libs/analytics/Analytics.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"
#include "protocol/platform/analytics/store_content_updated.pb.h"
#include "protocol/platform/store/authenticate_or_create_hook_response.pb.h"
#include "protocol/platform/store/get_pending_orders_response.pb.h"
#include "protocol/platform/store/get_store_content_response.pb.h"
#include "protocol/platform/store/purchase_intention.pb.h"

namespace Harrowen::Store {

using google::protobuf::Empty;

StoreProvider::StoreProvider(IMetagameRequestHandler& requestHandler, IIap& iap, std::shared_ptr<IapPayload> payload)
    : requestHandler(requestHandler), iap(iap), payload(std::move(payload)) {
    // The body needs this->iap, because plain iap would name the constructor's parameter, which
    // the lambda doesn't capture. Products can only be queried once the service is initialized, so
    // the first query starts here.
    subscriptions += iap.InitializedEvent.Subscribe([this](const IapEvent&) { this->iap.UpdateProducts(); });
    subscriptions += iap.ProductsUpdateEvent.Subscribe([this](const IapEvent&) { PricesAvailable(); });
    // The billing service requires handlers for all events, even for those that don't matter here.
    subscriptions += iap.ItemUpdateEvent.Subscribe([](const IapEvent&) {});
    subscriptions += iap.PurchaseEvent.Subscribe([](const Transaction&) {});
    subscriptions += iap.SubscriptionUpdateEvent.Subscribe([](const SubscriptionEvent&) {});
}

void StoreProvider::OnAuthenticateOrCreate(const Authentication::Player& player,
                                           const protos::v1::AuthenticateOrCreateHookResponse& reply) {
    (*payload)["playerId"] = player.id;
    // Creates a new object instead of changing the old one, so that holders of a shared pointer
    // keep a consistent catalogue. A reference from GetStore, however, doesn't keep the old
    // catalogue alive and must not be held across a login or GetStoreContent.
    store = std::make_shared<Models::StoreContent>(Models::ToModel(reply.store_content()));
    // On a later login the service is already running, so the payload and SKUs are replaced and
    // the products queried directly. On the first one, the handler of InitializedEvent makes that
    // query.
    if (iap.Initialized()) {
        iap.SetPayload(*payload);
        iap.SetProducts(store->consumableSkus, store->subscriptionSkus);
        iap.UpdateProducts();
    } else {
        iap.Initialize(store->consumableSkus, payload, store->subscriptionSkus);
    }
}

// The product is passed as a shared pointer by value, so the coroutine keeps it alive even if the
// catalogue is replaced meanwhile.
Engine::Task<std::optional<MetagameError>> StoreProvider::AnnouncePurchase(
    std::shared_ptr<const Models::Product> product) const {
    protos::v1::PurchaseIntention intention;
    intention.set_product_id(product->id);
    intention.set_sku(product->price.sku);
    // Nothing has changed yet, so a refusal doesn't need to restart the game. The player sees the error on the current
    // screen.
    const MetagameBase::RequestOptions options{.shouldHandleError = false};
    const auto accepted =
        co_await AskServer<Empty>(requestHandler, "metagame.storeHandler.intentToBuy", intention, options);
    co_return accepted.error;
}

// The pointer leads into dynamicOffers, so it is invalid after the next successful
// GetStoreContent. Use it at once or copy the offer.
const Models::DynamicOffer* StoreProvider::GetDynamicOfferForProduct(std::string_view productId) const {
    for (auto& offer : dynamicOffers) {
        if (offer.productId == productId) return &offer;
    }
    return nullptr;
}

Engine::Task<MetagameReply<std::shared_ptr<const Models::StoreContent>>> StoreProvider::GetStoreContent() {
    using Result = MetagameReply<std::shared_ptr<const Models::StoreContent>>;
    const auto reply = co_await AskServer<protos::v1::GetStoreContentResponse>(
        requestHandler, "metagame.storeHandler.getStoreContent", Empty());
    // Must come before the first assignment: this is what keeps the old data after a failure.
    if (!reply) co_return Result{{}, reply.error};
    store = std::make_shared<Models::StoreContent>(Models::ToModel(reply->store_content()));
    iap.SetProducts(store->consumableSkus, store->subscriptionSkus);
    pendingOrders = Models::ToModel(reply->pending_orders());
    dynamicOffers.clear();
    for (auto& offer : reply->dynamic_offers()) {
        dynamicOffers.push_back({offer.product_id(), offer.model_id(), offer.recommendation_id()});
    }
    catalog::modules::store::StoreContentUpdated event;
    for (auto& product : store->products) *event.add_product_ids() = product->id;
    Dravo::Analytics::SendEvent(event);
    // Raised last, so that handlers already find the new catalogue, orders and offers in this
    // object.
    StoreContentUpdated();
    co_return Result{store, {}};
}

Engine::Task<MetagameReply<std::vector<Models::IapOrder>>> StoreProvider::GetPendingOrders() {
    using Result = MetagameReply<std::vector<Models::IapOrder>>;
    const auto reply = co_await AskServer<protos::v1::GetPendingOrdersResponse>(
        requestHandler, "metagame.storeHandler.getPendingOrders", Empty());
    if (!reply) co_return Result{{}, reply.error};
    // Replaces the list instead of merging it, so orders that were claimed in the meantime
    // disappear. The catalogue and the offers stay, and StoreContentUpdated isn't raised.
    pendingOrders = Models::ToModel(reply->pending_orders());
    co_return Result{pendingOrders, {}};
}

}  // namespace Harrowen::Store
