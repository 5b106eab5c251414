/*
 * Registers routes that let a connected game change the running match: end it, alter the health of
 * jets, or pause and scale the time. The handlers work on the match controller's own objects
 * through the references in Targets, so those must outlive this object.
 */
#include "match/server/control/DebugCommands.h"

namespace Stratolance::Match {

DebugCommands::DebugCommands(Targets given) : targets(std::move(given)) {
    Router& router = *targets.match.router;
    subscriptions += router.RegisterRoute<Int>("endMatch", [this](const Peer& sender, int, const Int& team) {
        EndMatch(sender, TeamExtension::GetTeamById(team));
    });
    subscriptions +=
        router.RegisterRoute("forceJetsOneHP", [this](const Peer& sender, int) { ForceJetsOneHP(sender); });
    subscriptions +=
        router.RegisterRoute("setInvulnerability", [this](const Peer& sender, int) { SetInvulnerability(sender); });
    subscriptions += router.RegisterRoute("setInfiniteTime", [this](const Peer&, int) { SetInfiniteTime(); });
    subscriptions += router.RegisterRoute(
        "pauseTime", [this](const Peer&, int) { targets.clock.SetPause(!targets.clock.IsPaused()); });
    subscriptions += router.RegisterRoute<Float>("serverTimeScale", [this](const Peer&, int, const Float& scale) {
        // An infinite scale or NaN is ignored.
        if (std::isfinite(scale.value)) targets.clock.GetWorld().Time().SetScale(scale);
    });
}

DebugCommands::~DebugCommands() {
    // The scale belongs to the world, not to this object, and would otherwise stay changed.
    targets.clock.GetWorld().Time().SetScale(1);
}

void DebugCommands::EndMatch(const Peer& sender, Team winner) {
    for (auto& peer : targets.match.peers) {
        if (peer && *peer != sender) peer->Disconnect();
    }
    targets.endMatch(winner);
}

void DebugCommands::ForceJetsOneHP(const Peer& sender) {
    auto index = targets.match.GetJetIndex(sender);
    if (!index) return;
    const DamageSource source{.jetIndex = *index, .damageType = DamageType::MachineGun};
    for (JetSystemsController* jet : targets.jets) {
        // A jet with 80 health gets 79 damage, which leaves 1 if it counts in full.
        jet->healthComponent->Damage(&source, jet->healthComponent->health - 1);
    }
}

void DebugCommands::SetInvulnerability(const Peer& sender) {
    auto index = targets.match.GetJetIndex(sender);
    if (!index) return;
    targets.jets[size_t(*index)]->healthComponent->SetForceInvulnerable(true);
    targets.match.router->SendEvent("jetInvulnerabilitySet", Int(*index));
}

void DebugCommands::SetInfiniteTime() {
    // From now on, the match controller's OnFrame ignores winners. Nothing sets this back, but the
    // endMatch command still ends the match.
    infiniteTime = true;
    targets.match.router->SendEvent("infiniteTimeSet");
}

}  // namespace Stratolance::Match
