#pragma once

#include "engine/net/WebRequest.h"
#include "platform/services/purchases/PurchaseTypes.h"

namespace Harrowen::Platform {

/// Tries again what may still succeed.
Engine::Task<Engine::WebResponse> SendPatiently(Engine::WebRequest request);

/// Tells the service that checks purchases what goes with the player's next one of that product. It may fail: nobody
/// waits for it.
Engine::Task<> SavePurchasePayload(std::string accountId, std::string sku, PurchaseMetadata payload);

}  // namespace Harrowen::Platform
