#pragma once

#include <any>
#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/net/Listen.h"
#include "libs/quenza/Body.h"
#include "libs/quenza/QuenzaError.h"

namespace Quenza {

namespace Detail {
class ServerSocket;
}

struct QuenzaServerRequest {
    std::string route;
    std::string body;
    /// True if the body is JSON. The reply must be JSON as well.
    bool json = false;
    /// Identifies a request that the client may send again, perhaps over a new connection. Execute it only once and
    /// return the same answer each time. Empty for requests that are never repeated.
    std::string key;

    /// Null if the body can't be converted to T.
    template <std::derived_from<Protocol::Message> T>
    std::optional<T> Argument() const {
        Body argument(body, json ? SerializationFormat::Json : SerializationFormat::Protobuf);
        if (!argument.Read<T>()) return std::nullopt;
        return argument.Get<T>();
    }
    /// Converts the reply to the format that the client expects.
    std::string Encode(const Protocol::Message& reply) const {
        return json ? Protocol::ToJson(reply) : Protocol::Encode(reply);
    }
};

struct QuenzaServerReply {
    std::string body;
    /// If set, the error is sent instead of the body.
    std::optional<QuenzaError> error;
};

/// One connected client. Destroyed after OnDisconnected has returned.
class QuenzaSession {
public:
    /// Free for the handler's own data about the client.
    std::any data;

    /// The client's IP address, such as "192.168.1.5".
    std::string Address() const;
    /// IP address of this machine that the client has called. Empty after Close.
    std::string CalledAddress() const;
    void Push(const std::string& route, const Protocol::Message& message);
    /// Notifies the client that it was thrown out, and closes the connection. Its open requests aren't answered.
    void Kick();
    void Close();

private:
    friend class QuenzaServer;
    QuenzaSession(std::shared_ptr<Detail::ServerSocket> socket, bool jsonMessages)
        : socket(std::move(socket)), jsonMessages(jsonMessages) {}
    std::shared_ptr<Detail::ServerSocket> socket;  // null after Close
    bool jsonMessages;
};

class IQuenzaServerHandler {
public:
    virtual ~IQuenzaServerHandler() = default;
    /// `handshake` is the JSON object that the client sent when it connected.
    virtual void OnConnected(QuenzaSession& session, const Engine::Json& handshake) = 0;
    /// If it throws, the exception is logged and the client gets the error "QV-500".
    virtual QuenzaServerReply OnRequest(QuenzaSession& session, const QuenzaServerRequest& request) = 0;
    virtual void OnDisconnected(QuenzaSession& session) = 0;
    /// Called if a client couldn't connect because the server is full.
    virtual void OnRefused() {}
};

/// Accepts clients and passes their requests to the handler. The handler is called on the main thread of the world that
/// created the server, one call at a time. Engine::Turns decides whose request is next.
class QuenzaServer {
public:
    struct Options {
        /// Sends messages as JSON instead of protobuf, so that people can read them.
        bool jsonMessages = false;
        Engine::TimeSpan heartbeat = Engine::TimeSpan(5 * Engine::TimeSpan::TicksPerSecond);
        /// Certificate and key that encrypt all connections. Null if they aren't encrypted.
        std::shared_ptr<const Engine::ServerIdentity> identity;
        /// Maximum number of connections. If it is reached, a new client replaces one that has missed a heartbeat.
        /// Without such a client, Engine::WhoGivesWayTo decides who gives way or whether the new client is refused.
        size_t mostClients = 500;
    };

    /// Port 0 selects a free port. Throws the same exceptions as Engine::ListeningPort.
    QuenzaServer(const std::string& address, uint16_t port, IQuenzaServerHandler& handler, Options options);
    QuenzaServer(const std::string& address, uint16_t port, IQuenzaServerHandler& handler)
        : QuenzaServer(address, port, handler, Options()) {}
    /// Closes all connections without calling the handler.
    ~QuenzaServer();
    QuenzaServer(const QuenzaServer&) = delete;
    QuenzaServer& operator=(const QuenzaServer&) = delete;

    uint16_t Port() const;

private:
    class Listener;
    std::shared_ptr<Listener> listener;
};

}  // namespace Quenza
