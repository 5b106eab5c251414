#include "platform/services/purchases/PurchasePayload.h"

#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "platform/services/purchases/PurchasesData.h"

namespace Harrowen::Platform {

Engine::Task<Engine::WebResponse> SendPatiently(Engine::WebRequest request) {
    request.timeout = Engine::TimeSpan::FromSeconds(30);
    constexpr int MaxAttempts = 5;
    for (int attempt = 1;; ++attempt) {
        const Engine::WebResponse response = co_await request.Send();
        const bool refused = response.status >= 400 && response.status < 500;
        if (response.Ok() || refused || response.timedOut || attempt == MaxAttempts) co_return response;
        co_await Engine::Delay(Engine::TimeSpan::FromSeconds(std::min(1 << attempt, 3)));
    }
}

Engine::Task<> SavePurchasePayload(std::string accountId, std::string sku, PurchaseMetadata payload) {
    const std::string& service = PurchasesData::Data().payloadService;
    if (service.empty()) co_return;
    Engine::Json content = Engine::Json::object();
    for (auto& [key, value] : payload) content[key] = value;
    Engine::WebRequest request;
    request.url =
        service + "/api/v1/purchase/payload/player/" + Engine::EscapeUrl(accountId) + "/sku/" + Engine::EscapeUrl(sku);
    request.method = "PUT";
    request.headers = {{"Content-Type", "application/json"}};
    request.body = Engine::JsonText(
        {{"payload", content}, {"purchase_ts", Engine::World::Current().Time().UtcNow().ToUnixMilliseconds()}});

    const Engine::WebResponse response = co_await SendPatiently(std::move(request));
    if (response.Ok()) {
        Logging::Logger::GetLogger()->LogDebug("Payload saved successfully to backend. Status: {0}", response.status);
    } else {
        Logging::Logger::GetLogger()->LogWarning(
            "Failed to save payload to backend. Status: {0}, Error: {1}, DeserializationError: {2}", response.status,
            response.error, "");
    }
}

}  // namespace Harrowen::Platform
