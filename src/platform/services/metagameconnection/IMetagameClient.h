#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/Event.h"
#include "engine/world/Task.h"
#include "libs/logging/Logger.h"
#include "libs/quenza/QuenzaClient.h"

namespace Harrowen::MetagameBase {

/// The error of every metagame operation: a code such as "QV-CURR-000", a message that may be empty, and metadata.
using MetagameError = Quenza::QuenzaError;

/// Returns the logger of a connection. The game's own connection uses Logger::GetLogger.
using LoggerSource = std::function<std::shared_ptr<Logging::ILogger>()>;

/// Result of an awaited request: exactly one of value and error is set.
template <class Reply>
struct MetagameReply {
    std::optional<Reply> value;
    std::optional<MetagameError> error;

    explicit operator bool() const { return value.has_value(); }
    const Reply& operator*() const { return *value; }
    const Reply* operator->() const { return &*value; }
};

/// The game's connection to the metagame server, which stores the player's account and progress. Main thread only; all
/// callbacks run in later frames.
class IMetagameClient {
public:
    virtual ~IMetagameClient() = default;

    /// Sends a request immediately, without the queue of the request handler. `argument` is a message, a record or
    /// null. Either callback may be empty.
    ///     client.Request<GetArenaAnswer>("metagame.arenaHandler.getArena", nullptr, [](const GetArenaAnswer& a) {…},
    ///     …);
    template <class Reply>
    void Request(std::string route, Quenza::Body argument, std::function<void(const Reply&)> success,
                 std::function<void(const MetagameError&)> failure) {
        Send(Quenza::QuenzaRequest::For<Reply>(std::move(route), std::move(argument), std::move(success),
                                               std::move(failure)));
    }
    /// Like the function above, but returns a task. It always completes, unless the world ends first.
    template <class Reply>
    Engine::Task<MetagameReply<Reply>> Request(std::string route, Quenza::Body argument) {
        Engine::TaskSource<MetagameReply<Reply>> source;
        Request<Reply>(
            std::move(route), std::move(argument),
            [source](const Reply& reply) { source.Complete(MetagameReply<Reply>{reply, {}}); },
            [source](const MetagameError& error) { source.Complete(MetagameReply<Reply>{{}, error}); });
        return source.GetTask();
    }
    virtual void Send(Quenza::QuenzaRequest request) = 0;

    /// Calls the callback for every push message on the route, until the subscription is destroyed.
    template <class Push>
    Engine::Subscription Subscribe(const std::string& route, std::function<void(const Push&)> callback) {
        return Listen(route, [route, callback = std::move(callback)](Quenza::Body push) {
            if (push.Read<Push>()) return callback(push.Get<Push>());
            Engine::Log(Engine::LogLevel::Error, "A push on " + route + " can't be read");
        });
    }
    virtual Engine::Subscription Listen(const std::string& route, std::function<void(Quenza::Body)> callback) = 0;
    /// Ends all subscriptions to the route.
    virtual void Unsubscribe(const std::string& route) = 0;

    virtual bool IsConnected() const = 0;
    bool IsDisconnected() const { return !IsConnected(); }
    virtual void Connect() = 0;
    /// Like Connect(), but a success is reported as OnReconnected.
    virtual void Reconnect() = 0;
    /// Closes the connection without notifying the status handler.
    virtual void Disconnect() = 0;
    /// Closes the connection and notifies the status handler, as if the connection was lost.
    virtual void ForceDisconnect() = 0;
    /// Ends the client for good. Requests that wait for a reply fail, and so do all later ones.
    virtual void Destroy() = 0;
};

}  // namespace Harrowen::MetagameBase
