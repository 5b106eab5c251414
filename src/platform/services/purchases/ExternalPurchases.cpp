/*
 * Requests a checkout page from the service, opens it in the browser and later turns the payment
 * link into PaymentOk. Buy() and the payment are separate steps: Buy() starts OpenCheckout(),
 * which completes the task, and OnDeeplink() handles a link whenever it arrives. Until the page
 * request is settled, current holds the waiting purchase, so that a link with a failure can end it
 * through FailOpenCheckout(). Initialize() must come first, because Buy() refuses to work without
 * it. Reported payments are remembered outside the objects, so that a new instance knows them,
 * too.
 */
#include "platform/services/purchases/ExternalPurchases.h"

#include <set>

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/base/Uuid.h"
#include "engine/device/Device.h"
#include "engine/net/WebAddress.h"
#include "engine/world/World.h"

namespace Harrowen::Platform {

namespace {

/// The checkouts only know the phone version of the game, so this is used on Linux, too.
constexpr const char* CheckoutPlatform = "android";
constexpr const char* UnknownCheckout = "unknown";

/// Payments that were reported by a link in this run, as store and transaction id.
const Engine::WorldLocal<std::set<std::string>> reportedPayments;

struct CheckoutResponse {
    std::string url, transactionId;
    void Describe(Engine::Fields& fields) { fields("url", url)("transaction_id", transactionId); }
};
struct CheckoutErrorResponse {
    std::string message;
    void Describe(Engine::Fields& fields) { fields("Err", message); }
};

// If the body can't be read, the parser's message takes the place of the service's, so the reason
// still begins with the status code, as in "500: failed to deserialize error message …".
PurchaseError CheckoutError(const PlatformResponse& response) {
    std::string message;
    try {
        message = Engine::FromJson<CheckoutErrorResponse>(response.RawData).message;
    } catch (const Engine::JsonError& error) {
        message = std::string("failed to deserialize error message ") + error.what();
    }
    return {PurchaseErrorType::CheckoutUrlRequestFailed, std::to_string(response.StatusCode) + ": " + message};
}

// The store is part of the key because transaction ids of different stores may coincide.
std::string ReportKey(const Purchase& payment) {
    return std::string(Engine::EnumName(payment.storeType)) + "/" + payment.orderId;
}

std::string OrUnknown(std::string_view value) {
    return std::string(value.empty() ? UnknownCheckout : value);
}

}  // namespace

// Both the page request and the recognition of links use this name, for example "stripe", so a
// change affects both.
std::string ExternalPurchases::PathName() const {
    return Engine::ToLower(Name());
}

void ExternalPurchases::Initialize() {
    Engine::World& world = Engine::World::Current();
    links = world.OnOpenedByLink.Subscribe([this](const std::string& url) { OnDeeplink(url); });
    isInitialized = true;
    // This link came before the subscription, so it is passed on by hand. A new instance may see
    // it again; reportedPayments then stops a second report of a successful payment.
    if (!world.launchUrl.empty()) OnDeeplink(world.launchUrl);
}

// The transaction id is left out here. A store whose ids the game generates must add it in an
// override.
Engine::Json ExternalPurchases::Write(const CheckoutRequest& request) const {
    Engine::Json metadata = Engine::Json::object();
    for (auto& [key, value] : request.customMetadata) metadata[key] = value;
    return {{"player_id", identity.accountId}, {"bundle_id", identity.bundleId}, {"tenant_id", identity.tenantId},
            {"sku", request.params.sku},       {"platform", CheckoutPlatform},   {"device_id", identity.deviceId},
            {"custom_metadata", metadata}};
}
Engine::Json StripePurchases::Write(const CheckoutRequest& request) const {
    if (request.params.customDescription.empty()) {
        logger.LogWarning("Purchase initialized on Stripe with empty custom description.");
    }
    // Stripe gets the id that the game generated, so that the service knows the purchase by the
    // same id as the analytics.
    Engine::Json json = ExternalPurchases::Write(request);
    json["transaction_id"] = request.transactionId;
    json["custom_description"] = request.params.customDescription;
    return json;
}

Engine::Task<PurchasesReply<Purchase>> ExternalPurchases::Buy(PurchaseParams params, PurchaseMetadata customMetadata) {
    // Copies of this source share one task: current gets one, OpenCheckout() another, and the
    // caller waits for the result.
    BuySource buying;
    if (!isInitialized) {
        const PurchaseError error{PurchaseErrorType::NotInitialized,
                                  Name() + " payments are not enabled, please enable them in the PurchasesOptions"};
        const char* text =
            store == StoreType::Aghanim ? "A problem occured :{0}, reason: {1}" : "A problem occured: {0}, reason: {1}";
        logger.LogError(Engine::Format(text, Engine::EnumName(error.error), error.reason));
        buying.Complete(PurchasesReply<Purchase>{{}, error});
        return buying.GetTask();
    }
    // Set before the request starts, so that a link arriving meanwhile finds the purchase. A
    // purchase in progress would be replaced here; Purchases::Buy() prevents that with its flag.
    current = buying;
    std::string transactionId;
    // The start is reported under the transaction id. If the service generates it, OpenCheckout()
    // has to send this event after the reply.
    if (!serviceMakesTransactionId) {
        transactionId = Engine::NewUuid();
        analytics.OnPurchaseStarted(params.sku, CheckoutPlatform, transactionId, store, params.ProductId());
    }
    OpenCheckout(std::move(transactionId), std::move(params), std::move(customMetadata), buying);
    return buying.GetTask();
}

Engine::Task<PlatformResponse> ExternalPurchases::RequestPage(std::string body) const {
    // A missing connection is returned as a response, so that OpenCheckout() has one kind of
    // result to check.
    if (!networking) co_return PlatformResponse{PlatformResponse::Refused, "There is no connection to the service", {}};
    const std::string& host = networking->Hosts().ReceiptsStorageHost;
    // A configured host takes precedence over the default service. For Stripe the path is
    // v1/stripe/checkout/create.
    PlatformRequest request{ServiceUrl(host.empty() ? PurchasesData::Data().checkoutService : host,
                                       {"v1", PathName(), "checkout", "create"}),
                            "POST"};
    request.Body = std::move(body);
    co_return co_await networking->Send(std::move(request));
}

Engine::Task<> ExternalPurchases::OpenCheckout(std::string transactionId, PurchaseParams params,
                                               PurchaseMetadata customMetadata, BuySource buying) {
    // The request refers to params and customMetadata without copying them. They are this
    // coroutine's own parameters, so they live until it ends.
    const PlatformResponse response =
        co_await RequestPage(Engine::JsonText(Write({transactionId, params, customMetadata})));
    // FailOpenCheckout() has then completed the task and cleared current. Going on would open a
    // page for a purchase that has ended, and could clear the entry of the next one.
    if (buying.Done()) co_return;  // cancelled meanwhile

    CheckoutResponse page;
    std::optional<PurchaseError> error;
    if (!response.Error) {
        // An unreadable body leaves page empty, so OpenUrl() decides about an empty URL and the
        // transaction id becomes "unknown".
        try {
            page = Engine::FromJson<CheckoutResponse>(response.RawData);
        } catch (const Engine::JsonError&) {
        }
        if (!Engine::Device::Current().OpenUrl(page.url)) {
            error = {PurchaseErrorType::CheckoutUrlRequestFailed, "The page can't be opened"};
        }
    } else {
        error = CheckoutError(response);
    }
    // Sent after a failure, too, so that the failure events below follow a start with the same id.
    if (serviceMakesTransactionId) {
        transactionId = OrUnknown(error ? "" : page.transactionId);
        analytics.OnPurchaseStarted(params.sku, CheckoutPlatform, transactionId, store, params.ProductId());
    }
    // Cleared before Complete(), so that a purchase which the caller starts in response isn't
    // removed from current. Later links no longer affect this task.
    current.reset();
    if (error) {
        logger.LogError("Checkout URL request failed: " + error->reason);
        analytics.OnCheckoutUrlRequestFailed(transactionId, *error);
        analytics.OnPurchaseFailed(transactionId, *error);
        buying.Complete(PurchasesReply<Purchase>{{}, error});
        co_return;
    }
    logger.LogDebug("Checkout URL received: " + page.url);
    buying.Complete(
        PurchasesReply<Purchase>{Purchase{.sku = params.sku, .orderId = transactionId, .storeType = store}, {}});
}

void ExternalPurchases::FailOpenCheckout(const PurchaseError& error, const std::string& transactionId) {
    if (!current) return;
    // current is emptied before the task completes, so that the waiting code can start another
    // purchase. Once the page is open, current is unset and this point isn't reached.
    const BuySource buying = *std::exchange(current, std::nullopt);
    analytics.OnPurchaseFailed(transactionId, error);
    buying.Complete(PurchasesReply<Purchase>{{}, error});
}

void ExternalPurchases::ForgetReport(const Purchase& payment) {
    // The key is built from the store and order id, so pass the payment with both unchanged.
    // Erasing an unknown key has no effect.
    reportedPayments->erase(ReportKey(payment));
}

void ExternalPurchases::OnDeeplink(const std::string& url) {
    const Engine::WebAddress address(url);
    // Each initialized checkout receives every link, so the path decides whose it is:
    // "/stripe/purchases/completed" is ignored by Aghanim.
    if (address.path != "/" + PathName() + "/purchases/completed") {
        logger.LogInfo("Deeplink received but ignored: " + url);
        return;
    }
    logger.LogInfo("Deeplink received: " + url);
    const Purchase purchase{.sku = OrUnknown(address.Query("sku")),
                            .orderId = OrUnknown(address.Query("transaction_id")),
                            .storeType = store};
    const std::string_view status = address.Query("status");
    if (status == "success") {
        // insert() reports whether the key is new; a repeated link ends here without events or
        // analytics. The key is stored before PaymentOk is raised, so that a handler can already
        // call ForgetReport().
        if (!reportedPayments->insert(ReportKey(purchase)).second) return;
        PaymentOk(purchase);
        const int64_t now = Engine::World::Current().Time().UtcNow().ToUnixMilliseconds();
        analytics.OnPaymentSucceeded(purchase.sku, purchase.orderId, now, store);
        analytics.OnPurchaseSucceeded(purchase.orderId);
    } else if (status == "cancel") {
        analytics.OnPurchaseCanceled(purchase.orderId);
        FailOpenCheckout({PurchaseErrorType::UserCanceled, "User canceled the purchase"}, purchase.orderId);
    } else {
        // Any other status counts as a failure, and so does a missing one.
        const PurchaseError error{PurchaseErrorType::PaymentFailed, "Payment failed"};
        analytics.OnPaymentFailed(purchase.orderId, error);
        FailOpenCheckout(error, purchase.orderId);
    }
}

}  // namespace Harrowen::Platform
