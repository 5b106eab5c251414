#pragma once

#include "platform/services/metagameconnection/MetagameRequest.h"

namespace Harrowen::MetagameBase {

/// Sends requests one after another: each is sent when the previous one has been answered. Can also send requests
/// immediately, outside of that queue.
class IMetagameRequestHandler {
public:
    explicit IMetagameRequestHandler(LoggerSource logger = Logging::Logger::GetLogger) : factory(std::move(logger)) {}
    virtual ~IMetagameRequestHandler() = default;

    /// Adds a request to the queue and returns its number.
    template <class Reply>
    int Request(std::string route, MetagameRequest::Parameters parameters, std::function<void(const Reply&)> success,
                std::function<void(const MetagameError&)> failure, RequestOptions options = {}) {
        return Enqueue(factory.BuildRequest<Reply>(std::move(route), std::move(parameters), std::move(success),
                                                   std::move(failure), options));
    }
    template <class Reply>
    MetagameTaskRequest<Reply> Request(std::string route, MetagameRequest::Parameters parameters,
                                       RequestOptions options = {}) {
        auto made = factory.BuildTaskRequest<Reply>(std::move(route), std::move(parameters), options);
        Enqueue(made.request);
        return made;
    }
    template <class Reply>
    int RequestOffQueue(std::string route, MetagameRequest::Parameters parameters,
                        std::function<void(const Reply&)> success, std::function<void(const MetagameError&)> failure) {
        return Start(factory.BuildRequest<Reply>(std::move(route), std::move(parameters), std::move(success),
                                                 std::move(failure)));
    }
    template <class Reply>
    MetagameTaskRequest<Reply> RequestOffQueue(std::string route, MetagameRequest::Parameters parameters) {
        auto made = factory.BuildTaskRequest<Reply>(std::move(route), std::move(parameters));
        Start(made.request);
        return made;
    }
    // These take the reply's type, the route and the callbacks as one object
    int Request(Quenza::QuenzaRequest call, MetagameRequest::Parameters parameters, RequestOptions options = {}) {
        return Enqueue(factory.Build(std::move(call), std::move(parameters), options));
    }
    int RequestOffQueue(Quenza::QuenzaRequest call, MetagameRequest::Parameters parameters) {
        return Start(factory.Build(std::move(call), std::move(parameters), {}));
    }
    /// Prevents the request's callbacks from being called, and the game from restarting if the request fails.
    virtual void CancelRequest(int identifier) = 0;
    virtual void ResumeRequests() = 0;
    /// Call this if a request that was sent without this handler has failed, and the game can't continue. It has the
    /// same effect as the failure of a queued request.
    virtual void AbortAfter(const MetagameError& error) = 0;

protected:
    /// Both return the request's number.
    virtual int Enqueue(std::shared_ptr<MetagameRequest> request) = 0;
    virtual int Start(std::shared_ptr<MetagameRequest> request) = 0;

private:
    MetagameRequestFactory factory;
};

}  // namespace Harrowen::MetagameBase
