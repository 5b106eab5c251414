/*
 * Gives the content of paid orders to the game and confirms the orders to the store service.
 * ClaimProductOrder decides whether an earlier claim can be reused. Otherwise ClaimOnce delivers
 * if asked, calls the service and turns its answer into content or an error. The records delivered
 * and claims keep an order with a transaction id from being given or confirmed again after it
 * succeeded.
 */
#include "platform/more/store/ClaimProductOrderProvider.h"

namespace Harrowen::Platform::Store {
namespace {

/// Creates an error that contains the details of the order for the studio's support team.
Utilities::Error DeliveryError(const char* code, const char* message, const std::string& reason,
                               const std::string& internalCode, const IapOrder& order) {
    Utilities::Error error{code, message, {{"Message", reason}, {"InternalCode", internalCode}}};
    error.Metadata["SKU"] = order.Sku;
    error.Metadata["ProductID"] = order.ProductId;
    // Purchases with game currency have neither id, so the details leave both out instead of
    // showing empty entries.
    if (!order.TransactionId.empty()) error.Metadata["TransactionID"] = order.TransactionId;
    if (!order.Id.empty()) error.Metadata["OrderID"] = order.Id;
    if (order.Content) error.Metadata["Content"] = Engine::ToJsonText(*order.Content);
    return error;
}

}  // namespace

Utilities::Error DeliveryError(const char* message, const std::exception& exception, const IapOrder& order) {
    // A game exception "bag full" gives code 500 with "bag full" as both Message and
    // ExceptionMessage, and an empty InternalCode.
    Utilities::Error error = DeliveryError("500", message, exception.what(), "", order);
    error.Metadata["ExceptionMessage"] = exception.what();
    error.Metadata["ExceptionSource"] = "";  // C++ exceptions know neither their source nor their stack
    error.Metadata["ExceptionStacktrace"] = "";
    return error;
}

Content EnrichContentWithPurchase(Content content, const IapOrder* order) {
    content.Identification = order ? ContentIdentification{order->Id, order->TransactionId}
                                   : ContentIdentification{"undefined", "undefined"};
    return content;
}

std::optional<Utilities::Error> ClaimProductOrderProvider::Deliver(const IapOrder& order, const char* failure) {
    if (HasDelivered(order)) return std::nullopt;
    try {
        store.Options.ContentGiver->Give(EnrichContentWithPurchase(order.Content.value_or(Content()), &order));
    } catch (const std::exception& error) {
        return DeliveryError(failure, error, order);
    }
    // Recorded only after Give has returned, so a delivery that threw can be tried again. Orders
    // without a transaction id are never recorded, since two separate ones for the same product
    // would share a key.
    if (!order.TransactionId.empty()) delivered.insert(KeyOf(order));
    return std::nullopt;
}

StoreAnswer<Content> ClaimProductOrderProvider::ClaimProductOrder(IapOrder order, bool deliverContent) {
    const OrderKey key = KeyOf(order);
    if (order.TransactionId.empty()) return ClaimOnce(std::move(order), deliverContent);
    const auto known = claims.find(key);
    // A running or successful claim is shared with later callers. A finished claim with an error
    // falls through and is replaced by a new attempt.
    if (known != claims.end() && (!known->second.Done() || known->second.Result())) return known->second;
    return claims[key] = ClaimOnce(std::move(order), deliverContent);
}

StoreAnswer<Content> ClaimProductOrderProvider::ClaimOnce(IapOrder order, bool deliverContent) {
    store.Logger.LogDebug("Claiming ProductOrder: TransactionID: " + order.TransactionId + ", SKU: " + order.Sku +
                          ", ProductID: " + order.ProductId);
    store.Analytics.ClaimProductOrderStarted(order);
    const auto during = store.Options.Charger->DuringPurchase();
    std::optional<Utilities::Error> failure;
    if (deliverContent) {
        // Missing content is refused with code 400 before the service is asked, so the order isn't
        // confirmed with nothing given.
        failure = order.Content ? Deliver(order, "OrderClaimingFailedToDeliverContent")
                                : DeliveryError("400", "OrderClaimingFailedToDeliverNullContent", "content is null",
                                                "content received to be claimed is null", order);
    }
    StoreReply<Content> reply;
    if (!failure) {
        reply = co_await store.Handler.ClaimProductOrder(order);
        if (reply.error && WasClaimedBefore(order, *reply.error)) {
            // The order's own content replaces the refusal, and the claim counts as successful.
            reply = {EnrichContentWithPurchase(order.Content.value_or(Content()), &order), {}};
        } else if (reply.error) {
            failure = DeliveryError("500", "OrderClaimingFailure", reply.error->Message, reply.error->Code, order);
        }
    }
    if (failure) {
        store.Analytics.ClaimProductOrderFailed(order, *failure);
        co_return StoreReply<Content>{{}, failure};
    }
    store.Analytics.ClaimProductOrderSucceeded(order);
    co_return reply;
}

/// True if the service refuses a non-consumable product because it was claimed before. The billing service sells such
/// products only once and reports the same payment again for each further purchase.
bool ClaimProductOrderProvider::WasClaimedBefore(const IapOrder& order, const Utilities::Error& refusal) const {
    const ProductSku* sku = store.Cache.StoreContent.ProductSkus.Find(order.Sku);
    const std::string* status = refusal.Metadata.Find("statusCode");
    // On Android 409 marks an earlier claim and 404 stays a failure; elsewhere it is the reverse.
    // A SKU absent from the cached catalogue, or a refusal without a status code, also stays a
    // failure.
    return sku && sku->IsNonConsumable && status && *status == (store.IsAndroid ? "409" : "404");
}

}  // namespace Harrowen::Platform::Store
