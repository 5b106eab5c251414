#pragma once

#include "libs/settings/ModuleData.h"

namespace Harrowen::Platform {

class PlatformIdentification;

/// Where purchases go, as far as the platform's own settings name no ReceiptsStorageHost (for the checkout) and
/// ReceiptsStoragePayloadApiHost. Without an address the service is not asked.
struct PurchasesData : Dravo::ModuleData<PurchasesData> {
    /// The device's class that sells.
    std::string billingClass = "BillingManager";
    std::string payloadService, checkoutService;

    void Describe(Engine::Fields& fields) {
        fields("billingClass", billingClass)("payloadService", payloadService)("checkoutService", checkoutService);
    }
};

/// Who buys, and on which installation.
struct PurchasesIdentity {
    std::string accountId, deviceId, bundleId, tenantId;

    static PurchasesIdentity Of(const PlatformIdentification& who);
};

}  // namespace Harrowen::Platform
