#include "store/purchases/PurchaseHandler.h"

#include "engine/base/EnumNames.h"
#include "protocol/MetagameClientErrors.h"
#include "protocol/platform/store/buy_product_args.pb.h"
#include "protocol/platform/store/claim_order_args.pb.h"
#include "protocol/platform/store/claim_product_order_response.pb.h"
#include "protocol/platform/store/content.pb.h"
#include "store/purchases/PurchaseErrors.h"

namespace Harrowen::Store {
namespace {

/// Returns true if the server refused the order because another player of this device has paid for it earlier, and the
/// billing service reports it only now.
bool IsOfAnotherPlayer(const MetagameError& error) {
    return error.code == MetagameBase::MetagameClientErrors::InvalidProduct;
}

}  // namespace

PurchaseHandler::PurchaseHandler(StoreProvider& storeProvider, IMetagameRequestHandler& requestHandler, IIap& iap,
                                 IWallet& wallet, IItemDeliver& deliverer)
    : storeProvider(storeProvider),
      requestHandler(requestHandler),
      wallet(wallet),
      deliverer(deliverer),
      iapProvider(iap, storeProvider) {
    subscriptions += iapProvider.PendingPurchaseSucceeded.Subscribe(
        [this](const Transaction& transaction) { ClaimLater(transaction); });
    subscriptions += storeProvider.StoreContentUpdated.Subscribe([this] { ClaimLeftovers(); });
}

Engine::Task<PurchaseReply> PurchaseHandler::Buy(std::string productId, std::string placement) {
    const auto product = storeProvider.GetProduct(productId);
    if (!product) co_return PurchaseReply{{}, ErrorBuilder::ProductNotFound(productId)};
    if (!product->IsIap()) co_return co_await BuyWithCurrency(product);
    const auto inHand = buying.insert(product->price.sku);
    const PurchaseReply reply = co_await BuyWithMoney(product, std::move(placement));
    buying.erase(inHand);
    co_return reply;
}

Engine::Task<PurchaseReply> PurchaseHandler::BuyWithMoney(std::shared_ptr<const Models::Product> product,
                                                          std::string placement) {
    const auto order = co_await iapProvider.BuyProduct(product, std::move(placement));
    if (order.error) co_return PurchaseReply{{}, order.error};
    // The server delivers subscriptions as soon as they are paid, so there is nothing to claim.
    if (product->isSubscription) co_return PurchaseReply{Purchase{}, {}};
    deliverer.DeliverProductContent(product->content);
    claimed.emplace(order->transactionId, order->productId);
    const auto payload = co_await Claim(*order);
    if (payload.error && IsOfAnotherPlayer(*payload.error)) {
        // The current player may still be looking at the payment page. If they pay there, the purchase is claimed
        // later, like all others that nobody waits for.
        const std::string code(Engine::EnumName(TransactionError::NoAnswer));
        co_return PurchaseReply{{}, MetagameError{code, payload.error->msg, {}}};
    }
    co_return PurchaseReply{Purchase{product->content, payload.value.value_or("")}, payload.error};
}

Engine::Task<PurchaseReply> PurchaseHandler::BuyWithCurrency(std::shared_ptr<const Models::Product> product) {
    if (!wallet.Spend(product->price.currencies)) {
        co_return PurchaseReply{{}, ErrorBuilder::UnsufficientCurrencies()};
    }
    deliverer.DeliverProductContent(product->content);
    protos::v1::BuyProductArgs args;
    args.set_product_id(product->id);
    const auto reply =
        co_await AskServer<protos::v1::Content>(requestHandler, "metagame.storeHandler.buyProduct", args);
    if (reply.error) co_return PurchaseReply{{}, reply.error};
    co_return PurchaseReply{Purchase{Models::ToModel(*reply), {}}, {}};
}

Engine::Task<MetagameReply<std::string>> PurchaseHandler::Claim(Models::IapOrder order) {
    protos::v1::ClaimOrderArgs args;
    args.set_transaction_id(order.transactionId);
    args.set_product_id(order.productId);
    // A refusal must not restart the game, because the player may be paying for something else at that moment.
    const MetagameBase::RequestOptions options{.shouldHandleError = false};
    const auto reply = co_await AskServer<protos::v1::ClaimProductOrderResponse>(
        requestHandler, "metagame.storeHandler.claimProductOrder", args, options);
    if (reply.error) {
        // The next catalogue shows whether the order must still be claimed.
        claimed.erase({order.transactionId, order.productId});
        co_return MetagameReply<std::string>{{}, reply.error};
    }
    co_return MetagameReply<std::string>{reply->payload(), {}};
}

// Purchases that no code is waiting for

Engine::Task<> PurchaseHandler::ClaimLater(Transaction transaction) {
    const auto orders = co_await storeProvider.GetPendingOrders();
    if (orders.error) co_return;
    std::vector<Models::IapOrder> paid;
    for (auto& order : *orders) {
        if (order.transactionId == transaction.transactionId) paid.push_back(order);
    }
    // A server that has already delivered a subscription may list no order for it.
    if (paid.empty() && transaction.isSubscription) {
        const std::string& sku = transaction.productSku;
        if (const auto product = storeProvider.GetStore().GetProductWithSku(sku))
            PendingPurchaseSucceeded({{product->content, {}}, sku, true, transaction.expiration});
        co_return;
    }
    co_await ClaimPending(std::move(paid), std::move(transaction));
}

/// Claims paid orders that were never claimed: the game may have ended between payment and claim, or the billing
/// service has never reported the payment, but the server knows of it.
void PurchaseHandler::ClaimLeftovers() {
    for (auto& order : storeProvider.PendingOrders()) {
        const auto product = storeProvider.GetProduct(order.productId);
        const bool delivered = product && product->isSubscription;
        if (delivered || buying.contains(order.sku)) continue;
        Transaction payment;
        payment.productSku = order.sku;
        ClaimPending({order}, std::move(payment));
    }
}

Engine::Task<> PurchaseHandler::ClaimPending(std::vector<Models::IapOrder> orders, Transaction payment) {
    for (auto& order : orders) {
        if (!claimed.emplace(order.transactionId, order.productId).second) continue;
        deliverer.DeliverProductContent(order.content);
        const auto payload = co_await Claim(order);
        if (payload.error) co_return;
        PendingPurchaseSucceeded(
            {{order.content, *payload}, payment.productSku, payment.isSubscription, payment.expiration});
    }
}

}  // namespace Harrowen::Store
