/*
 * Turns the message-based billing service of the device into tasks. An operation stores a task
 * source, calls the billing class by method name and returns the task; a later message reaches
 * OnMessage through the BillingListener and completes it. Initializations, restores and product
 * requests wait in lists, and one message completes a whole list. A purchase has a single slot,
 * and a reported success is matched to it by SKU. On a device without billing, initialization,
 * purchases and product requests are answered at once with an error.
 */
#include "platform/services/purchases/PurchasesAndroidBinding.h"

#include "engine/world/ComponentType.h"
#include "engine/world/World.h"
#include "platform/services/purchases/BillingTexts.h"
#include "platform/services/purchases/PurchasesData.h"

namespace Harrowen::Platform {

namespace {

constexpr const char* ListenerName = "DravoBillingManagerBinding";
// Must not be empty, because onPurchasesDisabled takes an empty text to mean that there is no
// error.
constexpr const char* NoBilling = "This device has no store";

class BillingListener : public Engine::Component {
public:
    // Replaced by the constructor of each new binding, so messages reach only the newest one.
    Engine::Ref<PurchasesAndroidBinding> observer;

    void OnMessage(std::string_view name, const Engine::Json& argument) override {
        // An argument that isn't a string is passed on as an empty text.
        if (observer) observer->OnMessage(name, argument.is_string() ? argument.get<std::string>() : "");
    }
};
const Engine::RegisterComponents<BillingListener> registered;

// Returns the listener of the current world and creates its entity on the first call. Later
// bindings share it and only replace its observer.
BillingListener& Listener() {
    Engine::World& world = Engine::World::Current();
    if (auto listener = world.FindFirst<BillingListener>()) return *listener;
    Engine::Entity& entity = Engine::Entity::Create(ListenerName);
    world.GetScenes().Keep(entity);
    return entity.Add<BillingListener>();
}

// Keeps the order of the products. For a consumable "coins" and a "vip" of another type, this
// returns both, or only "coins" with onlyConsumables.
std::vector<std::string> SkusOf(const std::vector<ProductConfiguration>& products, bool onlyConsumables) {
    std::vector<std::string> skus;
    for (auto& product : products) {
        if (!onlyConsumables || product.productType == ProductType::ConsumableInAppPurchase)
            skus.push_back(product.sku);
    }
    return skus;
}

// Leaves out entries with an empty key or value: {"level": "3", "clan": ""} becomes {"level":
// "3"}. Without entries the result is an empty object, not null.
Engine::Json AsMap(const PurchaseMetadata& metadata) {
    Engine::Json map = Engine::Json::object();
    for (auto& [key, value] : metadata) {
        if (!key.empty() && !value.empty()) map[key] = value;
    }
    return map;
}

/// A restored purchase in the format of the device's billing.
struct RestoredPurchase {
    std::string sku, orderId;
    // Unix milliseconds. Zero or less means that there is no expiration date.
    int64_t expirationDate = 0;

    void Describe(Engine::Fields& fields) { fields("Sku", sku)("OrderId", orderId)("ExpirationDate", expirationDate); }
};
struct RestoreResult {
    // Starts as false, so a restore counts as successful only if the text says so.
    bool success = false;
    std::vector<RestoredPurchase> restoredPurchases;

    void Describe(Engine::Fields& fields) { fields("Success", success)("RestoredPurchases", restoredPurchases); }
};

/// Completes all waiting operations. Empties the list first, because their callers may start new ones.
template <class Source, class Reply>
void CompleteAll(std::vector<Source>& waiting, const Reply& reply) {
    for (auto& source : std::exchange(waiting, {})) source.Complete(reply);
}

}  // namespace

PurchasesAndroidBinding::PurchasesAndroidBinding(std::string deviceId, PlatformLogger logger)
    : billingClass(PurchasesData::Data().billingClass), deviceId(std::move(deviceId)), logger(std::move(logger)) {
    Listener().observer = this;
}

bool PurchasesAndroidBinding::HasBilling() const {
    return Engine::Device::Current().HasClass(billingClass);
}
// The method names and the order of the arguments have to match the billing class. The compiler
// can't check either.
Engine::Json PurchasesAndroidBinding::Call(const char* method, const std::vector<Engine::Json>& arguments) const {
    return Engine::Device::Current().Call(billingClass, method, arguments);
}

Engine::Task<std::optional<PurchaseError>> PurchasesAndroidBinding::Initialize(
    const PurchasesOptions& options, const std::vector<std::string>& enabledServices) {
    // The task is taken first, because without billing the message below empties the list before
    // this method returns.
    const auto task = initializations.emplace_back().GetTask();
    const Engine::Json all = SkusOf(options.productConfigs, false);
    if (!HasBilling()) {
        OnMessage("onPurchasesDisabled", NoBilling);
    } else if (options.Supports(StoreType::Flexion)) {
        // Kept for OnPurchaseSuccess, which passes it to the parser. For Google's store it stays
        // Native.
        store = StoreType::Flexion;
        Call("initWithFlexion", {all, false, deviceId});
    } else {
        // Passes all SKUs and then the consumable ones again as a separate list.
        // options.customMetadata has to be set, since it is dereferenced here.
        Call("initWithGoogle", {all, SkusOf(options.productConfigs, true), enabledServices,
                                AsMap(*options.customMetadata), false, deviceId});
    }
    return task;
}

void PurchasesAndroidBinding::SetPlayerId(const std::string& playerId) {
    // Ignores an id that is empty or only whitespace. Other ids are passed unchanged, including
    // spaces around them.
    if (playerId.find_first_not_of(" \t\r\n") != playerId.npos) Call("setCustomPlayerId", {playerId});
}
void PurchasesAndroidBinding::SetPayload(const PurchaseMetadata& payload) {
    Call("setCustomPayload", {AsMap(payload)});
}

// Purchases

Engine::Task<PurchasesReply<Purchase>> PurchasesAndroidBinding::BuyProduct(const PurchaseParams& params) {
    return StartPurchase("buyProduct", params.sku, {params.sku, params.purchaseLocation});
}
Engine::Task<PurchasesReply<Purchase>> PurchasesAndroidBinding::BuySubscription(const PurchaseParams& params,
                                                                                const std::string& replacedSku) {
    return StartPurchase("buySubscription", params.sku, {params.sku, params.purchaseLocation, replacedSku});
}

Engine::Task<PurchasesReply<Purchase>> PurchasesAndroidBinding::StartPurchase(
    const char* method, const std::string& sku, const std::vector<Engine::Json>& arguments) {
    // Replaces the slot without completing an earlier source, so the previous purchase must have
    // ended. The task is taken now because FinishPurchase empties the slot.
    const auto task = purchase.emplace().GetTask();
    // Set before the call, so that the SKU is in place whenever the answer arrives.
    currentPurchaseSku = sku;
    if (HasBilling()) {
        Call(method, arguments);
    } else {
        FinishPurchase({{}, PurchaseError{PurchaseErrorType::PaymentFailed, NoBilling}});
    }
    return task;
}

// Clears the SKU and the slot before completing, so that a caller can start its next purchase from
// the completion without losing it. If no purchase is running, the reply is dropped.
void PurchasesAndroidBinding::FinishPurchase(PurchasesReply<Purchase> reply) {
    currentPurchaseSku.clear();
    const auto finished = std::exchange(purchase, {});
    if (finished) finished->Complete(std::move(reply));
}

void PurchasesAndroidBinding::OnPurchaseSuccess(const std::string& text) {
    const auto succeeded = BillingTexts::ParsePurchase(logger, text, store);
    if (!succeeded) {
        // The store reports it again at the next start.
        return FinishPurchase({{}, PurchaseError{PurchaseErrorType::PurchasePending, "The purchase can't be read"}});
    }
    // Only a success with the expected SKU ends the running purchase. If "gems_10" is awaited and
    // "gems_50" arrives, the event is raised for "gems_50" and the wait goes on. A success after
    // AbandonPurchase also takes the event, as the slot is empty then.
    if (purchase && succeeded->sku == currentPurchaseSku) {
        FinishPurchase({*succeeded, {}});
    } else {
        PendingPurchaseSucceeded(*succeeded);
    }
    // Done for both cases, after the purchase has been passed on. An unreadable purchase returns
    // earlier and isn't finished.
    Call("finishTransaction", {succeeded->sku, false});
}

Engine::Task<PurchasesReply<std::vector<Purchase>>> PurchasesAndroidBinding::RestorePurchases() {
    const auto task = restores.emplace_back().GetTask();
    Call("restorePurchases");
    return task;
}

void PurchasesAndroidBinding::OnPurchasesRestoreFinished(const std::string& text) {
    RestoreResult result;
    try {
        Engine::ReadJson(text, result);
    } catch (const Engine::JsonError&) {
        logger.LogError(std::current_exception(), "The restored purchases can't be read");
    }
    std::vector<Purchase> purchases;
    for (auto& restored : result.restoredPurchases) {
        Purchase& one = purchases.emplace_back(Purchase{.sku = restored.sku, .orderId = restored.orderId});
        if (restored.expirationDate > 0) {
            one.expirationDate = Engine::DateTime::FromUnixMilliseconds(restored.expirationDate);
        }
    }
    using Reply = PurchasesReply<std::vector<Purchase>>;
    const PurchaseError failure{PurchaseErrorType::PurchaseRestoreFailed, "Failed to restore purchases"};
    // All waiting restores get the same reply. The list is copied into it because the loop below
    // still needs the purchases.
    CompleteAll(restores, result.success ? Reply{purchases, {}} : Reply{{}, failure});
    for (auto& restored : purchases) Call("finishTransaction", {restored.sku, true});
}

// Products

Engine::Task<PurchasesReply<std::vector<std::string>>> PurchasesAndroidBinding::RequestProducts() {
    const auto task = productRequests.emplace_back().GetTask();
    if (!HasBilling()) OnMessage("onProductsUpdateFailed", NoBilling);
    Call("requestProducts");
    return task;
}
Engine::Task<PurchasesReply<std::vector<std::string>>> PurchasesAndroidBinding::RequestProducts(
    const std::vector<ProductConfiguration>& products) {
    const auto task = productRequests.emplace_back().GetTask();
    if (!HasBilling()) OnMessage("onProductsUpdateFailed", NoBilling);
    // The second list repeats the consumable SKUs of the first, as in initWithGoogle.
    Call("requestNewProducts", {SkusOf(products, false), SkusOf(products, true)});
    return task;
}

// This getter and the two below ask the billing class directly and don't wait for a message.
std::string PurchasesAndroidBinding::GetProductsList() const {
    return Engine::Device::Current().Get<std::string>(billingClass, "getProductsList");
}
std::string PurchasesAndroidBinding::GetCountryCode() const {
    return Engine::Device::Current().Get<std::string>(billingClass, "getCountryCode");
}
std::string PurchasesAndroidBinding::GetStoreUrl() const {
    return Engine::Device::Current().Get<std::string>(billingClass, "getStoreUrl");
}

// Answers that arrive afterwards find nothing waiting. A late purchase success is then raised as
// PendingPurchaseSucceeded.
void PurchasesAndroidBinding::Abandon(const PurchaseError& reason) {
    FinishPurchase({{}, reason});
    CompleteAll(initializations, std::optional(reason));
    CompleteAll(restores, PurchasesReply<std::vector<Purchase>>{{}, reason});
    CompleteAll(productRequests, PurchasesReply<std::vector<std::string>>{{}, reason});
}

// Also called by this class itself to answer operations on a device without billing. Names are
// compared exactly, including case, and an unknown one is only logged.
void PurchasesAndroidBinding::OnMessage(std::string_view name, const std::string& text) {
    logger.LogDebug(std::string(name) + " " + text);
    using Products = PurchasesReply<std::vector<std::string>>;
    if (name == "onProductsUpdateFinished") {
        // Loaded products also mark the end of the initialization, so one message completes both
        // lists.
        CompleteAll(initializations, std::optional<PurchaseError>());
        // SKUs that the store couldn't load are part of a successful reply, not an error.
        CompleteAll(productRequests, Products{BillingTexts::ParseNotLoadedSkus(text), {}});
    } else if (name == "onProductsUpdateFailed") {
        CompleteAll(productRequests, Products{{}, PurchaseError{PurchaseErrorType::ProductsRetrievalFailed, text}});
    } else if (name == "onPurchasesDisabled") {
        std::optional<PurchaseError> error;
        if (!text.empty()) error = PurchaseError{PurchaseErrorType::FailedToInitialize, text};
        CompleteAll(initializations, error);
    } else if (name == "onPurchasesRestoreFinished") {
        OnPurchasesRestoreFinished(text);
    } else if (name == "onPurchaseSuccess") {
        OnPurchaseSuccess(text);
    } else if (name == "OnPaymentOk") {
        // Raises the event without ending the running purchase, which still waits for
        // onPurchaseSuccess or onPurchaseError.
        if (const auto paid = BillingTexts::ParsePurchase(logger, text)) PaymentOk(*paid);
    } else if (name == "onPurchaseError") {
        FinishPurchase({{}, BillingTexts::ParseError(text)});
    }
}

}  // namespace Harrowen::Platform
