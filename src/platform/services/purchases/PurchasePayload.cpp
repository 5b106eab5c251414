/*
 * Builds one PUT request from the metadata, sends it and logs the outcome. The coroutine owns its
 * parameters, so a caller can start it without waiting and the data outlives the call.
 */
#include "platform/services/purchases/PurchasePayload.h"

#include "engine/base/Format.h"
#include "engine/world/World.h"
#include "platform/services/purchases/PurchasesData.h"

namespace Harrowen::Platform {

Engine::Task<> SavePurchasePayload(PlatformNetworking networking, PlatformLogger logger, std::string accountId,
                                   std::string sku, PurchaseMetadata payload) {
    const std::string& host = networking.Hosts().ReceiptsStoragePayloadApiHost;
    // A configured host takes precedence over the default. If both are empty, nothing is sent or
    // logged.
    const std::string& service = host.empty() ? PurchasesData::Data().payloadService : host;
    if (service.empty()) co_return;
    Engine::Json content = Engine::Json::object();
    for (auto& [key, value] : payload) content[key] = value;
    PlatformRequest request{ServiceUrl(service, {"api", "v1", "purchase", "payload", "player", accountId, "sku", sku}),
                            "PUT"};
    // The time is taken once, when the request is built, so repeated attempts carry the same
    // timestamp.
    request.Body = Engine::JsonText(
        {{"payload", content}, {"purchase_ts", Engine::World::Current().Time().UtcNow().ToUnixMilliseconds()}});

    // The purchase is validated soon, so don't wait long between the attempts.
    const PlatformResponse response =
        co_await networking.Send(std::move(request), PlatformNetworkingOptions{.MaxRetryIntervalInSeconds = 3});
    if (!response.Error) {
        logger.LogDebug(Engine::Format("Payload saved successfully to backend. Status: {0}", response.StatusCode));
    } else {
        // The last argument is an empty text that just fills the placeholder {2}.
        logger.LogWarning(
            Engine::Format("Failed to save payload to backend. Status: {0}, Error: {1}, DeserializationError: {2}",
                           response.StatusCode, *response.Error, ""));
    }
}

}  // namespace Harrowen::Platform
