#pragma once

#include "match/jets/scene/MatchContext.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

/// Moves an echo along the way of its object, DelayCompensation ticks behind.
class EchoController : public Engine::Component {
public:
    struct Snapshot {
        Engine::Quaternion rotation;
        Engine::Vector3 position;
    };
    void AddSnapshot(int32_t tick, const Snapshot& snapshot) { snapshots.Add(tick, snapshot); }

    void OnEnable() override;
    void OnDisable() override { subscription.Reset(); }

private:
    void Follow();

    Timeline<Snapshot> snapshots;
    Engine::Subscription subscription;
};

/// On the match server: gives a jet or a ship an echo, a copy of its collision shapes where the players' phones showed
/// it when they shot. Bullets of players hit echoes, whose CollisionReferences name the real thing.
class EchoSystem : public Engine::Component {
public:
    /// Null while there is none, also for an object without shapes.
    Engine::Entity* Echo() const { return echo.Get(); }

    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override { subscription.Reset(); }
    void OnDestroy() override;

private:
    Engine::Ref<Engine::Entity> echo;
    Engine::Ref<EchoController> controller;
    Engine::Subscription subscription;
};

}  // namespace Stratolance::Match
