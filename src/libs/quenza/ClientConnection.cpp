/*
 * Runs a connection through its greeting, its heartbeats and its end. Bytes enter at Receive on
 * the network thread, become frames, and go through Tell to the handlers on the main thread.
 * Timers set with After watch for a missing greeting and for silence. Whatever ends the connection
 * goes through Lose, which reports it once.
 */
#include "libs/quenza/ClientConnection.h"

namespace Quenza::Detail {

std::shared_ptr<ClientConnection> ClientConnection::Open(const Engine::TcpOptions& options,
                                                         const std::string& handshake, Handlers handlers) {
    std::shared_ptr<ClientConnection> self(new ClientConnection(std::move(handlers)));
    // The TCP handlers hold only a weak pointer. A shared one would form a cycle, since the
    // connection owns `tcp`, and it would never be destroyed.
    std::weak_ptr weak = self;
    self->tcp = std::make_unique<Engine::TcpConnection>(
        options, Engine::TcpHandlers{
                     {},
                     [weak](std::string_view bytes) {
                         if (auto connection = weak.lock()) connection->Receive(bytes);
                     },
                     [weak](const Engine::TcpError& error) {
                         auto connection = weak.lock();
                         if (!connection) return;
                         if (error.kind == Engine::TcpError::None) return connection->Lose(std::nullopt);
                         connection->Lose(NetworkError{std::string(Engine::EnumName(error.kind)), error.message});
                     },
                 });
    quenza::Frame hello;
    hello.set_kind(quenza::Frame::HELLO);
    hello.set_body(handshake);
    self->Send(hello);
    self->After(options.timeout, &ClientConnection::GiveUpGreeting);
    return self;
}

void ClientConnection::Close() {
    // Also silences calls that Tell has already posted, because they look up the handlers only
    // when they run.
    handlers = nullptr;
    tcp->Close();
}

void ClientConnection::Receive(std::string_view bytes) {
    if (lost) return;
    // Any bytes count as a sign of life, even part of a frame.
    lastHeard = std::chrono::steady_clock::now();
    reader.Add(bytes);
    try {
        while (auto frame = reader.Next()) {
            if (frame->kind() == quenza::Frame::HEARTBEAT) continue;
            // The welcome is handled here and then also passed to the handler, unlike heartbeats.
            if (frame->kind() == quenza::Frame::WELCOME) Greet(*frame);
            Tell([frame = std::move(*frame)](const Handlers& to) mutable { to.received(frame); });
        }
    } catch (const std::runtime_error& error) {
        Lose(NetworkError{"Protocol", std::string("the server sent ") + error.what()});
    }
}

void ClientConnection::Greet(const quenza::Frame& welcome) {
    // A second welcome must not start another chain of Beat calls.
    if (std::exchange(greeted, true)) return;
    // The server chooses the interval within limits: 0 becomes 1 second, and 300 becomes 60.
    heartbeat = Engine::TimeSpan::FromSeconds(std::clamp<double>(welcome.heartbeat_seconds(), 1, 60));
    After(heartbeat, &ClientConnection::Beat);
}

void ClientConnection::GiveUpGreeting() {
    if (!greeted) Lose(NetworkError{"Timeout", "the server doesn't answer"});
}

void ClientConnection::Beat() {
    if (lost) return;
    constexpr int LongestSilence = 3;  // number of heartbeats
    auto silence = std::chrono::steady_clock::now() - lastHeard;
    // Ticks are converted to nanoseconds. With a heartbeat of 10 seconds, the connection is lost
    // once a Beat finds more than 30 seconds of silence.
    if (silence > std::chrono::nanoseconds(heartbeat.Ticks() * 100) * LongestSilence) {
        return Lose(NetworkError{"Lost", "the server has fallen silent"});
    }
    Send({});
    // Each Beat schedules the next, so returning early above ends the chain.
    After(heartbeat, &ClientConnection::Beat);
}

void ClientConnection::Lose(std::optional<NetworkError> error) {
    // Only the first reason counts; later errors and timeouts are dropped.
    if (std::exchange(lost, true)) return;
    Tell([error = std::move(error)](const Handlers& to) { to.closed(error ? &*error : nullptr); });
}

void ClientConnection::After(Engine::TimeSpan delay, void (ClientConnection::*action)()) {
    // A waiting timer doesn't keep the connection alive, and does nothing if it is gone.
    thread->PostAfter(delay, [weak = weak_from_this(), action] {
        if (auto self = weak.lock()) (self.get()->*action)();
    });
}

void ClientConnection::Tell(std::function<void(const Handlers&)> call) {
    world.Post([weak = weak_from_this(), call = std::move(call)] {
        auto self = weak.lock();
        // The handler may close the connection, but must not be destroyed before it returns.
        if (auto handlers = self ? self->handlers : nullptr) call(*handlers);
    });
}

}  // namespace Quenza::Detail
