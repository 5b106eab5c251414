#pragma once

#include <atomic>
#include <chrono>
#include <string>

#include "engine/base/Time.h"

namespace Engine {

/// Sends requests for a thread that may wait: one after the other, over the same connection as long as the server keeps
/// it. The main thread has WebRequest.
class BlockingClient {
public:
    using Moment = std::chrono::steady_clock::time_point;

    BlockingClient();
    ~BlockingClient();
    BlockingClient(const BlockingClient&) = delete;
    BlockingClient& operator=(const BlockingClient&) = delete;

    /// Whether the server has accepted it. Gives up after the time-out.
    bool Put(const std::string& url, const std::string& body, TimeSpan timeout);
    /// Any thread may call it: no request goes on for longer, give or take a second.
    void EndBy(Moment moment) { end = moment; }

private:
    static int OnProgress(void* self, int64_t, int64_t, int64_t, int64_t);

    void* easy;
    std::atomic<Moment> end = Moment::max();
};

}  // namespace Engine
