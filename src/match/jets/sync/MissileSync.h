#pragma once

#include <optional>

#include "match/jets/scene/MatchContext.h"
#include "match/jets/state/MissileComponent.h"
#include "match/jets/sync/DueActions.h"
#include "match/jets/sync/SyncArgs.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

/// On the match server: tells the players' games where a missile is and how it ends.
class MissileSyncSystem : public Engine::Component {
public:
    /// Before it is enabled: the missile's number in the network.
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
    /// For as long as the missile exists: pooled missiles start often.
    Engine::Subscriptions subscriptions;
};

/// In a player's game: shows a missile that the match server flies, DelayRemote ticks late.
class MissileRemoteSystem : public Engine::Component {
public:
    /// Before it is enabled: the missile's number in the network.
    void Initialize(int32_t id) { routes.emplace(id); }

    void OnEnable() override;
    void OnDisable() override;

private:
    void HandleTick();
    /// Runs DelayRemote ticks after its stamp.
    void Schedule(int32_t tick, std::function<void()> action);

    Companion<MissileComponent> missileComponent{this};
    std::optional<MissileRoutes> routes;
    Timeline<MissileSyncArgs> snapshots;
    DueActions events;
    Engine::Subscriptions subscriptions;
};

}  // namespace Stratolance::Match
