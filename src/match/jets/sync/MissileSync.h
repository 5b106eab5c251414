#pragma once

#include <optional>

#include "match/jets/scene/MatchContext.h"
#include "match/jets/state/MissileComponent.h"
#include "match/jets/sync/DueActions.h"
#include "match/jets/sync/SyncArgs.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

/// Used on the match server. Sends a missile's state and its end to the players' games.
class MissileSyncSystem : public Engine::Component {
public:
    /// Sets the missile's network id. Call it before the component is enabled.
    void Initialize(int32_t id) { routes.emplace(id); }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { SetEnabled(false); }

private:
    void HandleTick();

    Companion<MissileComponent> missileComponent{this};
    Engine::Ref<Router> router;
    std::optional<MissileRoutes> routes;
    int32_t lastTick = 0;
    /// Kept while the missile waits in the pool, so that a launch doesn't have to subscribe again.
    Engine::Subscriptions subscriptions;
};

/// Runs on the client. Shows a missile that the match server simulates, DelayRemote ticks late.
class MissileRemoteSystem : public Engine::Component {
public:
    /// Sets the missile's network id. Call it before the component is enabled.
    void Initialize(int32_t id) { routes.emplace(id); }

    void OnEnable() override;
    void OnDisable() override;

private:
    void HandleTick();
    /// Moves a missile that hits the player's own jet to where the player sees the jet: it is shown ahead of what the
    /// match server reports.
    void MoveToOwnJet(int32_t tick);
    /// Runs the action DelayRemote ticks after the given tick.
    void Schedule(int32_t tick, std::function<void()> action);

    Companion<MissileComponent> missileComponent{this};
    std::optional<MissileRoutes> routes;
    Timeline<MissileSyncArgs> snapshots;
    DueActions events;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
