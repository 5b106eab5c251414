#pragma once

#include <deque>

#include "engine/base/OrderedMap.h"
#include "engine/world/Ref.h"
#include "platform/Runtime/Services/MetagameConnection/ErrorHandler.h"
#include "platform/Runtime/Services/MetagameConnection/IMetagameRequestHandler.h"

namespace Stratolance {

class IAppDelegate;

/// Keeps the server's picture of the player in step with the client's, which changes before the server has answered:
/// requests go out one at a time, in the order in which they were made, and one that fails restarts the game. Others
/// can go beside the queue. Belongs to the metagame connection's owner.
class QueuedRequestHandler final : public Harrowen::MetagameBase::IMetagameRequestHandler,
                                   public Harrowen::MetagameBase::IMetagameClientQueueWriteAccess,
                                   public Engine::Object {
public:
    using MetagameError = Harrowen::MetagameBase::MetagameError;
    using MetagameRequest = Harrowen::MetagameBase::MetagameRequest;
    using IErrorHandler = Harrowen::MetagameBase::IErrorHandler;

    QueuedRequestHandler(IAppDelegate& appDelegate, Harrowen::MetagameBase::IMetagameClient& client);
    void SetErrorHandler(std::unique_ptr<IErrorHandler> value) { errorHandler = std::move(value); }

    /// While the connection is away. Requests are still taken, and wait.
    void StopRequests() { halted = true; }
    /// Sends what waits. What had no answer yet goes out again; the server knows it by its key.
    void ResumeRequests() override;

    /// Its callbacks won't run; it is sent all the same.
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

    Harrowen::MetagameBase::IMetagameClient& client;
    std::unique_ptr<IErrorHandler> errorHandler;
    /// The first one is on its way.
    std::deque<std::shared_ptr<MetagameRequest>> requestQueue;
    Engine::OrderedMap<int, std::shared_ptr<MetagameRequest>> independentRequests;
    bool halted = false;
};

}  // namespace Stratolance
