#pragma once

#include <functional>
#include <memory>

#include "engine/net/NetworkThread.h"
#include "engine/net/TcpConnection.h"
#include "engine/world/World.h"
#include "libs/quenza/Frames.h"
#include "libs/quenza/QuenzaClient.h"

namespace Quenza::Detail {

/// One connection to a server, from opening to closing. The network thread splits the data into frames and sends
/// heartbeats, even if the game is busy. The handlers are called on the main thread.
class ClientConnection : public std::enable_shared_from_this<ClientConnection> {
public:
    struct Handlers {
        std::function<void(quenza::Frame& frame)> received;
        /// Called once. The error is null if the server closed the connection properly.
        std::function<void(const NetworkError* error)> closed;
    };

    static std::shared_ptr<ClientConnection> Open(const Engine::TcpOptions& options, const std::string& handshake,
                                                  Handlers handlers);

    void Send(const quenza::Frame& frame) { tcp->Write(Wrap(frame)); }
    /// No handler is called after this.
    void Close();

private:
    explicit ClientConnection(Handlers handlers)
        : handlers(std::make_shared<Handlers>(std::move(handlers))), world(Engine::World::Current()) {}

    // The following functions run on the network thread
    void Receive(std::string_view bytes);
    void Greet(const quenza::Frame& welcome);
    void Beat();
    void Lose(std::optional<NetworkError> error);
    void After(Engine::TimeSpan delay, void (ClientConnection::*action)());
    void GiveUpGreeting();
    void Tell(std::function<void(const Handlers&)> call);

    std::shared_ptr<const Handlers> handlers;  // null after Close
    Engine::World& world;
    std::shared_ptr<Engine::NetworkThread> thread = Engine::NetworkThread::Current();
    FrameReader reader{LongestFromServer};
    Engine::TimeSpan heartbeat;
    std::chrono::steady_clock::time_point lastHeard;
    bool greeted = false;
    bool lost = false;
    std::unique_ptr<Engine::TcpConnection> tcp;
};

}  // namespace Quenza::Detail
