#pragma once

#include "store/purchases/AskServer.h"

namespace Harrowen::Store {

/// Changes the player's subscriptions on the server without a payment. Only test servers accept these requests.
class CheatsStoreProvider {
public:
    explicit CheatsStoreProvider(IMetagameRequestHandler& requestHandler) : requestHandler(requestHandler) {}

    // The functions return the server's error; empty if they succeeded.

    using Answer = Engine::Task<std::optional<MetagameError>>;
    Answer Subscribe(const std::string& sku);
    Answer RenewSubscription(const std::string& transactionId);
    Answer EndSubscription(const std::string& transactionId);
    Answer RestoreSubscription(const std::string& transactionId);

private:
    IMetagameRequestHandler& requestHandler;
};

}  // namespace Harrowen::Store
