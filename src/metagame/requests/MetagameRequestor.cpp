/*
 * Brings the requests together in one function, which ties the callbacks to the requestor's
 * lifetime and then picks the way out: directly to the client, or through the request handler, off
 * or in its queue. The other functions only adapt their arguments to it, so a fixed message
 * becomes a function that returns it.
 */
#include "metagame/requests/MetagameRequestor.h"

#include "data/RemoteConfigCollection.h"
#include "data/game/ConstantsData.h"
#include "protocol/account_match/base.pb.h"

namespace Stratolance {

void MetagameRequestor::Request(const std::string& route, const Quenza::Body& argument, OnSuccess<> success,
                                OnFailure failure, Options options) {
    // Holds a copy of the message, because the queue may ask for it after this function has
    // returned.
    const auto unchanged = [argument] { return argument; };
    RequestWithLatest(route, unchanged, std::move(success), std::move(failure), options);
}

std::optional<int> MetagameRequestor::RequestWithLatest(const std::string& route,
                                                        const std::function<Quenza::Body()>& argument,
                                                        OnSuccess<> success, OnFailure failure, Options options) {
    auto done = [success = std::move(success)](const protos::Response&) { success(); };
    return Send(Quenza::QuenzaRequest::For<protos::Response>(route, {}, std::move(done), std::move(failure)), argument,
                options);
}

void MetagameRequestor::Send(Quenza::QuenzaRequest call, const Quenza::Body& argument, Options options) {
    const auto unchanged = [argument] { return argument; };
    Send(std::move(call), unchanged, options);
}

std::optional<int> MetagameRequestor::Send(Quenza::QuenzaRequest call, const std::function<Quenza::Body()>& argument,
                                           Options options) {
    call.success = [self = Engine::Ref(this), success = std::move(call.success)](Quenza::Body reply) {
        if (self) success(std::move(reply));
    };
    call.failure = [self = Engine::Ref(this), failure = std::move(call.failure)](const MetagameError& error) {
        if (self) failure(error);
    };
    if (DisableRequestQueuing()) {
        // Off the queue, a failure stays with the caller: Fetch's default options have enqueue
        // false and shouldHandleError true, which gives false here.
        const bool endsGame = options.enqueue && options.shouldHandleError;
        // Wraps the guarded callback from outside, so a failure still aborts if the requestor is
        // gone, and only the caller's part is skipped.
        if (endsGame) call.failure = AbortingFailure(std::move(call.failure));
        call.argument = argument();
        client.Send(std::move(call));
        return {};
    }
    if (!options.enqueue) return requestHandler.RequestOffQueue(std::move(call), argument);
    return requestHandler.Request(std::move(call), argument, {.shouldHandleError = options.shouldHandleError});
}

bool MetagameRequestor::DisableRequestQueuing() const {
    return configs.Constants().DisableRequestQueuing();
}

OnFailure MetagameRequestor::AbortingFailure(OnFailure failure) {
    return [&handler = requestHandler, failure = std::move(failure)](const MetagameError& error) {
        handler.AbortAfter(error);
        failure(error);
    };
}

}  // namespace Stratolance
