#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/services/metagameconnection/IMetagameClient.h"

namespace Harrowen::MetagameBase {

struct RequestOptions {
    /// If true, the game restarts when the request fails in the queue. If false, the queue continues with the next
    /// request.
    bool shouldHandleError = true;
};

/// A request that can be sent again or cancelled. After it was sent, it stays alive until it is answered, even if its
/// queue is destroyed, so that the caller is always notified.
class MetagameRequest : public std::enable_shared_from_this<MetagameRequest> {
public:
    /// Returns the argument of the request. Called each time that the request is sent.
    using Parameters = std::function<Quenza::Body()>;
    /// The error is null if the request succeeded.
    using Completion = std::function<void(const MetagameError* error)>;

    int Identifier() const { return identifier; }
    const std::string& Route() const { return call.route; }
    bool ShouldHandleError() const { return options.shouldHandleError; }
    /// Returns a text such as "metagame.arenaHandler.getArena (#12)".
    std::string ToString() const { return call.route + " (#" + std::to_string(identifier) + ")"; }

    /// Sends the request. Calls `completion` when it is answered, and the request's own callback one frame later. If
    /// the request is sent again before it was answered, only the last completion is called.
    void Execute(IMetagameClient& client, Completion completion);
    /// Drops the caller's callbacks. A failure no longer restarts the game. The request is still sent, and the
    /// completion that was passed to Execute is still called.
    void Cancel();

private:
    friend class MetagameRequestFactory;
    MetagameRequest(int identifier, Quenza::QuenzaRequest call, Parameters parameters, RequestOptions options,
                    LoggerSource logger)
        : identifier(identifier),
          call(std::move(call)),
          parameters(std::move(parameters)),
          options(options),
          logger(std::move(logger)) {}

    int identifier;
    Quenza::QuenzaRequest call;  // has the caller's callbacks; the argument is added when it is sent
    Parameters parameters;
    RequestOptions options;
    LoggerSource logger;
    std::function<void()> cancelled;
};

/// A request whose answer can be awaited. If it is cancelled, awaiting it throws Engine::TaskCancelled.
template <class Reply>
struct MetagameTaskRequest {
    std::shared_ptr<MetagameRequest> request;
    Engine::Task<MetagameReply<Reply>> awaitable;

    const Engine::Task<MetagameReply<Reply>>& GetAwaitable() const { return awaitable; }
};

/// Creates requests and numbers them from 1.
class MetagameRequestFactory {
public:
    explicit MetagameRequestFactory(LoggerSource logger = Logging::Logger::GetLogger);

    /// `call` contains the reply's type and the callbacks.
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
        Engine::CancelSource cancel;  // also works if the answer has arrived but the caller hasn't resumed
        Engine::TaskSource<MetagameReply<Reply>> source(cancel.Token());
        auto request = BuildRequest<Reply>(
            std::move(route), std::move(parameters),
            [source](const Reply& reply) { source.Complete(MetagameReply<Reply>{reply, {}}); },
            [source](const MetagameError& error) { source.Complete(MetagameReply<Reply>{{}, error}); }, options);
        request->cancelled = [source, cancel]() mutable {
            cancel.Cancel();
            source.Cancel();
        };
        return {std::move(request), source.GetTask()};
    }

private:
    const LoggerSource logger;
    int counter = 0;
    std::string run;  // random prefix of the requests' keys, by which the server recognizes repeated requests
};

}  // namespace Harrowen::MetagameBase
