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

/// The server's end of one connection. It lives on the network thread; any thread may send and close. It takes no more
/// requests than are answered and read, so that nobody can fill the server's memory.
class ServerSocket : public std::enable_shared_from_this<ServerSocket> {
public:
    /// Both are called on the network thread. Nothing follows closed. Whatever is received must be Answered.
    struct Handlers {
        std::function<void(quenza::Frame frame)> received;
        std::function<void()> closed;
    };

    ServerSocket(std::unique_ptr<Engine::AcceptedStream> stream, std::shared_ptr<Engine::NetworkThread> thread);

    void Send(const quenza::Frame& frame);
    /// After what was sent before. The other side may take a few seconds for it.
    void Close();
    /// One frame less is waited for; its body had so many bytes.
    void Answered(size_t bytes);

    // On the network thread
    void Serve(Handlers handlers);
    /// At once.
    void End();
    std::chrono::steady_clock::time_point LastHeard() const { return lastHeard; }
    const std::string& Address() const { return stream->Address(); }
    /// The client has introduced itself.
    bool IsGreeted() const { return greeted; }

private:
    void Post(void (ServerSocket::*action)());
    void Move();
    void Receive();
    /// False when the connection has ended.
    bool TakeFrames();
    bool IsBusy();
    void Take(quenza::Frame frame);
    bool BeatsTooOften();
    /// False when the connection broke.
    bool Write();

    const std::unique_ptr<Engine::AcceptedStream> stream;
    const std::shared_ptr<Engine::NetworkThread> thread;
    std::optional<Handlers> handlers;  // none once it has ended
    FrameReader reader{LongestFromStranger};
    std::chrono::steady_clock::time_point lastHeard = std::chrono::steady_clock::now();
    std::chrono::steady_clock::time_point countedSince = lastHeard;
    int beats = 0;  // since then
    std::string sending;
    size_t sent = 0;
    bool greeted = false;
    std::atomic<int> unanswered{0};
    std::atomic<size_t> unansweredBytes{0};
    /// There may be more to receive, once it isn't busy any more.
    std::atomic<bool> paused{false};

    std::mutex lock;
    std::string written;  // not taken over into sending yet
    bool closing = false;
};

}  // namespace Quenza::Detail
