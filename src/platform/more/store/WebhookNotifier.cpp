#include "platform/more/store/WebhookNotifier.h"

namespace Harrowen::Platform::Store {
namespace {

StoreHandler::Confirmation CheckWebhook(Engine::Task<PlatformResponse> sent) {
    const PlatformResponse response = co_await sent;
    if (response.StatusCode == 200) co_return std::nullopt;
    co_return Utilities::Error{
        "WebhookNotifierError",
        response.Error.value_or("Webhook response was " + std::to_string(response.StatusCode) + " instead of 200 OK.")};
}

}  // namespace

StoreHandler::Confirmation WebhookNotifier::SendNewPurchase(
    const std::string& transactionId, const std::string& sku, const std::string& productId,
    const Engine::OrderedMap<std::string, std::string>& customGameData) const {
    Engine::Json payload = Engine::ToJson(customGameData);
    payload["__harrowen_platform_productid"] = productId;
    payload["__harrowen_platform_accountid"] = buyer.AccountId;
    payload["__harrowen_platform_tenantid"] = buyer.TenantId;
    const Engine::Json purchase{{"id", transactionId},
                                {"bundleId", buyer.BundleId},
                                {"latestSku", sku},
                                {"originalSku", sku},
                                {"latestPlayerId", buyer.AccountId},
                                {"originalPlayerId", buyer.AccountId},
                                {"purchaseType", "PURCHASE_TYPE_PRODUCT"},
                                {"environment", "ENVIRONMENT_SANDBOX"},
                                {"store", "STORE_APPLE"},
                                {"isTrialPeriod", false},
                                {"purchaseTime", "2023-04-28T13:22:39.000Z"},
                                {"cancellationTime", "1970-01-01T00:00:00.000Z"},
                                {"expirationTime", "1970-01-01T00:00:00.000Z"}};
    const Engine::Json request{
        {"customGamePayload", payload}, {"purchase", purchase}, {"eventType", "EVENT_TYPE_NEW_PURCHASE"}};
    return CheckWebhook(networking.Send({ServiceUrl(settings.Host, {"v1", "webhooks", "purchases"}),
                                         "POST",
                                         {},
                                         Engine::JsonText({{"purchaseRequest", request}}),
                                         {{"Authorization", "Basic " + settings.Credential}}}));
}

}  // namespace Harrowen::Platform::Store
