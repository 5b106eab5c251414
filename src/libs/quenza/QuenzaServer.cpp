/*
 * Runs the server's side of the protocol on two threads. The network thread accepts connections,
 * makes room when the server is full and sweeps out silent clients; the main thread manages the
 * sessions and calls the handler. A received frame crosses over through Post, which waits for the
 * client's turn, and reaches OnFrame: the first one must be a HELLO and leads to a session in
 * Welcome, later requests go to Answer. Replies and pushes go back through ServerSocket::Send.
 * Stop clears running on the main thread, so actions still queued there are skipped.
 */
#include "libs/quenza/QuenzaServer.h"

#include <sys/epoll.h>

#include "engine/net/Turns.h"
#include "engine/world/World.h"
#include "libs/quenza/ServerSocket.h"

namespace Quenza {

namespace {

quenza::Frame ErrorFrame(uint32_t id, const QuenzaError& error) {
    quenza::Frame frame;
    frame.set_kind(quenza::Frame::ERROR);
    frame.set_id(id);
    frame.mutable_error()->set_code(error.code);
    frame.mutable_error()->set_msg(error.msg);
    for (const auto& [key, value] : error.metadata)
        Protocol::Set(*frame.mutable_error()->mutable_metadata(), key, value);
    return frame;
}

}  // namespace

/// Accepts clients on the network thread and manages their sessions on the main thread.
class QuenzaServer::Listener : public std::enable_shared_from_this<Listener> {
public:
    Listener(const std::string& address, uint16_t port, IQuenzaServerHandler& handler, const Options& options)
        : handler(handler), options(options), port(address, port, options.identity) {}

    uint16_t Port() const { return port.Port(); }
    void Start();
    void Stop();

private:
    using Socket = std::shared_ptr<Detail::ServerSocket>;

    // The following functions run on the network thread
    void Accept();
    /// Returns false if the server is full and the newcomer from this address has to be refused.
    bool MakeRoom(const std::string& newcomer);
    /// Returns true if the client hasn't sent anything for this number of heartbeats.
    bool IsSilentFor(double heartbeats, const Socket& socket) const {
        // With the default heartbeat of 5 seconds, 1.5 heartbeats mean more than 7.5 seconds of
        // silence, and 3 mean more than 15.
        const std::chrono::duration<double> silence = std::chrono::steady_clock::now() - socket->LastHeard();
        return silence.count() > options.heartbeat.TotalSeconds() * heartbeats;
    }
    void Sweep();
    void PostSweep() {
        // Fires once; Sweep schedules the next one. The weak pointer lets the chain end when the
        // listener is gone.
        thread->PostAfter(options.heartbeat, [weak = weak_from_this()] {
            if (auto self = weak.lock()) self->Sweep();
        });
    }

    /// Runs the action on the main thread when it is this client's turn.
    void Post(const std::shared_ptr<Engine::Turns::Line>& line, std::function<void()> action) {
        turns->Add(line, [weak = weak_from_this(), action = std::move(action)] {
            // Holding self keeps the listener alive during the action, whose captured this is a
            // bare pointer.
            auto self = weak.lock();
            if (self && self->running) action();
        });
    }

    // The following functions run on the main thread
    void OnFrame(const Socket& socket, quenza::Frame& frame);
    void Welcome(const Socket& socket, const std::string& handshake);
    void Answer(QuenzaSession& session, quenza::Frame& frame);
    void OnClosed(const Socket& socket);

    IQuenzaServerHandler& handler;
    const Options options;
    Engine::ListeningPort port;
    const std::shared_ptr<Engine::Turns> turns = Engine::Turns::Current();
    const std::shared_ptr<Engine::NetworkThread> thread = Engine::NetworkThread::Current();
    std::vector<Socket> sockets;  // used only on the network thread
    std::map<Socket, std::unique_ptr<QuenzaSession>> sessions;
    bool running = true;
};

// Separate from the constructor, because weak_from_this needs a shared_ptr that already owns the
// listener.
void QuenzaServer::Listener::Start() {
    thread->Post([weak = weak_from_this()] {
        auto self = weak.lock();
        if (!self) return;
        self->thread->Watch(self->port.File(), EPOLLIN, [weak](uint32_t) {
            if (auto listener = weak.lock()) listener->Accept();
        });
        self->PostSweep();
    });
}

void QuenzaServer::Listener::Stop() {
    running = false;
    port.Close();
    // The strong pointer keeps the listener alive until the network thread has cleaned up, even if
    // the QuenzaServer is destroyed meanwhile.
    thread->Post([self = shared_from_this()] {
        self->thread->Unwatch(self->port.File());
        // End calls the closed callback, which erases from sockets, so the loop runs over a list
        // taken out beforehand.
        for (auto& socket : std::exchange(self->sockets, {})) socket->End();
    });
    sessions.clear();
}

void QuenzaServer::Listener::Accept() {
    for (int come = 0; come < Engine::ListeningPort::MostAtOnce; ++come) {
        auto stream = port.Accept();
        if (!stream) return;
        if (!MakeRoom(stream->Address())) {
            // Accept runs on the network thread, but the handler has to be called on the main
            // thread.
            Post(turns->Open(stream->Address()), [this] { handler.OnRefused(); });
            continue;
        }
        auto socket = std::make_shared<Detail::ServerSocket>(std::move(stream), thread);
        sockets.push_back(socket);
        const auto line = turns->Open(socket->Address());
        // The socket stores these callbacks, so a strong pointer in them would make it own itself.
        std::weak_ptr weak = socket;
        socket->Serve({
            [this, weak, line](quenza::Frame frame) {
                // The size is stored separately because Answer moves the body out of the frame,
                // while Answered must subtract exactly what the socket added on receipt.
                Post(line, [this, weak, size = frame.body().size(), frame = std::move(frame)]() mutable {
                    const auto from = weak.lock();
                    if (!from) return;
                    OnFrame(from, frame);
                    from->Answered(size);
                });
            },
            [this, weak, line] {
                auto closed = weak.lock();
                std::erase(sockets, closed);
                Post(line, [this, closed] { OnClosed(closed); });
            },
        });
    }
}

bool QuenzaServer::Listener::MakeRoom(const std::string& newcomer) {
    if (sockets.size() < options.mostClients) return true;
    // A game whose connection broke tries to return for a few seconds only. Sweep may find the old connection later.
    constexpr double MissedHeartbeat = 1.5;
    // A copy, since End removes the socket from the vector through the closed callback. That
    // removal is also what frees the place.
    const Socket quietest = *std::ranges::min_element(sockets, {}, [](auto& socket) { return socket->LastHeard(); });
    if (IsSilentFor(MissedHeartbeat, quietest)) return quietest->End(), true;
    std::vector<Engine::TakenPlace> places;
    for (auto& socket : sockets) places.push_back({socket->Address(), socket->IsGreeted()});
    const auto leaving = Engine::WhoGivesWayTo(newcomer, places);
    // The index fits because places was filled in the order of sockets. The temporary Socket keeps
    // the object alive while End erases its element.
    if (leaving) Socket(sockets[*leaving])->End();
    return leaving.has_value();
}

/// Closes connections to clients that haven't sent anything for a while.
void QuenzaServer::Listener::Sweep() {
    constexpr double LongestSilence = 3;  // number of heartbeats
    // Iterates over a copy, because End erases from sockets.
    for (const auto& socket : std::vector(sockets)) {
        if (IsSilentFor(LongestSilence, socket)) socket->End();
    }
    PostSweep();
}

void QuenzaServer::Listener::OnFrame(const Socket& socket, quenza::Frame& frame) {
    const auto found = sessions.find(socket);
    if (found == sessions.end()) {
        if (frame.kind() != quenza::Frame::HELLO) return socket->Close();
        Welcome(socket, frame.body());
    } else if (frame.kind() == quenza::Frame::REQUEST) {
        Answer(*found->second, frame);
    }
}

void QuenzaServer::Listener::Welcome(const Socket& socket, const std::string& handshake) {
    Engine::Json facts;
    try {
        facts = Engine::ParseJson(handshake);
    } catch (const Engine::JsonError&) {
    }
    // An array or a number closes the connection, too. No session exists yet, so the handler hears
    // nothing of this client.
    if (!facts.is_object()) return socket->Close();

    quenza::Frame welcome;
    welcome.set_kind(quenza::Frame::WELCOME);
    welcome.set_serializer(options.jsonMessages ? "json" : "protobuf");
    // Whole seconds, at least 1: 0.4 becomes 1 and 2.7 becomes 2.
    welcome.set_heartbeat_seconds(uint32_t(std::max(1.0, options.heartbeat.TotalSeconds())));
    // Sent before OnConnected, because the client ignores pushes that arrive before the welcome.
    socket->Send(welcome);
    auto& session = sessions[socket];
    session.reset(new QuenzaSession(socket, options.jsonMessages));
    handler.OnConnected(*session, facts);
}

void QuenzaServer::Listener::Answer(QuenzaSession& session, quenza::Frame& frame) {
    // A copy, because the handler may close the session, which sets its pointer to null. Sending
    // on the closed socket then does nothing.
    const Socket socket = session.socket;
    if (!socket) return;
    const uint32_t id = frame.id();
    QuenzaServerReply reply;
    try {
        reply = handler.OnRequest(session, {std::move(*frame.mutable_route()), std::move(*frame.mutable_body()),
                                            frame.json(), std::move(*frame.mutable_key())});
    } catch (...) {
        Engine::LogCurrentException("answering a request");
        reply.error = QuenzaError{"QV-500", "Internal error", {}};
    }
    if (reply.error) return socket->Send(ErrorFrame(id, *reply.error));
    quenza::Frame answer;
    answer.set_kind(quenza::Frame::REPLY);
    answer.set_id(id);
    answer.set_json(frame.json());
    answer.set_body(std::move(reply.body));
    socket->Send(answer);
}

void QuenzaServer::Listener::OnClosed(const Socket& socket) {
    // A client that left before it was welcomed has no session, and the handler isn't told.
    const auto closed = sessions.extract(socket);
    if (closed) handler.OnDisconnected(*closed.mapped());
}

QuenzaServer::QuenzaServer(const std::string& address, uint16_t port, IQuenzaServerHandler& handler, Options options)
    : listener(std::make_shared<Listener>(address, port, handler, options)) {
    listener->Start();
}

QuenzaServer::~QuenzaServer() {
    listener->Stop();
}

uint16_t QuenzaServer::Port() const {
    return listener->Port();
}

std::string QuenzaSession::Address() const {
    return socket ? socket->Address() : std::string();
}

std::string QuenzaSession::CalledAddress() const {
    return socket ? socket->CalledAddress() : std::string();
}

void QuenzaSession::Push(const std::string& route, const Protocol::Message& message) {
    if (!socket) return;
    quenza::Frame frame;
    frame.set_kind(quenza::Frame::PUSH);
    frame.set_route(route);
    frame.set_json(jsonMessages);
    // Pushes follow the server's setting, whereas a reply carries the format flag of its request.
    frame.set_body(jsonMessages ? Protocol::ToJson(message) : Protocol::Encode(message));
    socket->Send(frame);
}

void QuenzaSession::Kick() {
    if (!socket) return;
    quenza::Frame frame;
    frame.set_kind(quenza::Frame::KICK);
    // Has to precede Close, after which Send discards frames.
    socket->Send(frame);
    Close();
}

void QuenzaSession::Close() {
    // A second call finds null and does nothing. The listener's map still holds the session, so
    // OnClosed can report it once the socket ends.
    if (const auto closed = std::exchange(socket, nullptr)) closed->Close();
}

}  // namespace Quenza
