#pragma once

#include <deque>
#include <functional>

#include "engine/net/WebRequest.h"

namespace Stratolance::Match {

/// Sends web requests one at a time, so that the receiver sees them in order.
class RequestQueue final : public Engine::Object {
public:
    using Answered = std::function<void(const Engine::WebResponse&)>;

    RequestQueue() = default;
    /// Sends the remaining requests, but waits two seconds at most.
    ~RequestQueue() override;

    void Send(Engine::WebRequest request, Answered answered);

private:
    struct Entry {
        Engine::WebRequest request;
        Answered answered;
    };

    void SendFirst();
    void FinishFirst();

    std::deque<Entry> waiting;
    Engine::Task<Engine::WebResponse> sending;  // request at the front of the queue
};

}  // namespace Stratolance::Match
