#pragma once

#include <vector>

#include "engine/physics/Collider.h"
#include "match/jets/scene/MatchContext.h"
#include "match/net/Timeline.h"

namespace Stratolance::Match {

/// On the match server: gives a jet or a ship an echo, a copy of its collision shapes that follows it DelayCompensation
/// ticks late: where the players' games showed it when they shot. Bullets of players hit echoes, whose
/// CollisionReferences name the real thing.
class EchoSystem : public Engine::Component {
public:
    /// Null while there is none, also for an object without shapes.
    Engine::Entity* Echo() const { return echo.Get(); }

    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    struct Snapshot {
        Engine::Quaternion rotation;
        Engine::Vector3 position;
        /// One bit for each of its shapes that could be hit: destroyed jets and parts of ships can't.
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
