#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "engine/world/Ref.h"
#include "libs/quenza/Body.h"
#include "libs/quenza/QuenzaError.h"

namespace quenza {
class Frame;
}

namespace Quenza {

namespace Detail {
class ClientConnection;
}

enum class QuenzaNetWorkState { Closed, Connecting, FailToConnect, Connected, Disconnected, Timeout, Error, Kicked };
enum class QuenzaClientState { Inited, Connecting, Connected, Disconnecting, Unknown };

/// Why a connection failed or broke.
struct NetworkError {
    std::string error;
    std::string description;
};

struct QuenzaClientOptions {
    /// The authorities that the server's certificate must come from, as PEM. Without them nothing is encrypted, and
    /// only servers on this machine can be reached.
    std::filesystem::path certificate;
    /// The server's own certificate must stand in that file too.
    bool checkKeyPin = true;
    Engine::TimeSpan connectionTimeout = Engine::TimeSpan(30 * Engine::TimeSpan::TicksPerSecond);
    Engine::TimeSpan requestTimeout = Engine::TimeSpan(30 * Engine::TimeSpan::TicksPerSecond);
    /// How the server names the members of JSON records.
    Engine::JsonNaming records = Engine::JsonNaming::AsWritten;
};

/// A request on its way. Exactly one of its callbacks runs, once, unless it is sent again first.
struct QuenzaRequest {
    std::string route;
    Body argument;
    /// Names a request that its owner may send again: it outlives a broken connection, and servers carry it out once.
    /// The others fail when the connection breaks.
    std::string key;
    /// Makes the reply what success expects.
    bool (*read)(Body& reply) = nullptr;
    std::function<void(Body reply)> success;
    std::function<void(const QuenzaError& error)> failure;
    std::shared_ptr<const void> awaited;

    template <class Reply>
    static QuenzaRequest For(std::string route, Body argument, std::function<void(const Reply&)> success,
                             std::function<void(const QuenzaError&)> failure) {
        QuenzaRequest request{std::move(route), std::move(argument), {}, [](Body& body) { return body.Read<Reply>(); }};
        if (success) request.success = [call = std::move(success)](const Body& reply) { call(reply.Get<Reply>()); };
        request.failure = std::move(failure);
        return request;
    }
    /// Answers it; a reply that doesn't fit is a failure.
    void Reply(Body reply) const;
    void Fail(const QuenzaError& error) const {
        if (failure) failure(error);
    }
};

/// One connection to a game server. It lives on the main thread, where all callbacks run in frames of their own, never
/// inside a call, except Dispose's. It doesn't connect again by itself.
class QuenzaClient final : public Engine::Object {
public:
    explicit QuenzaClient(QuenzaClientOptions options = {}) : options(std::move(options)) {}
    /// Without a callback: whoever waits for one may be gone.
    ~QuenzaClient() override;

    /// A kick is Kicked and then Disconnected. The error may be null.
    Engine::Event<QuenzaNetWorkState, const NetworkError*> NetWorkStateChangedEvent;
    QuenzaClientState State() const { return state; }

    /// The server is told the handshake before anything else. Ends in Connected or FailToConnect.
    void Connect(const std::string& host, int port, const Engine::OrderedMap<std::string, std::string>& handshake);
    /// Ends in Disconnected.
    void Disconnect();
    void Request(QuenzaRequest request);
    /// Calls back for every push on the route, as long as the subscription is kept.
    Engine::Subscription OnRoute(const std::string& route, std::function<void(Body push)> action);
    void OffRoute(const std::string& route) { routes.erase(route); }
    /// Closes the connection and fails what still waits for a reply. Nothing follows.
    void Dispose();

private:
    void OnFrame(quenza::Frame& frame);
    void OnClosed(const NetworkError* error);
    void OnKicked();
    void LeaveConnection();
    void FailBroken();
    void Fail(uint32_t id, const QuenzaError& error);
    void Later(std::function<void()> action);

    const QuenzaClientOptions options;
    QuenzaClientState state = QuenzaClientState::Inited;
    std::shared_ptr<Detail::ClientConnection> connection;
    int connectionNumber = 0;
    std::shared_ptr<const void> awaitedWelcome;
    SerializationFormat messageFormat = SerializationFormat::Protobuf;
    uint32_t requestCounter = 0;
    std::map<uint32_t, QuenzaRequest> waiting;  // for a reply, by the request's number
    std::unordered_map<std::string, Engine::Event<Body>> routes;
};

}  // namespace Quenza
