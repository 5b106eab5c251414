#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/services/metagameconnection/IMetagameClient.h"

namespace Harrowen::MetagameBase {

struct RequestOptions {
    /// When the request fails in the queue the game restarts; otherwise the queue moves on.
    bool shouldHandleError = true;
};

/// A request as an object: whoever holds it sends it when its turn comes, again if need be, and may cancel it. What was
/// sent keeps it until the answer is there, also when its queue has ended: the caller has to hear of it.
class MetagameRequest : public std::enable_shared_from_this<MetagameRequest> {
public:
    /// Gives the argument; called each time the request is sent.
    using Parameters = std::function<Quenza::Body()>;
    /// The error is null on success.
    using Completion = std::function<void(const MetagameError* error)>;

    int Identifier() const { return identifier; }
    const std::string& Route() const { return call.route; }
    bool ShouldHandleError() const { return options.shouldHandleError; }
    /// "metagame.arenaHandler.getArena (#12)"
    std::string ToString() const { return call.route + " (#" + std::to_string(identifier) + ")"; }

    /// Sends it. When the answer is there the completion runs, and a frame later the request's own callback. Of a
    /// request that is sent again before its answer came, only the last completion runs.
    void Execute(IMetagameClient& client, Completion completion);
    /// From now on its callbacks don't run and its failure is nobody's business. It is still sent and completed.
    void Cancel();

private:
    friend class MetagameRequestFactory;
    MetagameRequest(int identifier, Quenza::QuenzaRequest call, Parameters parameters, RequestOptions options)
        : identifier(identifier), call(std::move(call)), parameters(std::move(parameters)), options(options) {}

    int identifier;
    Quenza::QuenzaRequest call;  // with the caller's callbacks, and no argument yet
    Parameters parameters;
    RequestOptions options;
    std::function<void()> cancelled;
};

/// A request whose answer is awaited. When it is cancelled the await throws Engine::TaskCancelled.
template <class Reply>
struct MetagameTaskRequest {
    std::shared_ptr<MetagameRequest> request;
    Engine::Task<MetagameReply<Reply>> awaitable;

    const Engine::Task<MetagameReply<Reply>>& GetAwaitable() const { return awaitable; }
};

/// Makes requests, numbered from 1.
class MetagameRequestFactory {
public:
    MetagameRequestFactory();

    /// The call has the reply's type and the callbacks.
    std::shared_ptr<MetagameRequest> Build(Quenza::QuenzaRequest call, MetagameRequest::Parameters parameters,
                                           RequestOptions options);

    template <class Reply>
    std::shared_ptr<MetagameRequest> BuildRequest(std::string route, MetagameRequest::Parameters parameters,
                                                  std::function<void(const Reply&)> success,
                                                  std::function<void(const MetagameError&)> failure,
                                                  RequestOptions options = {}) {
        return Build(Quenza::QuenzaRequest::For<Reply>(std::move(route), {}, std::move(success), std::move(failure)),
                     std::move(parameters), options);
    }
    template <class Reply>
    MetagameTaskRequest<Reply> BuildTaskRequest(std::string route, MetagameRequest::Parameters parameters,
                                                RequestOptions options = {}) {
        Engine::CancelSource cancel;  // a queue that goes on drops single requests
        Engine::TaskSource<MetagameReply<Reply>> source(cancel.Token());
        auto request = BuildRequest<Reply>(
            std::move(route), std::move(parameters),
            [source](const Reply& reply) {
                source.Complete(MetagameReply<Reply>{reply, {}});
            },
            [source](const MetagameError& error) {
                source.Complete(MetagameReply<Reply>{{}, error});
            },
            options);
        request->cancelled = [source, cancel]() mutable {
            cancel.Cancel();
            source.Cancel();
        };
        return {std::move(request), source.GetTask()};
    }

private:
    int counter = 0;
    std::string run;  // tells this factory's requests from those of all others
};

}  // namespace Harrowen::MetagameBase
