#pragma once

#include "platform/core/networking/PlatformNetworking.h"
#include "platform/services/purchases/PurchaseTypes.h"

namespace Harrowen::Platform {

/// Sends the metadata of the player's next purchase of this product to the service that validates purchases. A failure
/// is only logged.
Engine::Task<> SavePurchasePayload(PlatformNetworking networking, PlatformLogger logger, std::string accountId,
                                   std::string sku, PurchaseMetadata payload);

}  // namespace Harrowen::Platform
