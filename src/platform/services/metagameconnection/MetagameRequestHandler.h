#pragma once

#include <deque>

#include "engine/base/OrderedMap.h"
#include "engine/world/Ref.h"
#include "platform/services/metagameconnection/ErrorHandler.h"
#include "platform/services/metagameconnection/IMetagameRequestHandler.h"

namespace Harrowen::MetagameBase {

/// Lines of the log that differ between the game's own connection, for which these are, and the platform's.
struct RequestLogTexts {
    /// Beginning of every line.
    std::string name = "<MetagameRequestHandler>";
    const char* canceledIndependent = "Canceled independent request {0}";
    const char* canceledQueued = "Canceled queued request {0}";
    const char* finishedQueued = "Received queued request response {0}. Clean corresponding request. Queue size: {1}.";
    /// Warning if a request that should be cancelled doesn't exist. Null to write none.
    const char* notFound = nullptr;
    LoggerSource logger = Logging::Logger::GetLogger;
};

/// Sends queued requests one at a time and in order, so that the server sees the client's actions in the same order.
/// Other requests can be sent outside of the queue.
class MetagameRequestHandler : public IMetagameRequestHandler,
                               public IMetagameClientQueueWriteAccess,
                               public Engine::Object {
public:
    /// `abort` is called when a queued request fails, unless its shouldHandleError is false. If removeCancelled is
    /// true, a cancelled request leaves the queue; otherwise it is still sent when its turn comes.
    MetagameRequestHandler(IMetagameClient& client, std::function<void()> abort, bool removeCancelled = false,
                           RequestLogTexts texts = {});
    void SetErrorHandler(std::shared_ptr<IErrorHandler> value) { errorHandler = std::move(value); }

    /// Call this when the connection is lost. New requests are accepted, but wait until ResumeRequests() is called.
    void StopRequests() { halted = true; }
    /// Sends the waiting requests. Those without an answer are sent again; the server recognises them by their keys.
    void ResumeRequests() override;
    void AbortAfter(const MetagameError& error) override;
    /// Sends all queued requests at once, in their order, and ignores the answers. Call this before closing the
    /// connection.
    void SendRest();

    /// True if a queued request has no answer yet.
    bool HasQueuedRequests() const { return !requestQueue.empty(); }
    void CancelRequest(int identifier) override;
    void ClearAllRequests();

    void FinishQueuedRequest() override;
    void ResetQueue() override { requestQueue.clear(); }

protected:
    int Enqueue(std::shared_ptr<MetagameRequest> request) override;
    int Start(std::shared_ptr<MetagameRequest> request) override;

private:
    template <class... Args>
    void LogDebug(const char* text, const Args&... arguments) const;
    bool CanSend() const;
    void TriggerQueue();
    void FinishQueued(const MetagameRequest& request, const MetagameError* error);
    void ExecuteIndependent(MetagameRequest& request);
    void FinishIndependent(const MetagameRequest& request, const MetagameError* error);

    IMetagameClient& client;
    std::function<void()> abort;
    std::shared_ptr<IErrorHandler> errorHandler;
    /// Unanswered requests. Only the first one may have been sent.
    std::deque<std::shared_ptr<MetagameRequest>> requestQueue;
    /// The last request that failed. It may still be the first one in the queue, but isn't sent again, because its
    /// caller was notified.
    std::weak_ptr<MetagameRequest> refused;
    Engine::OrderedMap<int, std::shared_ptr<MetagameRequest>> independentRequests;
    const bool removeCancelled;
    const RequestLogTexts texts;
    bool halted = false;
};

}  // namespace Harrowen::MetagameBase
