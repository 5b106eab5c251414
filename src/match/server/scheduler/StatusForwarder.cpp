/*
 * Picks the service once, on creation; status calls need that to have happened, as they
 * dereference the forwarder. Messages go through UpdatedForwarder, which refreshes the metadata
 * first.
 */
#include "match/server/scheduler/StatusForwarder.h"

#include <cmath>

#include "engine/world/World.h"
#include "match/server/scheduler/MatchmakerForwarder.h"
#include "match/server/scheduler/VarnelForwarder.h"
#include "match/server/settings/Environment.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<StatusForwarder> registered;

void StatusForwarder::OnCreate() {
    if (Environment::Current().varnelEnabled) {
        forwarder = std::make_unique<VarnelForwarder>();
    } else {
        forwarder = std::make_unique<MatchmakerForwarder>();
    }
}

void StatusForwarder::OnFrame() {
    // Terminate may stay true for many frames; the exchange lets only the first raise the event.
    if (forwarder->Terminate() && !std::exchange(done, true)) OnTerminate();

    pingTimer += GetWorld().Time().UnscaledDelta();
    if (pingTimer < pingInterval) return;
    // Keeps the remainder so that pings don't drift: with an interval of 30, 95 seconds send one
    // ping and leave 5.
    pingTimer = std::fmod(pingTimer, pingInterval);
    UpdatedForwarder().Ping();
}

IForwarder& StatusForwarder::UpdatedForwarder() {
    if (metadata) forwarder->SetMetadata(Engine::JsonText(metadata()));
    return *forwarder;
}

void StatusForwarder::OnDestroy() {
    UpdatedForwarder().SetTerminated();
    forwarder.reset();
}

}  // namespace Stratolance::Match
