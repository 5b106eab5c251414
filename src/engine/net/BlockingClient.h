#pragma once

#include <atomic>
#include <chrono>
#include <string>

#include "engine/base/Time.h"

namespace Engine {

/// Sends HTTP requests from a thread that may wait for the answer. Reuses the connection if the server keeps it open.
/// On the main thread, use WebRequest instead.
class BlockingClient {
public:
    using Moment = std::chrono::steady_clock::time_point;

    BlockingClient();
    ~BlockingClient();
    BlockingClient(const BlockingClient&) = delete;
    BlockingClient& operator=(const BlockingClient&) = delete;

    /// Sends a PUT request. Returns true if the server accepted it (status 200 to 299) before the timeout.
    bool Put(const std::string& url, const std::string& body, TimeSpan timeout);
    /// Sets a deadline for all requests. Running requests are aborted within about a second after it, and new ones fail
    /// at once. May be called from any thread.
    void EndBy(Moment moment) { end = moment; }

private:
    static int OnProgress(void* self, int64_t, int64_t, int64_t, int64_t);

    void* easy;
    std::atomic<Moment> end = Moment::max();
};

}  // namespace Engine
