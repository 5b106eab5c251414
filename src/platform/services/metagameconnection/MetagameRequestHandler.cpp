#include "platform/services/metagameconnection/MetagameRequestHandler.h"

#include <algorithm>

#include "libs/dispatch/ThreadDispatcher.h"

namespace Harrowen::MetagameBase {

MetagameRequestHandler::MetagameRequestHandler(IMetagameClient& client, std::function<void()> abort,
                                               bool removeCancelled, RequestLogTexts texts)
    : IMetagameRequestHandler(texts.logger),
      client(client),
      abort(std::move(abort)),
      errorHandler(std::make_unique<ErrorHandler>(*this, this->abort, texts.logger)),
      removeCancelled(removeCancelled),
      texts(std::move(texts)) {}

template <class... Args>
void MetagameRequestHandler::LogDebug(const char* text, const Args&... arguments) const {
    texts.logger()->LogDebug(texts.name + " " + text, arguments...);
}

bool MetagameRequestHandler::CanSend() const {
    return !halted && client.IsConnected();
}

void MetagameRequestHandler::ResumeRequests() {
    halted = false;
    if (!requestQueue.empty() && requestQueue.front() == refused.lock()) requestQueue.pop_front();
    TriggerQueue();
    if (!CanSend()) return;
    for (auto& [identifier, request] : Engine::OrderedMap(independentRequests)) ExecuteIndependent(*request);
}

void MetagameRequestHandler::AbortAfter(const MetagameError& error) {
    if (error.code == Quenza::ErrorCodes::Exited) return;  // the game has closed the connection itself
    Dravo::Modules::Interface::MainThreadDispatcher::Dispatch(abort);
}

void MetagameRequestHandler::SendRest() {
    const auto rest = std::exchange(requestQueue, {});
    if (!CanSend() || rest.empty()) return;
    // The first one was sent already.
    for (auto request = rest.begin() + 1; request != rest.end(); ++request) {
        (*request)->Execute(client, [](const MetagameError*) {});
    }
}

void MetagameRequestHandler::CancelRequest(int identifier) {
    if (auto independent = independentRequests.Find(identifier)) {
        LogDebug(texts.canceledIndependent, identifier);
        return (*independent)->Cancel();
    }
    auto queued = std::find_if(requestQueue.begin(), requestQueue.end(),
                               [&](auto& request) { return request->Identifier() == identifier; });
    if (queued == requestQueue.end()) {
        if (texts.notFound) texts.logger()->LogWarning(texts.name + " " + texts.notFound, identifier);
        return;
    }
    LogDebug(texts.canceledQueued, identifier);
    (*queued)->Cancel();
    if (!removeCancelled) return;
    const bool isFirst = queued == requestQueue.begin();
    requestQueue.erase(queued);
    LogDebug("Removed canceled request from the queue: {0}. Queue size: {1}.", identifier, requestQueue.size());
    if (isFirst) TriggerQueue();
}

void MetagameRequestHandler::ClearAllRequests() {
    ResetQueue();
    independentRequests.clear();
}

// Queued requests

int MetagameRequestHandler::Enqueue(std::shared_ptr<MetagameRequest> request) {
    int identifier = request->Identifier();
    requestQueue.push_back(request);
    LogDebug("Add new request on route {0}. Queue size: {1}.", request->Route(), requestQueue.size());
    if (requestQueue.size() == 1) TriggerQueue();
    return identifier;
}

void MetagameRequestHandler::TriggerQueue() {
    if (!CanSend() || requestQueue.empty()) return;
    LogDebug("Triggered new request.");
    auto request = requestQueue.front();
    LogDebug("Requesting {0}", request->ToString());
    request->Execute(client, [self = Engine::Ref(this), request = request.get()](const MetagameError* error) {
        if (self) self->FinishQueued(*request, error);
    });
}

void MetagameRequestHandler::FinishQueued(const MetagameRequest& request, const MetagameError* error) {
    // Ignore the answer if the queue was emptied in the meantime, or if the client was destroyed on purpose
    if (requestQueue.empty() || requestQueue.front().get() != &request) return;
    if (error && error->code == Quenza::ErrorCodes::Exited) return;
    if (error) {
        refused = requestQueue.front();
        errorHandler->HandleQueuedRequestFailed(request, *error);
    } else {
        FinishQueuedRequest();
    }
}

void MetagameRequestHandler::FinishQueuedRequest() {
    if (requestQueue.empty()) return;
    auto finished = requestQueue.front();
    requestQueue.pop_front();
    LogDebug(texts.finishedQueued, finished->ToString(), requestQueue.size());
    TriggerQueue();
}

// Requests outside of the queue

int MetagameRequestHandler::Start(std::shared_ptr<MetagameRequest> request) {
    int identifier = request->Identifier();
    independentRequests[identifier] = request;
    LogDebug("Start new request {0}. List size: {1}.", request->ToString(), independentRequests.size());
    if (CanSend()) ExecuteIndependent(*request);
    return identifier;
}

void MetagameRequestHandler::ExecuteIndependent(MetagameRequest& request) {
    LogDebug("Requesting {0}", request.ToString());
    request.Execute(client, [self = Engine::Ref(this), &request](const MetagameError* error) {
        if (self) self->FinishIndependent(request, error);
    });
}

void MetagameRequestHandler::FinishIndependent(const MetagameRequest& request, const MetagameError* error) {
    if (error) {
        texts.logger()->LogWarning(texts.name + " Request {0} failed. Error code: {1}, message: {2}. Response:\n{3}\n",
                                   request.ToString(), error->code, error->msg, Engine::ToJsonText(error->metadata));
    }
    const std::string finished = request.ToString();
    independentRequests.erase(request.Identifier());
    LogDebug("Received independent request response {0}. Clean corresponding request. List size: {1}.", finished,
             independentRequests.size());
}

}  // namespace Harrowen::MetagameBase
