#pragma once

#include "engine/base/Json.h"
#include "engine/net/WebRequest.h"
#include "store/purchases/IIap.h"

namespace Harrowen::Store::Fakes {

/// Tells the metagame server what was paid in a store that is only played.
struct ReceiptVerifier {
    /// Empty when there is none.
    std::string url;
    /// "name:password"
    std::string credential;

    /// The payload names the player.
    Engine::Task<Engine::WebResponse> Verify(const std::string& sku, const std::string& transactionId,
                                             bool subscription, const IapPayload& payload) const;
    /// The subscription runs until then.
    Engine::Task<Engine::WebResponse> ReportSubscription(const std::string& sku, const std::string& transactionId,
                                                         Engine::DateTime expiration,
                                                         const std::string& playerId) const;

private:
    Engine::Task<Engine::WebResponse> Send(const char* method, const char* path, const Engine::Json& body) const;
};

}  // namespace Harrowen::Store::Fakes
