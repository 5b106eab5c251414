#pragma once

#include <concepts>
#include <functional>
#include <optional>
#include <string>
#include <utility>

#include "engine/world/Ref.h"
#include "libs/logging/Logger.h"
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

/// A callback that may be empty. Calling it does nothing in that case.
template <class... Args>
class RequestCallback {
public:
    RequestCallback() = default;
    template <std::invocable<const Args&...> Function>
    RequestCallback(Function function) : function(std::move(function)) {}

    void operator()(const Args&... args) const {
        if (function) function(args...);
    }

private:
    std::function<void(const Args&...)> function;
};

// Callbacks that all requestors take; both may be empty. Exactly one of them is called, unless the function says
// otherwise: in a later frame, or immediately if the client itself finds that the request isn't possible.

template <class... Result>
using OnSuccess = RequestCallback<Result...>;
/// Receives the server's error, or an error that the client has found itself.
using OnFailure = RequestCallback<MetagameError>;

/// Objects that all requestors use.
struct MetagameServices {
    IMetagameClient& client;
    IMetagameRequestHandler& requestHandler;
    MetagameCacheCollection& caches;
    MetagameRewardApplier& rewardApplier;
    RemoteConfigCollection& configs;
    const GameCollections& collections;
    TickSystem& ticks;
};

/// Base of the requestors, which send requests to the metagame server, one class for each feature. Where the result is
/// known in advance, they update the caches before the server answers, and don't undo that if it refuses: a failed
/// request restarts the game, and the login fetches the real state. A typical function changes a cache and sends a
/// request:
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
        /// If true, the request waits until all earlier ones have been answered.
        bool enqueue = true;
        /// If true, the game restarts if the request fails. Only applies to requests in the queue.
        bool shouldHandleError = true;
    };

    /// Sends a request. The argument is a message, or null if the route takes none. The callbacks can use the
    /// requestor, because they aren't called after it was destroyed.
    template <class Reply>
    void Request(const std::string& route, const Quenza::Body& argument, OnSuccess<Reply> success, OnFailure failure,
                 Options options);
    template <class Reply>
    void Request(const std::string& route, const Quenza::Body& argument, OnSuccess<Reply> success, OnFailure failure) {
        Request<Reply>(route, argument, std::move(success), std::move(failure), Options());
    }
    /// Use this overload if the answer has no content.
    void Request(const std::string& route, const Quenza::Body& argument, OnSuccess<> success, OnFailure failure,
                 Options options);
    void Request(const std::string& route, const Quenza::Body& argument, OnSuccess<> success, OnFailure failure) {
        Request(route, argument, std::move(success), std::move(failure), Options());
    }
    /// Use this function if the argument can change while the request waits. `argument` is called each time that the
    /// request is sent, which can happen again after a lost connection. Returns the request's number for CancelRequest;
    /// nothing if the configuration switches the queue off.
    std::optional<int> RequestWithLatest(const std::string& route, const std::function<Quenza::Body()>& argument,
                                         OnSuccess<> success, OnFailure failure, Options options);

    /// Fetches data at the pace that FetchPace allows. Doesn't wait for earlier requests, unless the options say so.
    /// Calls neither callback if the pace doesn't allow a fetch now.
    template <class Reply>
    void Fetch(FetchPace& pace, float longestDelay, const std::string& route, const Quenza::Body& argument,
               OnSuccess<Reply> success, OnFailure failure, Options options);
    template <class Reply>
    void Fetch(FetchPace& pace, float longestDelay, const std::string& route, const Quenza::Body& argument,
               OnSuccess<Reply> success, OnFailure failure) {
        Fetch<Reply>(pace, longestDelay, route, argument, std::move(success), std::move(failure), {.enqueue = false});
    }

    /// Sends a request unless the same one is pending. In that case, returns false and calls neither callback. `busy`
    /// must live as long as the requestor.
    template <class Reply>
    bool RequestOnce(bool& busy, const std::string& route, const Quenza::Body& argument, OnSuccess<Reply> success,
                     OnFailure failure, Options options);

    /// Reports an error that the client has found itself, in the same way as one from the server.
    static void Fail(const OnFailure& failure, const std::string& code) { failure({.code = code}); }
    /// Returns a callback that logs the error and then calls `failure`. The text has placeholders for the details, if
    /// there are any, followed by the error's code and message.
    template <class... Details>
    static OnFailure LogFailure(OnFailure failure, const char* text, const Details&... details) {
        return [=](const MetagameError& error) {
            Logger::LogError(text, details..., error.code, error.msg);
            failure(error);
        };
    }

private:
    void Send(Quenza::QuenzaRequest call, const Quenza::Body& argument, Options options);
    std::optional<int> Send(Quenza::QuenzaRequest call, const std::function<Quenza::Body()>& argument, Options options);
    bool DisableRequestQueuing() const;
    /// Returns the failure callback for a request that was sent without the queue. It restarts the game, because the
    /// caches may already contain the expected result.
    OnFailure AbortingFailure(OnFailure failure);
};

template <class Reply>
void MetagameRequestor::Request(const std::string& route, const Quenza::Body& argument, OnSuccess<Reply> success,
                                OnFailure failure, Options options) {
    Send(Quenza::QuenzaRequest::For<Reply>(route, {}, std::move(success), std::move(failure)), argument, options);
}

template <class Reply>
void MetagameRequestor::Fetch(FetchPace& pace, float longestDelay, const std::string& route,
                              const Quenza::Body& argument, OnSuccess<Reply> success, OnFailure failure,
                              Options options) {
    auto succeeded = [&pace, success = std::move(success)](const Reply& reply) {
        pace.Succeeded();
        success(reply);
    };
    auto failed = [&pace, failure = std::move(failure)](const MetagameError& error) {
        pace.Failed();
        failure(error);
    };
    pace.Start(longestDelay, [=, this] { Request<Reply>(route, argument, succeeded, failed, options); });
}

template <class Reply>
bool MetagameRequestor::RequestOnce(bool& busy, const std::string& route, const Quenza::Body& argument,
                                    OnSuccess<Reply> success, OnFailure failure, Options options) {
    if (std::exchange(busy, true)) return false;
    auto succeeded = [&busy, success = std::move(success)](const Reply& reply) {
        busy = false;
        success(reply);
    };
    auto failed = [&busy, failure = std::move(failure)](const MetagameError& error) {
        busy = false;
        failure(error);
    };
    Request<Reply>(route, argument, succeeded, failed, options);
    return true;
}

}  // namespace Stratolance
