/*
 * Routes each purchase to the device's billing or to a web checkout and gathers the payment
 * reports of all stores. Initialize() fills productTypes, which Buy() and the product parser
 * consult, and then waits for the binding. isProcessingPurchase admits one purchase at a time
 * across the stores. Product lists are saved in the preferences, so that the last one is available
 * before the billing is ready. Payments that nobody listens to wait in PaymentSucceeded, and End()
 * makes those still waiting reportable again.
 */
#include "platform/services/purchases/Purchases.h"

#include "platform/core/identification/PlatformIdentification.h"

#include "engine/base/Format.h"
#include "engine/world/World.h"
#include "platform/services/purchases/BillingTexts.h"
#include "platform/services/purchases/PurchasePayload.h"

namespace Harrowen::Platform {

namespace {

constexpr const char* ProductsCacheKey = "com.platform.purchases.cache.products";

void SaveProducts(const std::vector<Product>& products) {
    Engine::World::Current().GetPreferences().SetString(ProductsCacheKey, Engine::ToJsonText(products));
}

// Returns an empty list if nothing was saved or the text can't be read, so a damaged cache doesn't
// stop the start. The field names come from Product::Describe(), so renaming them there affects
// lists that are already saved.
std::vector<Product> CachedProducts(const PlatformLogger& logger) {
    const std::string text = Engine::World::Current().GetPreferences().GetString(ProductsCacheKey);
    try {
        return text.empty() ? std::vector<Product>() : Engine::FromJson<std::vector<Product>>(text);
    } catch (const Engine::JsonError& error) {
        logger.LogWarning(std::string("The products of the last run can't be read: ") + error.what());
        return {};
    }
}

/// Gives up a purchase if the store doesn't answer. The game has no focus while the player is busy in the store's
/// window, so only time with focus counts. A player who is back in the game must be able to continue. Call it before
/// the purchase starts, because the store's window takes the focus at once.
Engine::Task<> AbandonIfUnanswered(PurchasesAndroidBinding& binding, Engine::Task<> answer) {
    constexpr int Patience = 45;  // seconds
    bool isInGame = true;
    int silence = 0;
    // Both losing and regaining the focus restart the count. A player who leaves after 40 seconds
    // and returns gets the full 45 seconds again.
    const auto watching = Engine::World::Current().OnFocus.Subscribe([&](bool focus) {
        isInGame = focus;
        silence = 0;
    });
    while (silence < Patience) {
        co_await Engine::Delay(Engine::TimeSpan::FromSeconds(1));
        // Checked after each second, before counting, so an answer that arrives during the last
        // wait still prevents the abandonment.
        if (answer.Done()) co_return;
        if (isInGame) ++silence;
    }
    binding.AbandonPurchase({PurchaseErrorType::NoAnswer, "The store doesn't answer"});
}

}  // namespace

// The values are matched by position, so their order must follow the fields of PurchasesIdentity.
PurchasesIdentity PurchasesIdentity::Of(const PlatformIdentification& who) {
    return {who.Player().AccountId(), who.DeviceId(), who.BundleId(), who.TenantId()};
}

// The checkouts keep references to the identity, analytics and networking, so they get the members
// through this->; the parameters have been moved from and end with the constructor. SetPlayer()
// changes the identity in place, so the next checkout request uses the new account.
Purchases::Purchases(PurchasesIdentity identity, const PlatformLogger& logger,
                     std::optional<PlatformNetworking> networking, std::weak_ptr<IAnalytics> analytics)
    : identity(std::move(identity)),
      logger(logger.Extend("[Purchases]")),
      payloadLogger(logger.Extend("[PurchasePayloadManager]")),
      analytics(std::move(analytics), [this] { return GetProductsList(); }),
      binding(this->identity.deviceId, this->logger),
      networking(std::move(networking)),
      stripe(this->identity, this->analytics, logger, this->networking),
      aghanim(this->identity, this->analytics, logger, this->networking) {
    subscriptions += binding.PendingPurchaseSucceeded.Subscribe(
        [this](const Purchase& purchase) { PendingPurchaseSucceeded.Raise(purchase); });
    // Listeners get the payments of all stores from one place and can tell them apart by
    // storeType.
    for (auto* paid : {&binding.PaymentOk, &stripe.PaymentOk, &aghanim.PaymentOk}) {
        subscriptions += paid->Subscribe([this](const Purchase& purchase) { PaymentSucceeded.Raise(purchase); });
    }
}

PurchaseError Purchases::Report(PurchaseError error) const {
    logger.LogError(Engine::Format("A problem occured :{0} reason: {1}", Engine::EnumName(error.error), error.reason));
    return error;
}

Engine::Task<std::optional<PurchaseError>> Purchases::Initialize(PurchasesOptions options,
                                                                 std::vector<std::string> enabledServices) {
    // The callback runs before the task completes and gets the same error as the task's result.
    const auto tell = [&options](const std::optional<PurchaseError>& error) {
        if (options.PurchasesInitialized) options.PurchasesInitialized(error);
        return error;
    };
    // The flag is set after a success, so a failed initialization can be repeated.
    if (isInitialized) {
        co_return tell(Report({PurchaseErrorType::AlreadyInitialized,
                               "Sdk was already initialized, please check if it was not initialized in other sdk"}));
    }
    analytics.SendStartInitEvent();
    for (auto& product : options.productConfigs) productTypes[product.sku] = product.productType;
    defaultCustomMetadata = options.customMetadata;
    // The checkouts start before the wait for the billing, so payment links are handled meanwhile
    // and even if the billing fails.
    if (options.Supports(StoreType::Stripe)) stripe.Initialize();
    if (options.Supports(StoreType::Aghanim)) aghanim.Initialize();
    const auto error = co_await binding.Initialize(options, enabledServices);
    // End() was called during the wait, so neither the game's callback nor the analytics are
    // notified.
    if (hasEnded) co_return error;
    if (error) {
        analytics.SendFailedInitEvent(*error);
        co_return tell(error);
    }
    logger.LogDebug("Native systems initialized successfully");
    // Must precede SaveProducts(), because GetProductsList() would otherwise return the old cache,
    // which would then be saved again.
    isInitialized = true;
    analytics.SendSuccessInitEvent();
    SetPlayer(identity);
    SaveProducts(GetProductsList());
    ProductsLoaded();
    co_return tell(std::nullopt);
}

void Purchases::End() {
    // hasEnded is already set here, because ending these waits can resume Initialize(), which must
    // then stop quietly.
    hasEnded = true;
    // The player may still pay, so this isn't reported as a failed payment.
    binding.AbandonPurchase({PurchaseErrorType::NoAnswer, "The platform has ended"});
    binding.Abandon({PurchaseErrorType::NotInitialized, "The platform has ended"});
    // No handler has received these payments. Forgetting them lets the same link report them to
    // the next instance.
    for (auto& payment : PaymentSucceeded.Unheard()) ExternalPurchases::ForgetReport(payment);
}

void Purchases::SetPlayer(PurchasesIdentity value) {
    identity = std::move(value);
    // An empty id is just logged and still passed on to the binding.
    if (identity.accountId.empty()) {
        logger.LogWarning(
            "PlayerId is empty! please make sure you set this information. It is very important for analytics!");
    }
    binding.SetPlayerId(identity.accountId);
}

// Buying

PurchaseMetadata Purchases::PayloadOf(const PurchaseParams& params) const {
    // Works on a copy, so the defaults stay unchanged. The purchase's own entries replace them:
    // with "a" = "1" by default and "a" = "2" in params, the payload has "2".
    PurchaseMetadata payload = *defaultCustomMetadata;
    for (auto& [key, value] : params.customMetadata) payload[key] = value;
    // Fills gaps only, so a value that the game has set under the same key is kept.
    auto addDefault = [&](const char* key, const std::string& value) {
        if (!payload.contains(key)) payload[key] = value;
    };
    addDefault("__harrowen_platform_productid", params.ProductId());
    if (!params.offerId.empty()) addDefault("__harrowen_platform_offerid", params.offerId);
    return payload;
}

Engine::Task<PurchasesReply<Purchase>> Purchases::Buy(PurchaseParams params, std::string replacedSku) {
    using Reply = PurchasesReply<Purchase>;
    // The SKU must have been given to Initialize() or RequestProducts(). This is checked before
    // the flag is set, so an unknown SKU doesn't block later purchases.
    const ProductType* type = productTypes.Find(params.sku);
    if (!type) {
        co_return Reply{
            {}, Report({PurchaseErrorType::ProductNotLoaded, "The SKU '" + params.sku + "' was not initialized."})};
    }
    if (isProcessingPurchase) {
        const std::string reason =
            "There is already a purchase in progress, this call to the Buy method is going to be ignored.";
        logger.LogWarning(reason);
        co_return Reply{{}, PurchaseError{PurchaseErrorType::PaymentFailed, reason}};
    }
    // There is no co_await between the check and this line, so no second call can slip in between.
    // Each path below must clear the flag again.
    isProcessingPurchase = true;
    const PurchaseMetadata payload = PayloadOf(params);
    const bool subscription = *type == ProductType::Subscription;
    // Subscriptions go through the device's billing even if params asks for a web checkout.
    if (!subscription && (params.store == StoreType::Stripe || params.store == StoreType::Aghanim)) {
        ExternalPurchases& checkout =
            params.store == StoreType::Stripe ? static_cast<ExternalPurchases&>(stripe) : aghanim;
        const Reply reply = co_await checkout.Buy(params, payload);
        // The checkout's reply comes before the payment, so another purchase can start while the
        // player is still paying in the browser.
        isProcessingPurchase = false;
        co_return reply;
    }
    binding.SetPayload(payload);
    // Not awaited, so a slow or failing service doesn't delay the purchase.
    if (networking) SavePurchasePayload(*networking, payloadLogger, identity.accountId, params.sku, payload);
    const Engine::TaskSource<> answered;
    AbandonIfUnanswered(binding, answered.GetTask());
    const auto bought = subscription ? binding.BuySubscription(params, replacedSku) : binding.BuyProduct(params);
    const Reply reply = co_await bought;
    // Ends the watch. Otherwise it would go on counting and could abandon a later purchase.
    answered.Complete();
    isProcessingPurchase = false;
    // The payload belonged to this purchase alone, so the binding returns to the defaults.
    binding.SetPayload(*defaultCustomMetadata);
    co_return reply;
}

Engine::Task<PurchasesReply<std::vector<Purchase>>> Purchases::RestorePurchases() {
    // Unlike Buy(), this requires a successful initialization, because web checkouts can't help
    // here.
    if (!isInitialized) {
        analytics.SendNotInitEvent("RestorePurchases");
        co_return PurchasesReply<std::vector<Purchase>>{
            {}, Report({PurchaseErrorType::NotInitialized, "The sdk was not initialized"})};
    }
    co_return co_await binding.RestorePurchases();
}

// Products

std::vector<Product> Purchases::GetProductsList() const {
    // Until the billing is ready, this is the list saved last, which isn't compared with
    // productTypes.
    if (!isInitialized) return CachedProducts(logger);
    const std::string text = binding.GetProductsList();
    if (text.empty()) {
        logger.LogError("Purchases: products list not found.");
        return {};
    }
    return BillingTexts::ParseProductList(logger, text, productTypes);
}

// Call this after the binding has answered: the products are read afresh from it, while the reply
// supplies just the unavailable SKUs. The cache is renewed at the same time; after a failed
// request it stays as it was.
LoadedProducts Purchases::Loaded(std::vector<std::string> unavailable) {
    LoadedProducts loaded{GetProductsList(), std::move(unavailable)};
    SaveProducts(loaded.products);
    return loaded;
}

Engine::Task<PurchasesReply<LoadedProducts>> Purchases::RequestProducts() {
    logger.LogInfo("Updating products");
    const auto reply = co_await binding.RequestProducts();
    if (reply.error) co_return PurchasesReply<LoadedProducts>{{}, reply.error};
    co_return PurchasesReply<LoadedProducts>{Loaded(*reply), {}};
}
Engine::Task<PurchasesReply<LoadedProducts>> Purchases::RequestProducts(std::vector<ProductConfiguration> products) {
    logger.LogInfo("Updating products");
    // Registered before the request, because ParseProductList() drops SKUs without a known type.
    // Earlier entries remain, so the list of known products grows.
    for (auto& product : products) productTypes[product.sku] = product.productType;
    const auto reply = co_await binding.RequestProducts(products);
    if (reply.error) co_return PurchasesReply<LoadedProducts>{{}, reply.error};
    co_return PurchasesReply<LoadedProducts>{Loaded(*reply), {}};
}

// Reports

Engine::Subscription Purchases::Reports::Subscribe(std::function<void(const Purchase&)> handler) {
    auto subscription = event.Subscribe(handler);
    // The list is emptied before the handlers run, so the first subscriber takes the whole backlog
    // and later ones get new payments only. Since the subscription already exists, a payment
    // raised by the handler goes to the event.
    for (auto& purchase : std::exchange(unheard, {})) handler(purchase);
    return subscription;
}
Engine::Subscription Purchases::Reports::Watch(std::function<void(const Purchase&)> handler) {
    auto subscription = watched.Subscribe(handler);
    // A watcher sees the waiting payments without taking them. The copy keeps the loop valid if
    // the handler subscribes and thereby empties the list.
    for (auto& purchase : std::vector(unheard)) handler(purchase);
    return subscription;
}
void Purchases::Reports::Raise(const Purchase& purchase) {
    watched(purchase);
    // Watchers don't count as handlers. With one watcher and no subscriber, the payment is shown
    // to the watcher and also waits in unheard for the next Subscribe().
    if (event.HasHandlers()) {
        event(purchase);
    } else {
        unheard.push_back(purchase);
    }
}

}  // namespace Harrowen::Platform
