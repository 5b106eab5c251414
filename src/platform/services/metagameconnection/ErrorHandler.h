#pragma once

#include "platform/services/metagameconnection/MetagameRequest.h"

namespace Harrowen::MetagameBase {

/// What a failed request may do to the queue that it stood in.
class IMetagameClientQueueWriteAccess {
public:
    virtual ~IMetagameClientQueueWriteAccess() = default;
    /// Removes the first request and sends the next one.
    virtual void FinishQueuedRequest() = 0;
    /// Drops all requests, without their callbacks.
    virtual void ResetQueue() = 0;
};

class IErrorHandler {
public:
    virtual ~IErrorHandler() = default;
    virtual void HandleQueuedRequestFailed(const MetagameRequest& request, const MetagameError& error) = 0;
};

/// Decides what a failed queued request does: the queue moves on, or the game gives up its state and starts again.
class ErrorHandler : public IErrorHandler {
public:
    /// The abort callback runs a frame after the failure, before the request's own callback.
    ErrorHandler(IMetagameClientQueueWriteAccess& queue, std::function<void()> abortCallback)
        : queue(queue), abortCallback(std::move(abortCallback)) {}

    void HandleQueuedRequestFailed(const MetagameRequest& request, const MetagameError& error) override;

    /// Whether nothing that waits behind the failed request makes sense any more.
    static bool IsCriticalError(const MetagameError& error);

private:
    IMetagameClientQueueWriteAccess& queue;
    std::function<void()> abortCallback;
};

}  // namespace Harrowen::MetagameBase
