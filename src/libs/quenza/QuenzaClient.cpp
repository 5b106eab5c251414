/*
 * Sends numbered requests to a game server and hands replies, errors and pushes to callbacks.
 * Request stores a request in waiting under its id; a reply, an error, a timeout or a broken
 * connection takes it out before its callback runs, so a second outcome for the same id finds
 * nothing. LeaveConnection raises connectionNumber, and deferred work compares the number it
 * captured with the current one to notice that its connection is gone. Callbacks may send
 * requests, reconnect or destroy the client.
 */
#include "libs/quenza/QuenzaClient.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/world/Task.h"
#include "libs/quenza/ClientConnection.h"

namespace Quenza {

namespace {

QuenzaError LocalError(std::string_view code, std::string message) {
    return {std::string(code), std::move(message), {}};
}

QuenzaError ServerError(const protos::Error& from) {
    QuenzaError error{from.code(), from.msg(), {}};
    // If a key occurs twice, the later value wins.
    for (const auto& entry : from.metadata()) error.metadata[entry.key()] = entry.value();
    return error;
}

}  // namespace

void QuenzaRequest::Reply(Body reply) const {
    // This converts the reply in place, and the success callback made by For relies on that
    // conversion.
    if (read && !read(reply)) return Fail(LocalError(ErrorCodes::BadReply, "The reply can't be read"));
    if (success) success(std::move(reply));
}

QuenzaClient::~QuenzaClient() {
    EndLife();
    if (connection) connection->Close();
}

void QuenzaClient::Dispose() {
    Engine::Log(Engine::LogLevel::Info, Engine::Format("QuenzaClient Disposed {0}", reinterpret_cast<uintptr_t>(this)));
    if (!Alive()) return;
    EndLife();
    LeaveConnection();
    routes.clear();
    // The map is emptied first, because a failure callback may call Request and change waiting
    // during the loop.
    const auto failed = std::exchange(waiting, {});
    for (auto& [id, request] : failed) request.Fail(LocalError(ErrorCodes::Exited, "quenza exited"));
}

// Connection

void QuenzaClient::Connect(const std::string& host, int port,
                           const Engine::OrderedMap<std::string, std::string>& handshake) {
    LeaveConnection();
    // Posted, so that the failure callbacks of keyless requests don't run inside Connect.
    Later([this] { FailBroken(); });
    state = QuenzaClientState::Connecting;
    Engine::TcpOptions tcp{.host = host, .port = port, .timeout = options.connectionTimeout};
    tcp.useTls = !options.certificate.empty();
    if (tcp.useTls) {
        tcp.tls.caFile = options.certificate;
        if (options.checkKeyPin) tcp.tls.pinnedKeys = Engine::ServerKeyHashes(options.certificate);
    } else if (!Engine::IsThisMachine(host)) {
        // LeaveConnection has just raised the number, so another Connect or Disconnect before this
        // runs makes the numbers differ and drops the outdated report. Otherwise the state is
        // still Connecting, which OnClosed reports as FailToConnect.
        return Later([this, host, number = connectionNumber] {
            const NetworkError error{"Certificate", "There is no certificate to reach " + host + " safely"};
            if (number == connectionNumber) OnClosed(&error);
        });
    }
    awaitedWelcome = Engine::World::Current().AwaitAnswer();
    connection = Detail::ClientConnection::Open(
        tcp, Engine::ToJsonText(handshake),
        {[this](quenza::Frame& frame) { OnFrame(frame); }, [this](const NetworkError* error) { OnClosed(error); }});
}

void QuenzaClient::Disconnect() {
    if (state != QuenzaClientState::Connecting && state != QuenzaClientState::Connected) return;
    LeaveConnection();
    // Has to follow LeaveConnection, which resets the state to Inited. OnClosed then sees a state
    // other than Connecting and reports Disconnected.
    state = QuenzaClientState::Disconnecting;
    Later([this, number = connectionNumber] {
        if (number == connectionNumber) OnClosed(nullptr);
    });
}

void QuenzaClient::LeaveConnection() {
    ++connectionNumber;
    state = QuenzaClientState::Inited;
    awaitedWelcome = nullptr;
    // The server won't answer on the old connection any more.
    for (auto& [id, request] : waiting) request.awaited = nullptr;
    if (const auto left = std::exchange(connection, nullptr)) left->Close();
}

void QuenzaClient::OnClosed(const NetworkError* error) {
    // Read before LeaveConnection overwrites the state.
    const bool failed = state == QuenzaClientState::Connecting;
    LeaveConnection();
    const Engine::Ref self(this);
    NetWorkStateChangedEvent(failed ? QuenzaNetWorkState::FailToConnect : QuenzaNetWorkState::Disconnected, error);
    if (self) FailBroken();
}

void QuenzaClient::OnKicked() {
    LeaveConnection();
    const Engine::Ref self(this);
    NetWorkStateChangedEvent(QuenzaNetWorkState::Kicked, nullptr);
    // A handler of Kicked may already have opened a new connection, and Disconnected would then
    // seem to concern that one.
    if (self && !connection) NetWorkStateChangedEvent(QuenzaNetWorkState::Disconnected, nullptr);
    if (self) FailBroken();
}

void QuenzaClient::OnFrame(quenza::Frame& frame) {
    if (frame.kind() == quenza::Frame::WELCOME && state == QuenzaClientState::Connecting) {
        state = QuenzaClientState::Connected;
        awaitedWelcome = nullptr;
        messageFormat = frame.serializer() == "json" ? SerializationFormat::Json : SerializationFormat::Protobuf;
        return NetWorkStateChangedEvent(QuenzaNetWorkState::Connected, nullptr);
    }
    if (state != QuenzaClientState::Connected) return;

    // The frame's own flag describes its body; messageFormat governs what this client sends.
    Body body(std::move(*frame.mutable_body()),
              frame.json() ? SerializationFormat::Json : SerializationFormat::Protobuf, options.records);
    switch (frame.kind()) {
        case quenza::Frame::REPLY:
            // A reply that comes after its request has timed out or was replaced has an unknown id
            // and is dropped.
            if (const auto answered = waiting.extract(frame.id())) answered.mapped().Reply(std::move(body));
            break;
        case quenza::Frame::ERROR:
            Fail(frame.id(), ServerError(frame.error()));
            break;
        case quenza::Frame::PUSH:
            if (const auto route = routes.find(frame.route()); route != routes.end()) route->second(std::move(body));
            break;
        case quenza::Frame::KICK:
            OnKicked();
            break;
        default:
            break;
    }
}

// Requests

void QuenzaClient::Request(QuenzaRequest request) {
    if (!request.key.empty()) {
        std::erase_if(waiting, [&](const auto& entry) { return entry.second.key == request.key; });
    }
    const uint32_t id = ++requestCounter;
    quenza::Frame frame;
    frame.set_kind(quenza::Frame::REQUEST);
    frame.set_id(id);
    frame.set_route(request.route);
    frame.set_key(request.key);
    frame.set_json(request.argument.FormatFor(messageFormat) == SerializationFormat::Json);
    frame.set_body(request.argument.Encode(messageFormat, options.records));
    request.argument = {};
    request.awaited = Engine::World::Current().AwaitAnswer();
    waiting.emplace(id, std::move(request));

    // The server's reader rejects frames above this limit of 131072 bytes and ends the connection,
    // so an oversized request fails here alone. It is already in waiting, where the posted Fail
    // looks for it, and a key doesn't spare it from this failure.
    if (state != QuenzaClientState::Connected || frame.ByteSizeLong() > Detail::LongestFromClient) {
        return Later([this, id] { Fail(id, LocalError(ErrorCodes::NotConnected, "Failed to send request")); });
    }
    connection->Send(frame);
    Engine::Delay(options.requestTimeout).Then([this, id, number = connectionNumber, self = Engine::Ref(this)] {
        // A keyed request can outlive its connection, and the timer of the old connection must not
        // fail it after a reconnect.
        if (!self || number != connectionNumber) return;
        Fail(id, LocalError(ErrorCodes::Timeout, "The server doesn't answer"));
    });
}

/// Fails the open requests, except those with a key, which their owner sends again.
void QuenzaClient::FailBroken() {
    // Ids are collected first, because the callbacks may add or remove entries of waiting.
    std::vector<uint32_t> broken;
    for (auto& [id, request] : waiting) {
        if (request.key.empty()) broken.push_back(id);
    }
    const Engine::Ref self(this);
    for (uint32_t id : broken) {
        if (!self) return;
        Fail(id, LocalError(ErrorCodes::NotConnected, "The connection broke"));
    }
}

void QuenzaClient::Fail(uint32_t id, const QuenzaError& error) {
    if (const auto failed = waiting.extract(id)) failed.mapped().Fail(error);
}

void QuenzaClient::Later(std::function<void()> action) {
    // The actions capture a bare this, so the Ref is checked before they run.
    Engine::World::Current().Post([action = std::move(action), self = Engine::Ref(this)] {
        if (self) action();
    });
}

// Pushes

Engine::Subscription QuenzaClient::OnRoute(const std::string& route, std::function<void(Body push)> action) {
    return routes[route].Subscribe(std::move(action));
}

}  // namespace Quenza
