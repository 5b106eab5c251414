#pragma once

#include <functional>
#include <string>

#include "engine/world/Ref.h"
#include "metagame/requests/FetchPace.h"
#include "platform/services/metagameconnection/IMetagameRequestHandler.h"
#include "protocol/MetagameClientErrors.h"

namespace Stratolance {

class GameCollections;
class MetagameCacheCollection;
class MetagameRewardApplier;
class RemoteConfigCollection;
class TickSystem;

using Harrowen::MetagameBase::IMetagameClient;
using Harrowen::MetagameBase::IMetagameRequestHandler;
using Harrowen::MetagameBase::MetagameError;
namespace MetagameClientErrors = Harrowen::MetagameBase::MetagameClientErrors;

// What callers of requestors pass; both may be empty. Exactly one of them is called, unless the operation says
// otherwise: in a later frame, or at once when the client itself sees that it can't be done.

template <class... Result>
using OnSuccess = std::function<void(const Result&...)>;
/// With the server's error, or one of the same form that the client found itself.
using OnFailure = std::function<void(const MetagameError&)>;

/// What requestors work with.
struct MetagameServices {
    IMetagameClient& client;
    IMetagameRequestHandler& requestHandler;
    MetagameCacheCollection& caches;
    MetagameRewardApplier& rewardApplier;
    RemoteConfigCollection& configs;
    const GameCollections& collections;
    TickSystem& ticks;
};

/// Base of what asks the server for things: one requestor for each side of the game. They change the caches first where
/// that can be foreseen and don't take it back when the server refuses: a failed request restarts the game, and the
/// login brings the truth. An operation is a change and a request:
///
///     void MetagameFooRequestor::Paint(const std::string& id, OnSuccess<> success, OnFailure failure) {
///         caches.foos->SetPainted(id);
///         protos::PaintArgs args;
///         args.set_id(id);
///         Request("metagame.fooHandler.paint", args, success, failure);
///     }
class MetagameRequestor : public Engine::Object, protected MetagameServices {
public:
    explicit MetagameRequestor(const MetagameServices& services) : MetagameServices(services) {}

protected:
    struct Options {
        /// Behind all requests that were made before.
        bool enqueue = true;
        /// Restart the game when it fails in the queue.
        bool shouldHandleError = true;
    };

    /// The argument is a message, or null for routes without one. The callbacks may use the requestor: they don't run
    /// once it is gone.
    template <class Reply>
    void Request(const std::string& route, const Quenza::Body& argument, std::function<void(const Reply&)> success,
                 OnFailure failure, Options options);
    template <class Reply>
    void Request(const std::string& route, const Quenza::Body& argument, std::function<void(const Reply&)> success,
                 OnFailure failure) {
        Request<Reply>(route, argument, std::move(success), std::move(failure), Options());
    }
    /// For replies that only say that it is done.
    void Request(const std::string& route, const Quenza::Body& argument, OnSuccess<> success, OnFailure failure,
                 Options options);
    void Request(const std::string& route, const Quenza::Body& argument, OnSuccess<> success, OnFailure failure) {
        Request(route, argument, std::move(success), std::move(failure), Options());
    }

    /// Fetches what many clients want at the same time, at the given pace and, unless the options tell otherwise,
    /// beside the queue. Neither callback runs when the pace doesn't allow it.
    template <class Reply>
    void Fetch(FetchPace& pace, float longestDelay, const std::string& route, const Quenza::Body& argument,
               std::function<void(const Reply&)> success, OnFailure failure, Options options);
    template <class Reply>
    void Fetch(FetchPace& pace, float longestDelay, const std::string& route, const Quenza::Body& argument,
               std::function<void(const Reply&)> success, OnFailure failure) {
        Fetch<Reply>(pace, longestDelay, route, argument, std::move(success), std::move(failure), {.enqueue = false});
    }

    /// For what must not be asked twice at once: false, and neither callback runs, while the last one is on its way.
    template <class Reply>
    bool RequestOnce(bool& busy, const std::string& route, const Quenza::Body& argument,
                     std::function<void(const Reply&)> success, OnFailure failure, Options options);

    /// The client refuses as the server would.
    static void Fail(const OnFailure& failure, const std::string& code) {
        if (failure) failure({.code = code});
    }

private:
    void Send(Quenza::QuenzaRequest call, const Quenza::Body& argument, Options options);
    bool DisableRequestQueuing() const;
    /// Without the queue, what the client changed in advance would outlive the refusal.
    OnFailure AbortingFailure(OnFailure failure);
};

template <class Reply>
void MetagameRequestor::Request(const std::string& route, const Quenza::Body& argument,
                                std::function<void(const Reply&)> success, OnFailure failure, Options options) {
    Send(Quenza::QuenzaRequest::For<Reply>(route, {}, std::move(success), std::move(failure)), argument, options);
}

template <class Reply>
void MetagameRequestor::Fetch(FetchPace& pace, float longestDelay, const std::string& route,
                              const Quenza::Body& argument, std::function<void(const Reply&)> success,
                              OnFailure failure, Options options) {
    auto succeeded = [&pace, success = std::move(success)](const Reply& reply) {
        pace.Succeeded();
        success(reply);
    };
    auto failed = [&pace, failure = std::move(failure)](const MetagameError& error) {
        pace.Failed();
        if (failure) failure(error);
    };
    pace.Start(longestDelay, [=, this] { Request<Reply>(route, argument, succeeded, failed, options); });
}

template <class Reply>
bool MetagameRequestor::RequestOnce(bool& busy, const std::string& route, const Quenza::Body& argument,
                                    std::function<void(const Reply&)> success, OnFailure failure, Options options) {
    if (std::exchange(busy, true)) return false;
    auto succeeded = [&busy, success = std::move(success)](const Reply& reply) {
        busy = false;
        success(reply);
    };
    auto failed = [&busy, failure = std::move(failure)](const MetagameError& error) {
        busy = false;
        if (failure) failure(error);
    };
    Request<Reply>(route, argument, succeeded, failed, options);
    return true;
}

}  // namespace Stratolance
