#pragma once

#include "platform/services/metagameconnection/IMetagameRequestHandler.h"

namespace Harrowen::Store {

using MetagameBase::IMetagameRequestHandler;
using MetagameBase::MetagameError;
using MetagameBase::MetagameReply;

/// Sends a request and waits for the answer. If the request is dropped, for example at a restart, it returns an error
/// instead of throwing TaskCancelled.
template <class Reply, class Argument>
Engine::Task<MetagameReply<Reply>> AskServer(IMetagameRequestHandler& handler, std::string route, Argument argument,
                                             MetagameBase::RequestOptions options = {}) {
    auto parameters = [argument] { return Quenza::Body(argument); };
    try {
        co_return co_await handler.Request<Reply>(std::move(route), std::move(parameters), options).GetAwaitable();
    } catch (const Engine::TaskCancelled&) {
        co_return MetagameReply<Reply>{{}, MetagameError{std::string(Quenza::ErrorCodes::Exited), "cancelled", {}}};
    }
}

}  // namespace Harrowen::Store
