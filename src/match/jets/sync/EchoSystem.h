#pragma once

#include <vector>

#include "engine/physics/Collider.h"
#include "match/jets/scene/MatchContext.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

/// Used on the match server. Gives a jet or ship an echo: a copy of its colliders that follows DelayCompensation ticks
/// behind. That is where players saw it when they fired, so their bullets hit echoes. The CollisionReferences of an
/// echo name the original.
class EchoSystem : public Engine::Component {
public:
    /// Null before OnStart, and for entities without colliders.
    Engine::Entity* Echo() const { return echo.Get(); }

    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    struct Snapshot {
        Engine::Quaternion rotation;
        Engine::Vector3 position;
        /// One bit for each collider, set if it can be hit. Destroyed jets and ship parts can't.
        uint64_t solid;
    };
    struct ShapePair {
        Engine::Ref<Engine::Collider> original, copy;
    };
    void CopyShapes(const Engine::Entity& from, Engine::Entity& to);
    uint64_t SolidShapes() const;
    void HandleTick();

    Engine::Ref<Engine::Entity> echo;
    std::vector<ShapePair> shapes;
    Timeline<Snapshot> snapshots;
    Engine::Subscription subscription;
};

}  // namespace Stratolance::Match
