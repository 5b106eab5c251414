#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/Event.h"
#include "engine/world/Task.h"
#include "libs/quenza/QuenzaClient.h"

namespace Harrowen::MetagameBase {

/// The error of every metagame operation: a code such as "QV-CURR-000", a message that may be empty, and metadata.
using MetagameError = Quenza::QuenzaError;

/// What an awaited request gave: exactly one of the two is there.
template <class Reply>
struct MetagameReply {
    std::optional<Reply> value;
    std::optional<MetagameError> error;

    explicit operator bool() const { return value.has_value(); }
    const Reply& operator*() const { return *value; }
    const Reply* operator->() const { return &*value; }
};

/// The game's connection to the metagame server. Main thread only; all callbacks run in later frames.
class IMetagameClient {
public:
    virtual ~IMetagameClient() = default;

    /// Past the queue. The argument is a message, a record or nothing; either callback may be empty.
    ///     client.Request<GetArenaAnswer>("metagame.arenaHandler.getArena", nullptr, [](const GetArenaAnswer& a) {…},
    ///     …);
    template <class Reply>
    void Request(std::string route, Quenza::Body argument, std::function<void(const Reply&)> success,
                 std::function<void(const MetagameError&)> failure) {
        Send(Quenza::QuenzaRequest::For<Reply>(std::move(route), std::move(argument), std::move(success),
                                               std::move(failure)));
    }
    /// The same to be awaited. Only the end of the world leaves it without a result.
    template <class Reply>
    Engine::Task<MetagameReply<Reply>> Request(std::string route, Quenza::Body argument) {
        Engine::TaskSource<MetagameReply<Reply>> source;
        Request<Reply>(
            std::move(route), std::move(argument),
            [source](const Reply& reply) {
                source.Complete(MetagameReply<Reply>{reply, {}});
            },
            [source](const MetagameError& error) {
                source.Complete(MetagameReply<Reply>{{}, error});
            });
        return source.GetTask();
    }
    virtual void Send(Quenza::QuenzaRequest request) = 0;

    /// Calls back for every push on the route, as long as the subscription is kept.
    template <class Push>
    Engine::Subscription Subscribe(const std::string& route, std::function<void(const Push&)> callback) {
        return Listen(route, [route, callback = std::move(callback)](Quenza::Body push) {
            if (push.Read<Push>()) return callback(push.Get<Push>());
            Engine::Log(Engine::LogLevel::Error, "A push on " + route + " can't be read");
        });
    }
    virtual Engine::Subscription Listen(const std::string& route, std::function<void(Quenza::Body)> callback) = 0;
    /// Drops all subscriptions to the route.
    virtual void Unsubscribe(const std::string& route) = 0;

    virtual bool IsConnected() const = 0;
    bool IsDisconnected() const { return !IsConnected(); }
    virtual void Connect() = 0;
    /// The same, but success is told as OnReconnected.
    virtual void Reconnect() = 0;
    /// The status handler hears nothing of it.
    virtual void Disconnect() = 0;
    /// The status handler hears of it as of a broken connection.
    virtual void ForceDisconnect() = 0;
    /// Fails what still waits for a reply; afterwards the client only tells that it is disconnected.
    virtual void Destroy() = 0;
};

}  // namespace Harrowen::MetagameBase
