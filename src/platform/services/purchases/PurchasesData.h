#pragma once

#include "libs/settings/ModuleData.h"

namespace Harrowen::Platform {

class PlatformIdentification;

/// Settings for purchases.
struct PurchasesData : Dravo::ModuleData<PurchasesData> {
    /// Device class of the billing service; see Engine::Device.
    std::string billingClass = "BillingManager";
    /// Addresses of the services for the metadata of purchases and for web checkouts. Only used if
    /// PlatformServiceHosts::ReceiptsStoragePayloadApiHost or ReceiptsStorageHost is empty. A service without any
    /// address isn't used.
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
