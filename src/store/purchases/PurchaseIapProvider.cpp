/*
 * Turns the billing service's purchase events into tasks that a buyer can await. BuyProduct leaves
 * a waiter for the SKU in buyCompletion, starts the payment and suspends until OnPurchase gets a
 * transaction with that SKU. A successful transaction without a waiter goes out through
 * PendingPurchaseSucceeded instead. One-off products are announced to the server first and hold
 * isIapPendingInSession all the while, so they run one at a time; subscriptions skip both steps.
 */
#include "store/purchases/PurchaseIapProvider.h"

#include "engine/base/EnumNames.h"
#include "libs/analytics/Analytics.h"
#include "libs/installation/PlayerProfile.h"
#include "libs/logging/Logger.h"
#include "protocol/platform/analytics/offer_purchased.pb.h"
#include "store/purchases/PurchaseErrors.h"

namespace Harrowen::Store {

using OrderReply = MetagameReply<Models::IapOrder>;

PurchaseIapProvider::PurchaseIapProvider(IIap& iap, const StoreProvider& storeProvider)
    : iap(iap), storeProvider(storeProvider) {
    subscriptions += iap.PurchaseEvent.Subscribe([this](const Transaction& transaction) { OnPurchase(transaction); });
}

Engine::Task<OrderReply> PurchaseIapProvider::BuyProduct(std::shared_ptr<const Models::Product> product,
                                                         std::string placement) {
    if (product->isSubscription) {
        // The billing service reports only the SKU, so two purchases of the same subscription couldn't be told apart.
        if (buyCompletion.contains(product->price.sku)) {
            co_return OrderReply{{}, ErrorBuilder::ConcurrentIapPurchaseNotAllowed()};
        }
        // The waiter must exist before the payment starts. If the event came during the call,
        // OnPurchase would otherwise find nobody waiting and treat the purchase as a pending one.
        const auto completion = Completion(product->price.sku);
        iap.BuySubscription(product->price.sku, placement, {}, {});
        const Transaction transaction = co_await completion;
        // The billing service has no error code for some failures.
        if (!transaction.success || transaction.error != TransactionError::None) {
            const std::string code(Engine::EnumName(transaction.error));
            co_return OrderReply{{}, MetagameError{code, transaction.errorMessage, {}}};
        }
        co_return OrderReply{
            Models::IapOrder{product->id, product->content, transaction.transactionId, transaction.productSku}, {}};
    }
    if (isIapPendingInSession) co_return OrderReply{{}, ErrorBuilder::ConcurrentIapPurchaseNotAllowed()};
    // Set before the first suspension, so that a second call arriving while this one waits is
    // refused. BuyOnce returns refusals and failed payments as replies, so the flag is cleared
    // after those too.
    SetIapPending(true);
    const OrderReply reply = co_await BuyOnce(product, std::move(placement));
    SetIapPending(false);
    co_return reply;
}

Engine::Task<OrderReply> PurchaseIapProvider::BuyOnce(std::shared_ptr<const Models::Product> product,
                                                      std::string placement) {
    // A refusal ends the purchase before a waiter is registered or the player is asked to pay.
    const auto refusal = co_await storeProvider.AnnouncePurchase(product);
    if (refusal) co_return OrderReply{{}, refusal};

    const auto completion = Completion(product->price.sku);
    iap.Buy(product->price.sku, placement, 1, {{"productId", product->id}});
    const Transaction transaction = co_await completion;
    if (!transaction.success) {
        const std::string code(Engine::EnumName(transaction.error));
        // Without a message from the billing service, the name of the error code serves as the
        // text too.
        const std::string& message = transaction.errorMessage.empty() ? code : transaction.errorMessage;
        co_return OrderReply{{}, MetagameError{code, message, {}}};
    }
    ReportOffer(product->id, transaction);
    co_return OrderReply{
        Models::IapOrder{product->id, product->content, transaction.transactionId, transaction.productSku}, {}};
}

// The index operator creates the entry if the SKU has none, and that entry is what BuyProduct's
// check for a running subscription purchase looks for.
Engine::Task<Transaction> PurchaseIapProvider::Completion(const std::string& sku) {
    return buyCompletion[sku].GetTask();
}

void PurchaseIapProvider::OnPurchase(const Transaction& transaction) {
    if (transaction.productSku.empty()) {
        Logging::Logger::GetLogger()->LogError("IAP purchase event got a null response");
        return;
    }
    iap.ConsumeItem(transaction.productSku);
    // Takes the entry out of the map before completing it, so a caller that resumes at once can
    // already buy the same SKU again. A failed transaction that nobody waits for is dropped.
    auto waiting = buyCompletion.extract(transaction.productSku);
    if (waiting) {
        waiting.mapped().Complete(transaction);
    } else if (transaction.success) {
        PendingPurchaseSucceeded(transaction);
    }
}

void PurchaseIapProvider::SetIapPending(bool value) {
    // Stored before the event is raised, so that subscribers who ask IsIapPendingInSession see the
    // new value.
    isIapPendingInSession = value;
    OnIapPendingInSessionChanged(value);
}

// Sends an analytics event if the product belongs to a dynamic offer. Only BuyOnce calls this, so
// subscriptions and pending purchases aren't reported here.
void PurchaseIapProvider::ReportOffer(const std::string& productId, const Transaction& transaction) const {
    const Models::DynamicOffer* offer = storeProvider.GetDynamicOfferForProduct(productId);
    if (!offer) return;
    catalog::dynamicoffers::OfferPurchased event;
    event.set_player_id(Dravo::PlayerProfile::PlayerId());
    event.set_offer_id(productId);
    event.set_offer_sku(transaction.productSku);
    event.set_transaction_id(transaction.transactionId);
    event.set_recommendation_id(offer->recommendationId);
    Dravo::Analytics::SendEvent(event);
}

}  // namespace Harrowen::Store
