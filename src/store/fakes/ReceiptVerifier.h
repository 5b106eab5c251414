#pragma once

#include "engine/base/Json.h"
#include "engine/net/WebRequest.h"
#include "store/purchases/IIap.h"

namespace Harrowen::Store::Fakes {

/// Reports purchases in a fake store to the metagame server.
struct ReceiptVerifier {
    /// Address of the server. Empty if there is none.
    std::string url;
    /// In the form "name:password".
    std::string credential;

    /// Reports a payment. The payload must contain the player's id.
    Engine::Task<Engine::WebResponse> Verify(const std::string& sku, const std::string& transactionId,
                                             bool subscription, const IapPayload& payload) const;
    /// Reports the new end of a subscription.
    Engine::Task<Engine::WebResponse> ReportSubscription(const std::string& sku, const std::string& transactionId,
                                                         Engine::DateTime expiration,
                                                         const std::string& playerId) const;

private:
    Engine::Task<Engine::WebResponse> Send(const char* method, const char* path, const Engine::Json& body) const;
};

}  // namespace Harrowen::Store::Fakes
