/*
 * Builds the requests to the store service and converts the answers. Public methods assemble a
 * path and body, Get or Change makes the request from them, and SendForPlayer sends it and checks
 * that the player is still the same. ReadMember then extracts a value from the answer, while Check
 * reports just success or an error.
 */
#include "platform/more/store/StoreHandler.h"

#include "platform/core/networking/ServiceAnswer.h"

namespace Harrowen::Platform::Store {
namespace {

using Engine::Json;

constexpr const char* ErrorCode = StoreHandler::ErrorCode;
constexpr const char* Undefined = "undefined";

// The service gets the text "undefined" in place of an empty value.
std::string OrUndefined(const std::string& text) {
    return text.empty() ? Undefined : text;
}

/// True if the product is an offer that isn't in the catalogue.
bool IsOffer(const Product& product) {
    // Both an empty Source and the literal text "undefined" count as no offer, since OrUndefined
    // maps them to the same value.
    return OrUndefined(product.Source) != Undefined;
}

// The parameters are taken by value because the coroutine can outlive its caller; references could
// dangle after the first co_await.
Engine::Task<PlatformResponse> SendForPlayer(PlatformNetworking networking, PlatformRequest request,
                                             std::optional<PlatformNetworkingOptions> options) {
    const std::string player = networking.PlayerId();
    const PlatformResponse response = co_await networking.Send(std::move(request), options);
    // The id was noted before sending. If player A sends a request and B is logged in when the
    // answer arrives, even a successful answer is replaced by a refusal, so A's data can't reach
    // B's session. The service may still have carried out A's request.
    if (networking.PlayerId() == player) co_return response;
    co_return PlatformResponse{PlatformResponse::Refused, StoreHandler::AnotherPlayer, {}};
}

// Awaits the request and reads the named member of the answer. Types with a reader of their own,
// such as StoreContent, pass it as `read`; the others use their Describe method.
template <class Value>
StoreHandler::Answer<Value> ReadMember(const char* member, Engine::Task<PlatformResponse> sent,
                                       Value (*read)(const Json&) = ReadAsDescribed<Value>) {
    const PlatformResponse response = co_await sent;
    co_return ReadAnswer<Value>(ErrorCode, response, member, read);
}

StoreHandler::Confirmation Check(Engine::Task<PlatformResponse> sent) {
    const PlatformResponse response = co_await sent;
    co_return response.Error ? std::optional(ErrorOfAnswer(ErrorCode, response)) : std::nullopt;
}

}  // namespace

// Not a coroutine, like Change: the URL is built before the function returns. Path merely refers
// to an array owned by the caller and must not be kept for later.
Engine::Task<PlatformResponse> StoreHandler::Get(Path path, std::optional<PlatformNetworkingOptions> options) const {
    return SendForPlayer(networking, {ServiceUrl(networking.Hosts().StoreHost, path)}, options);
}
Engine::Task<PlatformResponse> StoreHandler::Change(Path path, const Json& body, const char* method) const {
    // Requests that change something go through CountedOnce, unlike those of Get.
    return SendForPlayer(networking, CountedOnce(ServiceUrl(networking.Hosts().StoreHost, path), body, method), {});
}

StoreHandler::Answer<StoreContent> StoreHandler::RequestStoreContent(
    std::optional<PlatformNetworkingOptions> options) const {
    return ReadMember("storeContent", Get({"v1", "store-content"}, options), StoreContent::Read);
}
StoreHandler::Answer<PendingOrders> StoreHandler::RequestPendingOrders() const {
    return ReadMember("orders", Get({"v1", "orders", "pending"}), PendingOrders::Read);
}

StoreHandler::Answer<Content> StoreHandler::BuyProduct(const Product& product, const PurchaseParams& params) const {
    Json body{{"productId", product.Id}};
    // A copy, because params is const and an entry may be added below.
    auto metadata = params.CustomMetadata;
    if (IsOffer(product)) {
        body["offerId"] = OrUndefined(product.OfferId);
        body["source"] = product.Source;
    } else {
        // Catalogue products carry their id in the metadata as well, replacing any entry the
        // caller stored under this key. Offers are described by offerId and source instead.
        metadata["__harrowen_platform_productid"] = product.Id;
    }
    body["customMetadata"] = Engine::ToJson(metadata);
    // Named variables keep the arrays behind both paths alive until Change has built the URL.
    const Path offers{"v1", "offers", "products", "buy"}, products{"v1", "products", "buy"};
    return ReadMember<Content>("content", Change(IsOffer(product) ? offers : products, body));
}

StoreHandler::Confirmation StoreHandler::IntentToBuy(const Product& product, const std::string& sku) const {
    Json body{{"purchaseIntention", {{"productId", product.Id}, {"sku", sku}}}};
    // Catalogue products need no further fields. Offers continue below with two more fields and a
    // path of their own.
    if (!IsOffer(product)) return Check(Change({"v1", "purchase-intentions"}, body));
    body["offerId"] = OrUndefined(product.OfferId);
    body["source"] = product.Source;
    return Check(Change({"v1", "offers", "purchase-intentions"}, body));
}

StoreHandler::Answer<Content> StoreHandler::ClaimProductOrder(const IapOrder& order) const {
    const Json body{{"transactionId", order.TransactionId}, {"productId", order.ProductId}};
    // Returns the content that the service reports for the claimed order, and uses PUT rather than
    // the default POST.
    return ReadMember<Content>("content", Change({"v1", "orders", "iap", "claim"}, body, "PUT"));
}

// Subscriptions

StoreHandler::Confirmation StoreHandler::Subscribe(const std::string& sku) const {
    return Check(Change({"v1", "subscriptions"}, Json{{"sku", sku}}));
}
StoreHandler::Confirmation StoreHandler::RenewSubscription(const std::string& transactionId) const {
    return Check(Change({"v1", "subscriptions", "renew"}, Json{{"transactionId", transactionId}}));
}
StoreHandler::Confirmation StoreHandler::EndSubscription(const std::string& transactionId) const {
    return Check(Change({"v1", "subscriptions", "end"}, Json{{"transactionId", transactionId}}, "PUT"));
}
StoreHandler::Confirmation StoreHandler::RestoreSubscription(const std::string& transactionId) const {
    return Check(Change({"v1", "subscriptions", "restore"}, Json{{"transactionId", transactionId}}, "PUT"));
}

}  // namespace Harrowen::Platform::Store
