#include "platform/services/metagameconnection/MetagameRequest.h"

#include "engine/base/Uuid.h"
#include "libs/dispatch/ThreadDispatcher.h"

namespace Harrowen::MetagameBase {

using Dravo::Modules::Interface::MainThreadDispatcher;

void MetagameRequest::Execute(IMetagameClient& client, Completion completion) {
    Quenza::QuenzaRequest sent{call.route, {}, call.key, call.read};
    sent.success = [self = shared_from_this(), completion](Quenza::Body reply) {
        completion(nullptr);
        MainThreadDispatcher::Dispatch([self, reply = std::move(reply)] {
            if (self->call.success) self->call.success(reply);
        });
    };
    sent.failure = [self = shared_from_this(), completion](const MetagameError& error) {
        completion(&error);
        MainThreadDispatcher::Dispatch([self, error] { self->call.Fail(error); });
    };
    try {
        sent.argument = parameters();
    } catch (const std::exception& problem) {
        logger()->LogError(problem, "{0} can't be sent", ToString());
        MetagameError error{std::string(Quenza::ErrorCodes::NotConnected), "Failed to send request", {}};
        return MainThreadDispatcher::Dispatch([failure = std::move(sent.failure), error] { failure(error); });
    }
    client.Send(std::move(sent));
}

void MetagameRequest::Cancel() {
    options.shouldHandleError = false;
    if (cancelled) return cancelled();
    call.success = [logger = logger](auto&&) { logger()->LogDebug("Ignored canceled response."); };
    call.failure = [logger = logger](auto&&) { logger()->LogDebug("Ignored canceled error."); };
}

MetagameRequestFactory::MetagameRequestFactory(LoggerSource logger)
    : logger(std::move(logger)), run(Engine::NewUuid()) {}

std::shared_ptr<MetagameRequest> MetagameRequestFactory::Build(Quenza::QuenzaRequest call,
                                                               MetagameRequest::Parameters parameters,
                                                               RequestOptions options) {
    ++counter;
    call.key = run + ":" + std::to_string(counter);
    return std::shared_ptr<MetagameRequest>(
        new MetagameRequest(counter, std::move(call), std::move(parameters), options, logger));
}

}  // namespace Harrowen::MetagameBase
