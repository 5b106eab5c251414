#pragma once

#include "core/IAppDelegate.h"
#include "platform/services/metagameconnection/MetagameRequestHandler.h"

namespace Stratolance {

/// Sends queued requests in order. If one fails, restarts the game: the caches already contain its expected result, and
/// the next login replaces them with the server's state.
class QueuedRequestHandler final : public Harrowen::MetagameBase::MetagameRequestHandler {
public:
    QueuedRequestHandler(std::function<void()> endRun, Harrowen::MetagameBase::IMetagameClient& client)
        : MetagameRequestHandler(client, std::move(endRun)) {}
    QueuedRequestHandler(IAppDelegate& appDelegate, Harrowen::MetagameBase::IMetagameClient& client)
        : QueuedRequestHandler([&appDelegate] { appDelegate.RestartGame(); }, client) {}
};

}  // namespace Stratolance
