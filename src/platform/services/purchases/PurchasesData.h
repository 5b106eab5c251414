#pragma once

#include "libs/settings/ModuleData.h"

namespace Harrowen::Platform {

class PlatformIdentification;

/// Addresses of the services for purchases, used if PlatformServiceHosts has no ReceiptsStorageHost (for checkouts) or
/// ReceiptsStoragePayloadApiHost. A service without any address isn't used.
struct PurchasesData : Dravo::ModuleData<PurchasesData> {
    /// Device class that provides the billing.
    std::string billingClass = "BillingManager";
    std::string payloadService, checkoutService;

    void Describe(Engine::Fields& fields) {
        fields("billingClass", billingClass)("payloadService", payloadService)("checkoutService", checkoutService);
    }
};

/// Identifies the buyer and their installation.
struct PurchasesIdentity {
    std::string accountId, deviceId, bundleId, tenantId;

    static PurchasesIdentity Of(const PlatformIdentification& who);
};

}  // namespace Harrowen::Platform
