#pragma once

#include "store/purchases/AskServer.h"

namespace Harrowen::Store {

/// Changes the player's subscriptions on the server without any store. For tools of test builds; other servers refuse.
class CheatsStoreProvider {
public:
    explicit CheatsStoreProvider(IMetagameRequestHandler& requestHandler) : requestHandler(requestHandler) {}

    // The answer is what went wrong, if anything

    using Answer = Engine::Task<std::optional<MetagameError>>;
    Answer Subscribe(const std::string& sku);
    Answer RenewSubscription(const std::string& transactionId);
    Answer EndSubscription(const std::string& transactionId);
    Answer RestoreSubscription(const std::string& transactionId);

private:
    IMetagameRequestHandler& requestHandler;
};

}  // namespace Harrowen::Store
