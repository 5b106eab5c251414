#pragma once

#include "platform/services/metagameconnection/MetagameRequest.h"

namespace Harrowen::MetagameBase {

/// Sends requests one after the other, each when the one before it is answered, or at once beside that queue.
class IMetagameRequestHandler {
public:
    virtual ~IMetagameRequestHandler() = default;

    /// Returns the request's number.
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
    // The same with the reply's type, the route and the callbacks in one
    int Request(Quenza::QuenzaRequest call, MetagameRequest::Parameters parameters, RequestOptions options = {}) {
        return Enqueue(factory.Build(std::move(call), std::move(parameters), options));
    }
    int RequestOffQueue(Quenza::QuenzaRequest call, MetagameRequest::Parameters parameters) {
        return Start(factory.Build(std::move(call), std::move(parameters), {}));
    }
    virtual void ResumeRequests() = 0;
    /// For queued requests that were sent without this handler: what follows when one of them fails.
    virtual void AbortAfter(const MetagameError& error) = 0;

protected:
    /// Both return the request's number.
    virtual int Enqueue(std::shared_ptr<MetagameRequest> request) = 0;
    virtual int Start(std::shared_ptr<MetagameRequest> request) = 0;

private:
    MetagameRequestFactory factory;
};

}  // namespace Harrowen::MetagameBase
