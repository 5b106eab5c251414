/*
 * Sends queued web requests one after the other. The request under way stays at the front until
 * its answer arrives, so a queue that isn't empty means that one is being sent.
 */
#include "match/server/requests/RequestQueue.h"

#include <chrono>
#include <thread>

namespace Stratolance::Match {

// The two seconds cover all remaining requests together. Callbacks are still called from here, so
// what they use must outlive the queue.
RequestQueue::~RequestQueue() {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(2);
    while (!waiting.empty()) {
        while (!sending.Done()) {
            if (std::chrono::steady_clock::now() > end) return;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        FinishFirst();
    }
}

void RequestQueue::Send(Engine::WebRequest request, Answered answered) {
    request.timeout = Engine::TimeSpan::FromSeconds(10);  // a request that hangs must not block the others for long
    request.longestBody = 64 << 10;                       // answers are short
    waiting.push_back({std::move(request), std::move(answered)});
    if (waiting.size() == 1) SendFirst();
}

void RequestQueue::SendFirst() {
    sending = waiting.front().request.Send();
    sending.Then([this, self = Engine::Ref(this)] {
        if (self) FinishFirst();
    });
}

void RequestQueue::FinishFirst() {
    Entry sent = std::move(waiting.front());
    waiting.pop_front();
    Engine::WebResponse response = sending.Result();
    // Sends the next request before the callback runs, so that a callback may call Send itself
    // without starting two at once.
    if (!waiting.empty()) SendFirst();
    sent.answered(response);
}

}  // namespace Stratolance::Match
