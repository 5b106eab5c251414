#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "engine/net/Listen.h"
#include "engine/net/NetworkThread.h"
#include "libs/quenza/Frames.h"

namespace Quenza::Detail {

/// The server's side of one connection. It runs on the network thread, but Send, Close and Answered can be called on
/// any thread. It stops reading while too many requests are unanswered or too many replies unread, so that a client
/// can't fill the server's memory.
class ServerSocket : public std::enable_shared_from_this<ServerSocket> {
public:
    /// Both handlers are called on the network thread; `closed` is the last call. Call Answered for every received
    /// frame.
    struct Handlers {
        std::function<void(quenza::Frame frame)> received;
        std::function<void()> closed;
    };

    ServerSocket(std::unique_ptr<Engine::AcceptedStream> stream, std::shared_ptr<Engine::NetworkThread> thread);

    void Send(const quenza::Frame& frame);
    /// Closes the connection after everything has been sent, within a few seconds.
    void Close();
    /// Call it when a received frame has been processed. `bytes` is the size of its body.
    void Answered(size_t bytes);

    // The following functions run on the network thread
    void Serve(Handlers handlers);
    /// Closes the connection immediately.
    void End();
    std::chrono::steady_clock::time_point LastHeard() const { return lastHeard; }
    const std::string& Address() const { return stream->Address(); }
    const std::string& CalledAddress() const { return stream->CalledAddress(); }
    /// True if the client has introduced itself.
    bool IsGreeted() const { return greeted; }

private:
    void Post(void (ServerSocket::*action)());
    void Move();
    void Receive();
    /// Passes complete frames to the handler. Returns false if the connection has ended.
    bool TakeFrames();
    bool IsBusy();
    void Take(quenza::Frame frame);
    bool BeatsTooOften();
    /// Returns false if the connection was lost.
    bool Write();

    const std::unique_ptr<Engine::AcceptedStream> stream;
    const std::shared_ptr<Engine::NetworkThread> thread;
    std::optional<Handlers> handlers;  // null if the connection has ended
    FrameReader reader{LongestFromStranger};
    std::chrono::steady_clock::time_point lastHeard = std::chrono::steady_clock::now();
    std::chrono::steady_clock::time_point countedSince = lastHeard;
    int beats = 0;  // number of heartbeats since countedSince
    std::string sending;
    size_t sent = 0;
    bool greeted = false;
    std::atomic<int> unanswered{0};
    std::atomic<size_t> unansweredBytes{0};
    /// True if reading has stopped because the client has too many open requests.
    std::atomic<bool> paused{false};

    std::mutex lock;
    std::string written;  // data that hasn't been moved to `sending` yet
    bool closing = false;
};

}  // namespace Quenza::Detail
