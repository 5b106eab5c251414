/*
 * Turns steps of a purchase into protobuf events and hands them to the analytics service. The
 * public methods share one pattern: a template in the anonymous namespace creates the event and
 * fills the fields that several events have in common, the method adds what is special to its
 * event, and Send passes it on. OfAttempt serves purchases identified by a purchase id, OfIap
 * those identified by a SKU, and OfOrder extends OfIap with the ids of an order. The class stores
 * no purchase state, so callers must pass matching ids at each step.
 */
#include "platform/more/store/StoreAnalytics.h"

#include "protocol/platform/analytics/buy_product_attempted.pb.h"
#include "protocol/platform/analytics/buy_product_failed.pb.h"
#include "protocol/platform/analytics/buy_product_started.pb.h"
#include "protocol/platform/analytics/buy_product_succeeded.pb.h"
#include "protocol/platform/analytics/claim_product_order_failed.pb.h"
#include "protocol/platform/analytics/claim_product_order_started.pb.h"
#include "protocol/platform/analytics/claim_product_order_succeeded.pb.h"
#include "protocol/platform/analytics/concurrent_iap_not_allowed.pb.h"
#include "protocol/platform/analytics/create_intention_to_buy_failed.pb.h"
#include "protocol/platform/analytics/create_intention_to_buy_succeeded.pb.h"
#include "protocol/platform/analytics/iap_initialization_failed.pb.h"
#include "protocol/platform/analytics/iap_initialization_succeeded.pb.h"
#include "protocol/platform/analytics/iap_started.pb.h"
#include "protocol/platform/analytics/iap_store_failed.pb.h"
#include "protocol/platform/analytics/iap_succeeded.pb.h"
#include "protocol/platform/analytics/initialize_iap.pb.h"
#include "protocol/platform/analytics/purchase_info.pb.h"
#include "protocol/platform/analytics/store_content_updated.pb.h"

namespace Harrowen::Platform::Store {

namespace Catalog = catalog::modules::store;

namespace {

// Event must have setters for these three fields, otherwise the instantiation doesn't compile. The
// attempted, succeeded and failed events go through here, so they can be joined by purchase id.
template <class Event>
Event OfAttempt(const StoreAnalytics::Attempt& attempt) {
    Event event;
    event.set_purchase_id(attempt.PurchaseId);
    event.set_product_id(attempt.ProductId);
    event.set_placement(attempt.Placement);
    return event;
}
// Covers the product and the SKU. Placement and transaction id are left to the callers, because
// just some of the events have these fields.
template <class Event>
Event OfIap(const StoreAnalytics::Iap& iap) {
    Event event;
    event.set_product_id(iap.ProductId);
    event.set_sku(iap.Sku);
    return event;
}
template <class Event>
Event OfOrder(const IapOrder& order) {
    // The braces build a temporary Iap from the order, so product and SKU are set in one place for
    // orders and other real-money events.
    Event event = OfIap<Event>({order.ProductId, order.Sku});
    event.set_order_id(order.Id);
    event.set_transaction_id(order.TransactionId);
    return event;
}
// Takes the event by value and returns it, so that it can wrap the result of OfIap or OfOrder in
// one expression. Code and message are copied, but the error's Metadata is not: a PurchaseFailed
// error marked Unconfirmed is reported as "PurchaseFailed" with "Purchase has failed", like one
// without the mark.
template <class Event>
Event WithError(Event event, const Utilities::Error& error) {
    event.set_error_code(error.Code);
    event.set_error_reason(error.Message);
    return event;
}

// The map entry holds the currency's type as its key and the amount as its value.
void Fill(catalog::modules::wallet::WalletCurrency& message, const CurrencyAmounts::value_type& currency) {
    message.set_currency_type(currency.first);
    message.set_amount(currency.second);
}

}  // namespace

void StoreAnalytics::Send(const google::protobuf::Message& event) const {
    // lock() yields a shared pointer that keeps the service alive until SendMessage returns. If
    // the service is already gone, the event is dropped and the caller isn't told.
    if (const auto living = analytics.lock()) living->SendMessage(event, false);
}

void StoreAnalytics::StoreContentUpdated(const StoreContent& content) const {
    Catalog::StoreContentUpdated event;
    // Reports the ids in catalogue order. An empty catalogue still sends an event, with an empty
    // list.
    for (const Product& product : content.Products) event.add_product_ids(product.Id);
    Send(event);
}

void StoreAnalytics::BuyProductAttempted(const Attempt& attempt) const {
    Send(OfAttempt<Catalog::BuyProductAttempted>(attempt));
}
void StoreAnalytics::BuyProductSucceeded(const Attempt& attempt, bool convertedCurrencies,
                                         const std::string& supplementaryIapProductId) const {
    auto event = OfAttempt<Catalog::BuyProductSucceeded>(attempt);
    event.set_order_id("not_implemented");  // receivers of the event expect this value
    event.set_converted_currencies(convertedCurrencies);
    // Set even if the player needed no additional purchase; the text is then empty.
    event.set_suplimentary_iap_product_id(supplementaryIapProductId);
    Send(event);
}
void StoreAnalytics::BuyProductFailed(const Attempt& attempt, const std::string& reason) const {
    auto event = OfAttempt<Catalog::BuyProductFailed>(attempt);
    event.set_reason(reason);
    Send(event);
}

// Reports what a purchase delivered and what it cost. Unlike the other events built with OfIap,
// this one also has the purchase id, which links it to the events of the attempt.
void StoreAnalytics::PurchaseInfo(const Purchase& purchase) const {
    auto event = OfIap<Catalog::PurchaseInfo>({purchase.ProductId, purchase.Sku});
    event.set_purchase_id(purchase.PurchaseId);
    event.set_transaction_id(purchase.TransactionId);
    auto& content = *event.mutable_content();  // creates the field even if the product is empty
    for (const auto& currency : purchase.Content.Currencies) Fill(*content.add_currencies(), currency);
    for (const Item& item : purchase.Content.Items) {
        // One entry per item with amount 1, without grouping: two items with the same ItemInfoId
        // become two entries, not one entry with amount 2.
        auto& message = *content.add_items();
        message.set_item_id(item.ItemInfoId);
        message.set_amount(1);
        // Custom fields travel as JSON text. An empty map is sent as the text "null", not as an
        // empty object.
        message.set_custom_fields(item.CustomFields.empty() ? "null" : Engine::ToJsonText(item.CustomFields));
    }
    // The check must come first: begin() of an empty map can't be dereferenced, and
    // mutable_currency_cost() would create the field. Without a cost in currencies the field stays
    // unset.
    if (!purchase.CurrencyCost.empty()) Fill(*event.mutable_currency_cost(), *purchase.CurrencyCost.begin());
    event.set_sku_reference_price(purchase.SkuReferencePrice);
    Send(event);
}

// Purchases with real money

void StoreAnalytics::BuyProductStarted(const Iap& iap, const std::string& placement) const {
    auto event = OfIap<Catalog::BuyProductStarted>(iap);
    event.set_placement(placement);
    Send(event);
}
void StoreAnalytics::ConcurrentIapNotAllowed(const Iap& iap) const {
    Send(OfIap<Catalog::ConcurrentIAPNotAllowed>(iap));
}
void StoreAnalytics::CreateIntentionToBuySucceeded(const Iap& iap) const {
    Send(OfIap<Catalog::CreateIntentionToBuySucceeded>(iap));
}
void StoreAnalytics::CreateIntentionToBuyFailed(const Iap& iap, const Utilities::Error& error) const {
    Send(WithError(OfIap<Catalog::CreateIntentionToBuyFailed>(iap), error));
}
void StoreAnalytics::IapStarted(const Iap& iap, const std::string& placement) const {
    auto event = OfIap<Catalog::IAPStarted>(iap);
    event.set_placement(placement);
    Send(event);
}
void StoreAnalytics::IapSucceeded(const Iap& iap, const std::string& transactionId) const {
    auto event = OfIap<Catalog::IAPSucceeded>(iap);
    event.set_transaction_id(transactionId);
    Send(event);
}
void StoreAnalytics::IapFailed(const Iap& iap, const std::string& transactionId, const Utilities::Error& error) const {
    // WithError returns the concrete event type, not a general message, so the transaction id can
    // still be set afterwards.
    auto event = WithError(OfIap<Catalog::IAPStoreFailed>(iap), error);
    event.set_transaction_id(transactionId);
    Send(event);
}
void StoreAnalytics::ClaimProductOrderStarted(const IapOrder& order) const {
    Send(OfOrder<Catalog::ClaimProductOrderStarted>(order));
}
void StoreAnalytics::ClaimProductOrderSucceeded(const IapOrder& order) const {
    Send(OfOrder<Catalog::ClaimProductOrderSucceeded>(order));
}
void StoreAnalytics::ClaimProductOrderFailed(const IapOrder& order, const Utilities::Error& error) const {
    // The order's ids are filled in first and the error is added to the same event, so a failed
    // claim can be matched with its started event by order id and transaction id.
    Send(WithError(OfOrder<Catalog::ClaimProductOrderFailed>(order), error));
}

// The billing service

void StoreAnalytics::InitializeIap(const std::vector<std::string>& skus) const {
    Catalog::InitializeIAP event;
    // Keeps the caller's order and any repeated SKUs.
    for (const std::string& sku : skus) event.add_skus(sku);
    Send(event);
}
void StoreAnalytics::IapInitializationSucceeded() const {
    // Has no fields to fill. The temporary lives until Send returns, which is long enough because
    // Send takes a reference.
    Send(Catalog::IAPInitializationSucceeded());
}
void StoreAnalytics::IapInitializationFailed(const Utilities::Error& error) const {
    Send(WithError(Catalog::IAPInitializationFailed(), error));
}

}  // namespace Harrowen::Platform::Store
