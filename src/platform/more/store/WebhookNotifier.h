#pragma once

#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/store/StoreHandler.h"

namespace Harrowen::Platform::Store {

/// For tests: reports a purchase to the store service's sandbox, as the billing service's server would do. The order
/// can't be claimed before that.
class WebhookNotifier {
public:
    struct Settings {
        /// Address of the store service, such as "https://store.example.com:8002".
        std::string Host;
        /// "user:password" in Base64. Secret: never log or show it.
        std::string Credential;
    };
    struct Buyer {
        std::string AccountId, TenantId, BundleId;
    };
    WebhookNotifier(PlatformNetworking networking, Settings settings, Buyer buyer)
        : networking(std::move(networking)), settings(std::move(settings)), buyer(std::move(buyer)) {}

    StoreHandler::Confirmation SendNewPurchase(
        const std::string& transactionId, const std::string& sku, const std::string& productId,
        const Engine::OrderedMap<std::string, std::string>& customGameData) const;

private:
    const PlatformNetworking networking;
    const Settings settings;
    const Buyer buyer;
};

}  // namespace Harrowen::Platform::Store
