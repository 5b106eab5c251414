/*
 * Sends subscription changes to the metagame server. Each method fills the message for its route
 * and passes it to one shared coroutine, whose result is just the error of the reply.
 */
#include "store/catalogue/CheatsStoreProvider.h"

#include "protocol/platform/store/subscription_cheats_handler.pb.h"

#include <google/protobuf/empty.pb.h>

namespace Harrowen::Store {
namespace {

// The route and argument are taken by value, so the coroutine owns them while it waits and callers
// may pass temporaries. The handler is a reference and must live until the reply arrives.
template <class Argument>
CheatsStoreProvider::Answer ChangeSubscription(IMetagameRequestHandler& handler, std::string route, Argument argument) {
    const auto reply = co_await AskServer<google::protobuf::Empty>(handler, std::move(route), std::move(argument));
    co_return reply.error;
}

// The message types differ but share this setter, so one template fills them.
template <class Argument>
Argument ForTransaction(const std::string& transactionId) {
    Argument argument;
    argument.set_transaction_id(transactionId);
    return argument;
}

}  // namespace

// Takes a SKU, as there is no transaction to name yet.
CheatsStoreProvider::Answer CheatsStoreProvider::Subscribe(const std::string& sku) {
    protos::v1::SubscribeCheatArg argument;
    argument.set_sku(sku);
    return ChangeSubscription(requestHandler, "metagame.storeHandler.subscribe", argument);
}
CheatsStoreProvider::Answer CheatsStoreProvider::RenewSubscription(const std::string& transactionId) {
    return ChangeSubscription(requestHandler, "metagame.storeHandler.renewSubscription",
                              ForTransaction<protos::v1::RenewSubscriptionCheatArg>(transactionId));
}
// The route says "cancel" where the method and message say "end".
CheatsStoreProvider::Answer CheatsStoreProvider::EndSubscription(const std::string& transactionId) {
    return ChangeSubscription(requestHandler, "metagame.storeHandler.cancelSubscription",
                              ForTransaction<protos::v1::EndSubscriptionCheatArgs>(transactionId));
}
CheatsStoreProvider::Answer CheatsStoreProvider::RestoreSubscription(const std::string& transactionId) {
    return ChangeSubscription(requestHandler, "metagame.storeHandler.restoreSubscription",
                              ForTransaction<protos::v1::RestoreSubscriptionCheatArgs>(transactionId));
}

}  // namespace Harrowen::Store
