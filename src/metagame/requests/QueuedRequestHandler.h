#pragma once

#include "core/IAppDelegate.h"
#include "platform/services/metagameconnection/MetagameRequestHandler.h"

namespace Stratolance {

/// Keeps the server's picture of the player in step with the client's, which changes before the server has answered: a
/// queued request that fails restarts the game, and the login brings the truth.
class QueuedRequestHandler final : public Harrowen::MetagameBase::MetagameRequestHandler {
public:
    QueuedRequestHandler(IAppDelegate& appDelegate, Harrowen::MetagameBase::IMetagameClient& client)
        : MetagameRequestHandler(client, [&appDelegate] { appDelegate.RestartGame(); }) {}
};

}  // namespace Stratolance
