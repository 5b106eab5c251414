#pragma once

#include "platform/services/metagameconnection/MetagameRequest.h"

namespace Harrowen::MetagameBase {

/// Lets an error handler change the queue of the failed request.
class IMetagameClientQueueWriteAccess {
public:
    virtual ~IMetagameClientQueueWriteAccess() = default;
    /// Removes the first request and sends the next one.
    virtual void FinishQueuedRequest() = 0;
    /// Drops all requests without calling their callbacks.
    virtual void ResetQueue() = 0;
};

class IErrorHandler {
public:
    virtual ~IErrorHandler() = default;
    virtual void HandleQueuedRequestFailed(const MetagameRequest& request, const MetagameError& error) = 0;
};

/// Handles the failure of a queued request: either the queue continues, or the game drops its state and restarts.
class ErrorHandler : public IErrorHandler {
public:
    /// abortCallback must restart the game, for example by closing the connection. It runs one frame after the failure,
    /// before the request's own callback.
    ErrorHandler(IMetagameClientQueueWriteAccess& queue, std::function<void()> abortCallback,
                 LoggerSource logger = Logging::Logger::GetLogger)
        : queue(queue), abortCallback(std::move(abortCallback)), logger(std::move(logger)) {}

    void HandleQueuedRequestFailed(const MetagameRequest& request, const MetagameError& error) override;

    /// Returns whether the client's state is wrong after this error. The remaining requests in the queue are then
    /// dropped.
    static bool IsCriticalError(const MetagameError& error);

private:
    IMetagameClientQueueWriteAccess& queue;
    std::function<void()> abortCallback;
    LoggerSource logger;
};

}  // namespace Harrowen::MetagameBase
