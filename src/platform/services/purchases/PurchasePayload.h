#pragma once

#include "platform/core/networking/PlatformNetworking.h"
#include "platform/services/purchases/PurchaseTypes.h"

namespace Harrowen::Platform {

/// Tells the service that checks purchases what goes with the player's next one of that product. It may fail: nobody
/// waits for it.
Engine::Task<> SavePurchasePayload(PlatformNetworking networking, PlatformLogger logger, std::string accountId,
                                   std::string sku, PurchaseMetadata payload);

}  // namespace Harrowen::Platform
