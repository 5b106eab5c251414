/*
 * Sends analytics events for two separate flows: the initialization of the purchases and each web
 * checkout. The initialization events share flowId and startTime, so SendStartInitEvent has to
 * come before the success or failure event. Checkout steps look up their data in buyFlowData by
 * transaction id. That map is read from the preferences on construction and written back when an
 * entry is added or removed, so a checkout can go on in a later run. Success or failure removes
 * the entry and therefore has to be the last step.
 */
#include "platform/services/purchases/PurchasesAnalytics.h"

#include "engine/base/Log.h"
#include "engine/world/World.h"

namespace Harrowen::Platform {
namespace {

int64_t NowInMilliseconds() {
    return Engine::World::Current().Time().UtcNow().ToUnixMilliseconds();
}

/// Used for all web stores, although it has the name of the first one.
constexpr const char* BuyFlowKey = "PURCHASES_SDK_STRIPE_BUY_FLOW_DATA_KEY";

}  // namespace

PurchasesAnalytics::PurchasesAnalytics(std::weak_ptr<IAnalytics> analytics, ProductsRetriever productsRetriever)
    : analytics(std::move(analytics)), productsRetriever(std::move(productsRetriever)) {
    Load();
}

void PurchasesAnalytics::Send(const std::string& step, const AnalyticsParameters& parameters) const {
    // Locking keeps the receiver alive until SendEvent returns. The member stays weak, so this
    // class doesn't prolong its life.
    const auto living = analytics.lock();
    if (!living) return;
    Engine::Log(Engine::LogLevel::Debug, "[Purchases Analytics] Sending event: purchases:" + step +
                                             " with params: " + Engine::ToJsonText(parameters));
    living->SendEvent("purchases:" + step, parameters, false);
}

void PurchasesAnalytics::SendStartInitEvent() {
    // Each start replaces the id and the time, so the finish events belong to the latest start.
    flowId = Engine::NewUuid();
    startTime = NowInMilliseconds();
    Send("FlowStart_InitializationStarted",
         {{"purchasesFlowId", flowId}, {"initStartTime", std::to_string(startTime)}});
}

AnalyticsParameters PurchasesAnalytics::Finished() const {
    // Read once, so that the elapsed time is exactly the difference of the two times sent. A start
    // at 1000 and a finish at 3500 give "2500".
    const int64_t now = NowInMilliseconds();
    return {{"purchasesFlowId", flowId},
            {"initStartTime", std::to_string(startTime)},
            {"initFinishTime", std::to_string(now)},
            {"totalElapsedTime", std::to_string(now - startTime)}};
}

void PurchasesAnalytics::SendSuccessInitEvent() {
    Send("FlowEnd_InitializationSucceeded", Finished());
}
void PurchasesAnalytics::SendFailedInitEvent(const PurchaseError& error) {
    auto parameters = Finished();
    // Initialization events send the error's name, while SendStep sends its number.
    parameters["errorCode"] = Engine::EnumName(error.error);
    parameters["errorReason"] = error.reason;
    Send("FlowEnd_InitializationFailed", parameters);
}
void PurchasesAnalytics::SendNotInitEvent(const std::string& method) {
    // Without an earlier SendStartInitEvent, startTime is still 0 and is sent as "0".
    Send("FlowStart_NotInitialized", {{"initStartTime", std::to_string(startTime)}, {"method", method}});
}

// Web checkouts

AnalyticsParameters BuyFlowAnalyticsData::Parameters() const {
    // Here purchasesFlowId is the transaction id, not the flowId of the initialization.
    AnalyticsParameters parameters = {
        {"productId", productId}, {"purchaseLocation", purchaseLocation}, {"localCurrency", localCurrency},
        {"price", price},         {"purchasesFlowId", transactionId},     {"transactionId", transactionId},
        {"store", store}};
    // The date is left out until OnPaymentSucceeded has set it.
    if (!transactionDate.empty()) parameters["transactionDate"] = transactionDate;
    return parameters;
}

BuyFlowAnalyticsData& PurchasesAnalytics::SetUp(const std::string& sku, const std::string& purchaseLocation,
                                                const std::string& transactionId, StoreType store,
                                                const std::string& productId) {
    // A known transaction keeps its first values and the other arguments are ignored. So the
    // location given at the start of a purchase survives when OnPaymentSucceeded passes "pending
    // purchase".
    if (BuyFlowAnalyticsData* known = buyFlowData.Find(transactionId)) return *known;
    BuyFlowAnalyticsData flow{.productId = productId.empty() ? sku : productId,
                              .purchaseLocation = purchaseLocation,
                              .localCurrency = "USD",
                              .price = "Unknown",
                              .transactionId = transactionId,
                              .store = std::string(Engine::EnumName(store))};
    // Takes price and currency from the first product with this SKU. The defaults stay for
    // whatever is missing: a product with the price "4.99" and no currency code is reported as
    // "4.99" and "USD". The retriever is optional, and calling an empty std::function would throw.
    for (auto& product : productsRetriever ? productsRetriever() : std::vector<Product>()) {
        if (product.sku != sku) continue;
        if (!product.currencyCode.empty()) flow.localCurrency = product.currencyCode;
        if (!product.price.empty()) flow.price = product.price;
        break;
    }
    buyFlowData[transactionId] = std::move(flow);
    Save();
    // Looked up again because flow has been moved from. The reference points into the map, so use
    // it before the map changes.
    return *buyFlowData.Find(transactionId);
}

void PurchasesAnalytics::SendStep(const char* step, const std::string& transactionId,
                                  const PurchaseError* error) const {
    // A transaction without an entry is still reported, but only with the error's parameters, or
    // with none.
    const BuyFlowAnalyticsData* flow = buyFlowData.Find(transactionId);
    AnalyticsParameters parameters = flow ? flow->Parameters() : AnalyticsParameters();
    if (error) {
        parameters["errorCode"] = std::to_string(int(error->error));
        parameters["errorReason"] = error->reason;
    }
    Send(step, parameters);
}

void PurchasesAnalytics::OnPurchaseStarted(const std::string& sku, const std::string& purchaseLocation,
                                           const std::string& transactionId, StoreType store,
                                           const std::string& productId) {
    SetUp(sku, purchaseLocation, transactionId, store, productId);
    SendStep("FlowStart_PurchaseStarted", transactionId);
}
void PurchasesAnalytics::OnCheckoutUrlRequestFailed(const std::string& transactionId, const PurchaseError& error) {
    SendStep("PreValidation_GetCheckoutUrlFailed", transactionId, &error);
}
void PurchasesAnalytics::OnPaymentSucceeded(const std::string& sku, const std::string& transactionId,
                                            int64_t transactionTimestamp, StoreType store) {
    // Creates the entry if this transaction isn't known, so a payment can be reported without a
    // preceding OnPurchaseStarted.
    SetUp(sku, "pending purchase", transactionId, store, sku).transactionDate = std::to_string(transactionTimestamp);
    SendStep("PreValidation_PaymentSucceeded", transactionId);
}
void PurchasesAnalytics::OnPaymentFailed(const std::string& transactionId, const PurchaseError& error) {
    SendStep("PreValidation_PaymentFailed", transactionId, &error);
}
void PurchasesAnalytics::OnPurchaseCanceled(const std::string& transactionId) {
    SendStep("PreValidation_PurchaseCancelled", transactionId);
}
void PurchasesAnalytics::OnPurchaseSucceeded(const std::string& transactionId) {
    SendStep("FlowEnd_PurchaseSucceeded", transactionId);
    // Has to follow SendStep, which still reads the entry.
    Forget(transactionId);
}
void PurchasesAnalytics::OnPurchaseFailed(const std::string& transactionId, const PurchaseError& error) {
    SendStep("FlowEnd_PurchaseFailed", transactionId, &error);
    Forget(transactionId);
}

void PurchasesAnalytics::Forget(const std::string& transactionId) {
    // Writes the preferences only if there was an entry to remove.
    if (buyFlowData.erase(transactionId)) Save();
}

void PurchasesAnalytics::Load() {
    const std::string kept = Engine::World::Current().GetPreferences().GetString(BuyFlowKey);
    if (kept.empty()) return;
    try {
        Engine::ReadJson(kept, buyFlowData);
    } catch (const Engine::JsonError& error) {
        Engine::Log(Engine::LogLevel::Error,
                    std::string("[Purchases Stripe] Failed to load buy flow data: ") + error.what());
        // A failed read may leave the map partly filled. Emptying and saving it also replaces the
        // unreadable text, so the next run doesn't fail on it again.
        buyFlowData = {};
        Save();
    }
}

void PurchasesAnalytics::Save() const {
    Engine::Preferences& preferences = Engine::World::Current().GetPreferences();
    // Writes the whole map each time, under one key.
    preferences.SetString(BuyFlowKey, Engine::ToJsonText(buyFlowData));
    preferences.Save();
}

void BuyFlowAnalyticsData::Describe(Engine::Fields& fields) {
    // Save and Load use these names. If one is changed, text kept by an earlier run no longer
    // matches it.
    fields("ProductId", productId)("PurchaseLocation", purchaseLocation)("LocalCurrency", localCurrency);
    fields("Price", price)("TransactionId", transactionId)("TransactionDate", transactionDate)("Store", store);
}

}  // namespace Harrowen::Platform
