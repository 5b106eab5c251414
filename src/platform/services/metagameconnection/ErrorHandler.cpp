#include "platform/services/metagameconnection/ErrorHandler.h"

#include "libs/dispatch/ThreadDispatcher.h"

namespace Harrowen::MetagameBase {

void ErrorHandler::HandleQueuedRequestFailed(const MetagameRequest& request, const MetagameError& error) {
    if (error.code == Quenza::ErrorCodes::Exited) return;  // the game has closed the connection itself
    if (!request.ShouldHandleError()) return queue.FinishQueuedRequest();
    if (IsCriticalError(error)) {
        logger()->LogWarning("<MetagameRequestHandler> Invalid queued request {0} in context. Invoking abort callback.",
                             request.ToString());
        queue.ResetQueue();
    }
    logger()->LogError("<MetagameRequestHandler> Request {0} failed: {1}", request.ToString(), error.ToString());
    Dravo::Modules::Interface::MainThreadDispatcher::Dispatch(abortCallback);
}

/// The last three digits of a code are an HTTP status, or a number below 400 if the request was refused but the
/// client's state is still correct.
bool ErrorHandler::IsCriticalError(const MetagameError& error) {
    const std::string_view code = error.code;
    const std::string_view number = code.size() < 3 ? std::string_view() : code.substr(code.size() - 3);
    if (number.empty() || number.find_first_not_of("0123456789") != number.npos) return true;
    return number >= "400" || !error.msg.empty();
}

}  // namespace Harrowen::MetagameBase
