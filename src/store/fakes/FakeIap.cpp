/*
 * Runs a store without a billing service. Buy asks for confirmation in a dialog and then reports
 * the payment to the server, while BuySubscription goes to the server directly; both end with
 * PurchaseEvent. Initialize must come first, because it checks the handlers and takes over the
 * payload. From then on, every regained focus announces the products again, including the focus
 * that IAPPopup::Confirm gives back after an answer. Purchases read the shared payload when the
 * request is made, not when the purchase starts.
 */
#include "store/fakes/FakeIap.h"

#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "store/fakes/IAPPopup.h"

namespace Harrowen::Store::Fakes {
namespace {

Engine::DateTime NowOfStore() {
    return Engine::World::Current().Time().UtcNow();
}
// Counts from the current time, not from an earlier end. A subscription renewed on day 10 ends on
// day 40, even if it was already paid until day 35.
Engine::DateTime InThirtyDays() {
    return NowOfStore().AddDays(30);
}

/// Returns true if the server accepted the request. Otherwise logs the error.
bool WasAccepted(const Engine::WebResponse& response) {
    if (!response.Ok()) {
        Engine::Log(Engine::LogLevel::Error, "http response: " + std::to_string(response.status) + " " + response.body);
    }
    return response.Ok();
}

}  // namespace

FakeIap::FakeIap(ReceiptVerifier verifier) : verifier(std::move(verifier)) {}

void FakeIap::Initialize(std::vector<std::string> consumableSkus, std::shared_ptr<IapPayload> newPayload,
                         std::vector<std::string> subscriptionSkus) {
    if (initialized) return;
    if (newPayload) {
        for (auto& [key, value] : *newPayload) {
            if (value.empty()) throw std::invalid_argument("IAP: Payload has empty value for key " + key);
        }
    }
    // This check and the one above come before any member changes. If either throws, initialized
    // is still false, and Initialize can be called again with the problem solved.
    RequireListeners("IAP:");
    SetProducts(consumableSkus, subscriptionSkus);
    if (newPayload) payload = std::move(newPayload);
    // Set before the event is raised, so that a handler that asks Initialized() gets true.
    initialized = true;
    InitializedEvent(IapEvent{true, {}});
    UpdateProducts();
    focusChanged = Engine::World::Current().OnFocus.Subscribe([this](bool focus) {
        if (focus) UpdateProducts();
    });
}

void FakeIap::SetProducts(const std::vector<std::string>& consumableSkus,
                          const std::vector<std::string>& subscriptionSkus) {
    productSkus = consumableSkus;
    productSkus.insert(productSkus.end(), subscriptionSkus.begin(), subscriptionSkus.end());
}

void FakeIap::SetPayload(const IapPayload& newPayload) {
    // Replaces the values of existing keys and keeps all other keys. If Initialize received a
    // payload, this writes to that same map, so its other holders see the change.
    for (auto& [key, value] : newPayload) (*payload)[key] = value;
}

void FakeIap::UpdateProducts() {
    // The posted function runs later, when this object may be gone. It therefore tests self before
    // it touches any member.
    Engine::World::Current().Post([this, self = Engine::Ref(this)] {
        if (self) ProductsUpdateEvent(IapEvent{true, {}});
    });
}

std::vector<ProductInfo> FakeIap::GetProductsList() const {
    std::vector<ProductInfo> products;
    for (auto& sku : productSkus) products.push_back({.name = sku, .sku = sku, .price = PlaceholderPrice});
    return products;
}

// Purchases

void FakeIap::Buy(const std::string& sku, const std::string&, int quantity, const IapPayload&) {
    Transaction transaction;
    transaction.productSku = sku;
    transaction.quantity = quantity;
    AskAndReport(std::move(transaction));
}

// Takes the transaction by value, because Buy returns while the dialog is still open. If the
// player cancels, the server isn't asked and success keeps its default of false, but PurchaseEvent
// is raised all the same.
Engine::Task<> FakeIap::AskAndReport(Transaction transaction) {
    const bool pays = co_await IAPPopup::Confirm(transaction.productSku, PlaceholderPrice);
    if (!pays) {
        transaction.error = TransactionError::Cancel;
    } else {
        const std::string id = Engine::NewUuid();
        const auto response = co_await verifier.Verify(transaction.productSku, id, false, *payload);
        // Report failures too. Otherwise the code that started the purchase would wait forever.
        transaction.success = WasAccepted(response);
        transaction.error = transaction.success ? TransactionError::None : TransactionError::Fail;
        if (transaction.success) transaction.transactionId = id;
    }
    PurchaseEvent(transaction);
}

void FakeIap::BuySubscription(const std::string& sku, const std::string&, const std::vector<std::string>&,
                              const IapPayload&) {
    ReportSubscription(sku, Engine::NewUuid());
}

Engine::Task<> FakeIap::ReportSubscription(std::string sku, std::string transactionId) {
    const auto response = co_await verifier.Verify(sku, transactionId, true, *payload);
    Transaction transaction;
    transaction.productSku = sku;
    transaction.isSubscription = true;
    transaction.expiration = InThirtyDays();
    transaction.success = WasAccepted(response);
    transaction.error = transaction.success ? TransactionError::None : TransactionError::Fail;
    if (transaction.success) transaction.transactionId = transactionId;
    PurchaseEvent(transaction);
    // Comes after PurchaseEvent, and only if the server accepted the subscription. A refused one
    // is reported by PurchaseEvent alone.
    if (transaction.success) SubscriptionUpdateEvent(SubscriptionEvent{sku, InThirtyDays()});
}

// Renewing and cancelling differ only in the expiration passed here: a cancelled subscription ends
// now. If the server refuses, the error is logged and no event is raised.
Engine::Task<> FakeIap::ChangeSubscription(std::string sku, std::string transactionId, Engine::DateTime expiration) {
    const std::string* known = payload->Find("playerId");
    // Copied before the wait, because SetPayload can change the map while the request is running.
    const std::string player = known ? *known : "";
    const auto response = co_await verifier.ReportSubscription(sku, transactionId, expiration, player);
    if (WasAccepted(response)) SubscriptionUpdateEvent(SubscriptionEvent{sku, expiration});
}

Engine::Task<> FakeIap::RenewSubscription(std::string sku, std::string transactionId) {
    return ChangeSubscription(std::move(sku), std::move(transactionId), InThirtyDays());
}
Engine::Task<> FakeIap::CancelSubscription(std::string sku, std::string transactionId) {
    return ChangeSubscription(std::move(sku), std::move(transactionId), NowOfStore());
}
Engine::Task<> FakeIap::RestoreSubscription(std::string sku, std::string transactionId, std::string newAccountId) {
    const auto response = co_await verifier.ReportSubscription(sku, transactionId, InThirtyDays(), newAccountId);
    // Called only to log a refusal. The result isn't needed, because no event follows.
    WasAccepted(response);
}

}  // namespace Harrowen::Store::Fakes
