#pragma once

#include "core/IAppDelegate.h"
#include "platform/services/metagameconnection/MetagameRequestHandler.h"

namespace Stratolance {

/// Keeps the server's picture of the player in step with the client's, which changes before the server has answered: a
/// queued request that fails ends this run of the game, and the login of the next brings the truth.
class QueuedRequestHandler final : public Harrowen::MetagameBase::MetagameRequestHandler {
public:
    QueuedRequestHandler(std::function<void()> endRun, Harrowen::MetagameBase::IMetagameClient& client)
        : MetagameRequestHandler(client, std::move(endRun)) {}
    QueuedRequestHandler(IAppDelegate& appDelegate, Harrowen::MetagameBase::IMetagameClient& client)
        : QueuedRequestHandler([&appDelegate] { appDelegate.RestartGame(); }, client) {}
};

}  // namespace Stratolance
