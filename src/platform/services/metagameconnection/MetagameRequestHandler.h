#pragma once

#include <deque>

#include "engine/base/OrderedMap.h"
#include "engine/world/Ref.h"
#include "platform/services/metagameconnection/ErrorHandler.h"
#include "platform/services/metagameconnection/IMetagameRequestHandler.h"

namespace Harrowen::MetagameBase {

/// Sends queued requests one at a time, in the order in which they were made, so that the server sees what the client
/// does in the same order. Others can go beside the queue. Belongs to the connection's owner.
class MetagameRequestHandler : public IMetagameRequestHandler,
                               public IMetagameClientQueueWriteAccess,
                               public Engine::Object {
public:
    /// Abort is called when a queued request fails that should not. With removeCancelled a cancelled request leaves the
    /// queue; otherwise it is still sent when its turn comes. Warnings begin with the name.
    MetagameRequestHandler(IMetagameClient& client, std::function<void()> abort, bool removeCancelled = false,
                           std::string name = "<MetagameRequestHandler>");
    void SetErrorHandler(std::unique_ptr<IErrorHandler> value) { errorHandler = std::move(value); }

    /// While the connection is away. Requests are still taken, and wait.
    void StopRequests() { halted = true; }
    /// Sends what waits. What had no answer yet goes out again; the server knows it by its key.
    void ResumeRequests() override;
    void AbortAfter(const MetagameError& error) override;
    /// All that is left, at once and in order. For the end of the connection: nobody looks at the answers any more.
    void SendRest();

    /// Its callbacks won't run.
    void CancelRequest(int identifier);
    void ClearAllRequests();

    void FinishQueuedRequest() override;
    void ResetQueue() override { requestQueue.clear(); }

protected:
    int Enqueue(std::shared_ptr<MetagameRequest> request) override;
    int Start(std::shared_ptr<MetagameRequest> request) override;

private:
    bool CanSend() const;
    void TriggerQueue();
    void FinishQueued(const MetagameRequest& request, const MetagameError* error);
    void ExecuteIndependent(MetagameRequest& request);
    void FinishIndependent(const MetagameRequest& request, const MetagameError* error);

    IMetagameClient& client;
    std::function<void()> abort;
    std::unique_ptr<IErrorHandler> errorHandler;
    /// The first one is on its way.
    std::deque<std::shared_ptr<MetagameRequest>> requestQueue;
    /// The last one that failed. It may still stand first in the queue, but its owner knows.
    std::weak_ptr<MetagameRequest> refused;
    Engine::OrderedMap<int, std::shared_ptr<MetagameRequest>> independentRequests;
    const bool removeCancelled;
    const std::string name;
    bool halted = false;
};

}  // namespace Harrowen::MetagameBase
