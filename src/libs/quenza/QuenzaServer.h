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
    /// The body is JSON, and so must the reply be.
    bool json = false;
    /// The same when a request is sent again, perhaps over a new connection: answer it as the first time, and do
    /// nothing twice. Empty for requests that never are.
    std::string key;

    /// None when the body is no such message.
    template <std::derived_from<Protocol::Message> T>
    std::optional<T> Argument() const {
        Body argument(body, json ? SerializationFormat::Json : SerializationFormat::Protobuf);
        if (!argument.Read<T>()) return std::nullopt;
        return argument.Get<T>();
    }
    /// A reply's body, in the form that the client expects.
    std::string Encode(const Protocol::Message& reply) const {
        return json ? Protocol::ToJson(reply) : Protocol::Encode(reply);
    }
};

struct QuenzaServerReply {
    std::string body;
    /// Instead of the body.
    std::optional<QuenzaError> error;
};

/// One connected client. It is gone once OnDisconnected has returned.
class QuenzaSession {
public:
    /// Anything the handler wants to know again at the next request.
    std::any data;

    /// The client's, as a number like "192.168.1.5".
    std::string Address() const;
    void Push(const std::string& route, const Protocol::Message& message);
    /// Tells the client that it was thrown out, and closes. Whatever it still asks stays unanswered.
    void Kick();
    void Close();

private:
    friend class QuenzaServer;
    QuenzaSession(std::shared_ptr<Detail::ServerSocket> socket, bool jsonMessages)
        : socket(std::move(socket)), jsonMessages(jsonMessages) {}
    std::shared_ptr<Detail::ServerSocket> socket;  // null once the handler has closed it
    bool jsonMessages;
};

class IQuenzaServerHandler {
public:
    virtual ~IQuenzaServerHandler() = default;
    /// With the JSON object in which the client introduced itself.
    virtual void OnConnected(QuenzaSession& session, const Engine::Json& handshake) = 0;
    /// What it throws is logged, and the client gets the error "QV-500".
    virtual QuenzaServerReply OnRequest(QuenzaSession& session, const QuenzaServerRequest& request) = 0;
    virtual void OnDisconnected(QuenzaSession& session) = 0;
};

/// Listens for clients. The handler is called in the frames of the world that made the server, one call at a time, for
/// whoever has the next of its Engine::Turns.
class QuenzaServer {
public:
    struct Options {
        /// Messages travel as JSON, for people who want to read them.
        bool jsonMessages = false;
        Engine::TimeSpan heartbeat = Engine::TimeSpan(5 * Engine::TimeSpan::TicksPerSecond);
        /// Encrypts everything.
        std::shared_ptr<const Engine::ServerIdentity> identity;
        /// At the same time; one more takes somebody's place.
        size_t mostClients = 500;
    };

    /// Port 0 takes a free one. Throws as Engine::ListeningPort does.
    QuenzaServer(const std::string& address, uint16_t port, IQuenzaServerHandler& handler, Options options);
    QuenzaServer(const std::string& address, uint16_t port, IQuenzaServerHandler& handler)
        : QuenzaServer(address, port, handler, Options()) {}
    /// Closes all connections, without a call to the handler.
    ~QuenzaServer();
    QuenzaServer(const QuenzaServer&) = delete;
    QuenzaServer& operator=(const QuenzaServer&) = delete;

    uint16_t Port() const;

private:
    class Listener;
    std::shared_ptr<Listener> listener;
};

}  // namespace Quenza
