#pragma once

#include "engine/world/Task.h"
#include "platform/Runtime/Services/Purchases/PurchaseTypes.h"

namespace Harrowen::Platform {

/// Tells the service that checks purchases what goes with the player's next one of that product. It may fail: nobody
/// waits for it.
Engine::Task<> SavePurchasePayload(std::string accountId, std::string sku, PurchaseMetadata payload);

}  // namespace Harrowen::Platform
