#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "engine/net/NetworkThread.h"
#include "libs/quenza/Frames.h"

namespace Quenza::Detail {

/// The server's end of one connection. It lives on the network thread; any thread may send and close.
class ServerSocket : public std::enable_shared_from_this<ServerSocket> {
public:
    /// Both are called on the network thread. Nothing follows closed.
    struct Handlers {
        std::function<void(quenza::Frame frame)> received;
        std::function<void()> closed;
    };

    /// Takes over an open, non-blocking socket.
    ServerSocket(int file, std::shared_ptr<Engine::NetworkThread> thread);
    ~ServerSocket();

    void Send(const quenza::Frame& frame);
    /// After what was sent before. The other side may take a few seconds for it.
    void Close();

    // On the network thread
    void Serve(Handlers handlers);
    /// At once.
    void End();
    std::chrono::steady_clock::time_point LastHeard() const { return lastHeard; }

private:
    void Post(void (ServerSocket::*action)());
    void Move();
    void Receive();
    void Take(quenza::Frame frame);
    /// False when the connection broke.
    bool Write();

    const int file;
    const std::shared_ptr<Engine::NetworkThread> thread;
    std::optional<Handlers> handlers;  // none once it has ended
    FrameReader reader{LongestFromStranger};
    std::chrono::steady_clock::time_point lastHeard = std::chrono::steady_clock::now();
    std::string sending;
    size_t sent = 0;

    std::mutex lock;
    std::string written;  // not taken over into sending yet
    bool closing = false;
};

}  // namespace Quenza::Detail
