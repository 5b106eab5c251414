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

/// Reason why a connection failed or was lost.
struct NetworkError {
    std::string error;
    std::string description;
};

struct QuenzaClientOptions {
    /// PEM file with the certificate authorities to trust. If empty, the connection isn't encrypted, and only servers
    /// on the same computer can be reached.
    std::filesystem::path certificate;
    /// True if the server's own certificate must be in that file, too.
    bool checkKeyPin = true;
    Engine::TimeSpan connectionTimeout = Engine::TimeSpan(30 * Engine::TimeSpan::TicksPerSecond);
    Engine::TimeSpan requestTimeout = Engine::TimeSpan(30 * Engine::TimeSpan::TicksPerSecond);
    /// Naming style that the server uses for the members of JSON records.
    Engine::JsonNaming records = Engine::JsonNaming::AsWritten;
};

/// A request that is waiting for its reply. Exactly one of the two callbacks is called, once. If another request with
/// the same key is sent, it replaces this request, whose callbacks are then never called.
struct QuenzaRequest {
    std::string route;
    Body argument;
    /// Set it if the request may have to be sent again. It then stays open when the connection is lost, and the server
    /// executes it only once. Requests without a key fail when the connection is lost.
    std::string key;
    /// Converts the reply to the type that `success` expects. Returns false if that is impossible.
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
    /// Passes the reply to `success`, or an error to `failure` if it can't be converted.
    void Reply(Body reply) const;
    void Fail(const QuenzaError& error) const {
        if (failure) failure(error);
    }
};

/// A connection to a game server. It doesn't reconnect automatically. Use it only on the main thread. Callbacks are
/// called in a later frame, except by Dispose, which calls them at once.
class QuenzaClient final : public Engine::Object {
public:
    explicit QuenzaClient(QuenzaClientOptions options = {}) : options(std::move(options)) {}
    /// Calls no callbacks, because their owners may have been destroyed.
    ~QuenzaClient() override;

    /// If the server kicks the client, the state changes to Kicked and then to Disconnected. The error may be null.
    Engine::Event<QuenzaNetWorkState, const NetworkError*> NetWorkStateChangedEvent;
    QuenzaClientState State() const { return state; }

    /// Connects, and sends the handshake as the first message. The state changes to Connected or FailToConnect.
    void Connect(const std::string& host, int port, const Engine::OrderedMap<std::string, std::string>& handshake);
    /// The state changes to Disconnected.
    void Disconnect();
    void Request(QuenzaRequest request);
    /// Calls the action for every push on the route, until the subscription is dropped.
    Engine::Subscription OnRoute(const std::string& route, std::function<void(Body push)> action);
    void OffRoute(const std::string& route) { routes.erase(route); }
    /// Closes the connection and fails all open requests. No other callbacks are called after this.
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
    std::map<uint32_t, QuenzaRequest> waiting;  // open requests by their number
    std::unordered_map<std::string, Engine::Event<Body>> routes;
};

}  // namespace Quenza
