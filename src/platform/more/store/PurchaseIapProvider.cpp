/*
 * Takes one product from announcement to payment and returns a paid order without delivering it.
 * BuyProduct admits one purchase at a time, BuyOnce announces it, and TriggerInAppPurchase opens
 * buyCompletion and waits. The payment can be reported in two ways, as the reply to AskBilling or
 * as an event to IapOnPurchaseEvent, and the waiting purchase continues with the one that
 * completes it first.
 */
#include "platform/more/store/PurchaseIapProvider.h"

namespace Harrowen::Platform::Store {
namespace {

constexpr const char* CustomPayloadKeyProductId = "__harrowen_platform_productid";
constexpr const char* CustomPayloadKeyTenantId = "__harrowen_platform_tenantid";
constexpr const char* CustomPayloadKeyAccountId = "__harrowen_platform_accountid";

StoreAnalytics::Iap IapOf(const Product& product) {
    return {product.Id, product.Price.Sku};
}

StoreReply<IapOrder> PurchaseFailure(const std::string& reason) {
    return {{}, Errors::PurchaseFailed.WithMetadata({{"error", reason}})};
}

}  // namespace

PurchaseIapProvider::PurchaseIapProvider(StoreParts& store) : store(store) {
    // Watch leaves earlier purchases to the game's own subscriber.
    pendingPurchases = store.Purchases->PendingPurchaseSucceeded.Watch(
        [this](const Purchase& purchase) { IapOnPurchaseEvent(purchase); });
}

PurchaseIapProvider::~PurchaseIapProvider() {
    // The answer of the billing service no longer arrives here.
    if (buyCompletion) buyCompletion->Source.Complete(StoreReply<IapOrder>{{}, Errors::NotInitialized});
}

StoreAnswer<IapOrder> PurchaseIapProvider::BuyProduct(Product product, PurchaseParams params) {
    // Refused before the pending flag is touched, so a running purchase isn't affected.
    if (product.IsSubscription) co_return StoreReply<IapOrder>{{}, Errors::SubscriptionsNotSupported};
    store.Analytics.BuyProductStarted(IapOf(product), params.Placement());
    // buyCompletion has room for only one purchase. No co_await lies between this check and
    // SetIapPending(true), so a second call on the main thread can't slip in between.
    if (isIapPendingInSession) {
        store.Analytics.ConcurrentIapNotAllowed(IapOf(product));
        co_return StoreReply<IapOrder>{{}, Errors::ConcurrentIapPurchaseNotAllowed};
    }
    SetIapPending(true);
    const auto reply = co_await BuyOnce(std::move(product), std::move(params));
    // Also reached after a refusal or a failed payment; otherwise each later purchase would be
    // rejected as concurrent.
    SetIapPending(false);
    co_return reply;
}

StoreAnswer<IapOrder> PurchaseIapProvider::BuyOnce(Product product, PurchaseParams params) {
    store.Logger.LogDebug("Declaring Intent to buy product: " + product.Id + ", SKU: " + product.Price.Sku + ".");
    // A refusal ends the purchase before the billing service is involved, so the player isn't
    // asked to pay.
    const auto refusal = co_await store.Handler.IntentToBuy(product, product.Price.Sku);
    if (refusal) {
        store.Analytics.CreateIntentionToBuyFailed(IapOf(product), *refusal);
        co_return StoreReply<IapOrder>{{}, refusal};
    }
    store.Analytics.CreateIntentionToBuySucceeded(IapOf(product));
    co_return co_await TriggerInAppPurchase(std::move(product), std::move(params));
}

/// Data that the billing service passes to the store service with the payment. It identifies the buyer and the product.
PurchaseMetadata PurchaseIapProvider::GenerateCustomPayload(const Product& product,
                                                            const PurchaseParams& params) const {
    PurchaseMetadata payload{{CustomPayloadKeyProductId, product.Id},
                             {CustomPayloadKeyTenantId, store.TenantId},
                             {CustomPayloadKeyAccountId, store.Handler.PlayerId()}};
    for (const auto& [key, value] : params.CustomMetadata) payload[key] = value;
    return payload;
}

StoreAnswer<IapOrder> PurchaseIapProvider::TriggerInAppPurchase(Product product, PurchaseParams params) {
    store.Analytics.IapStarted(IapOf(product), params.Placement());
    Platform::PurchaseParams billed{.sku = product.Price.Sku,
                                    .purchaseLocation = params.Placement(),
                                    .customMetadata = GenerateCustomPayload(product, params),
                                    .productId = product.Id};
    // Both ids stay empty until the payment succeeds. The content is fixed here, so a catalogue
    // received meanwhile doesn't change what this order delivers.
    const IapOrder order{{"", product.Id}, "", product.Price.Sku, product.Content};
    // Must exist before AskBilling, which copies its Source, and before an event for this SKU can
    // arrive.
    const auto completed = buyCompletion.emplace(Completion{order, {}}).Source.GetTask();
    // Not awaited, so that an event can finish the purchase while the reply of the billing service
    // is still outstanding.
    AskBilling(order, std::move(billed));
    const auto reply = co_await completed;
    buyCompletion.reset();
    co_return reply;
}

Engine::Task<> PurchaseIapProvider::AskBilling(IapOrder order, Platform::PurchaseParams params) {
    // The copy keeps a late reply tied to its own purchase: by then an event may have finished it,
    // and buyCompletion may be empty or belong to the next one.
    const auto completion = buyCompletion->Source;
    const PurchasesReply<Purchase> reply = co_await store.Purchases->Buy(std::move(params));
    if (reply) {
        store.Analytics.IapSucceeded({order.ProductId, reply->sku}, reply->orderId);
        order.Id = order.TransactionId = reply->orderId;
        completion.Complete(StoreReply<IapOrder>{order, {}});
    } else {
        auto failed = PurchaseFailure(reply.error->reason.empty() ? reply.error->ToString() : reply.error->reason);
        const PurchaseErrorType type = reply.error->error;
        // In these two cases the payment may still go through, so the error is marked to set it
        // apart from a definite failure.
        if (type == PurchaseErrorType::PurchasePending || type == PurchaseErrorType::NoAnswer) {
            failed.error->Metadata[Errors::Unconfirmed] = "payment";
        }
        store.Analytics.IapFailed({order.ProductId, order.Sku}, "", *failed.error);
        completion.Complete(failed);
    }
}

void PurchaseIapProvider::IapOnPurchaseEvent(const Purchase& purchase) {
    if (purchase.sku.empty()) return store.Logger.LogError("IAP purchase event got a null response");
    if (purchase.offer) return;  // the popup service sold and delivered it
    if (!buyCompletion || buyCompletion->Order.Sku != purchase.sku) {
        // The order stays pending until ClaimPendingOrders delivers it.
        return store.Logger.LogWarning("IAP Purchase Event completed for sku that was never request: " + purchase.sku);
    }
    // A completed purchase stays in buyCompletion until TriggerInAppPurchase resumes and resets
    // it, so a second report can still find it here.
    if (buyCompletion->Source.Done()) {
        return store.Logger.LogWarning(
            "Trying to set purchase completion results more than once. This is an unexpected behaviour and could "
            "either be due to library misuse or internal bug. It should be investigated.");
    }
    IapOrder order = buyCompletion->Order;
    order.Id = order.TransactionId = purchase.orderId;
    buyCompletion->Source.Complete(StoreReply<IapOrder>{order, {}});
}

void PurchaseIapProvider::SetIapPending(bool value) {
    // Set before the event, so listeners that call IsIapPendingInSession see the new value.
    isIapPendingInSession = value;
    OnIapPendingInSessionChanged(value);
}

}  // namespace Harrowen::Platform::Store
