#pragma once

#include "engine/base/OrderedMap.h"
#include "match/control/ships/Path.h"
#include "match/jets/scene/MatchContext.h"

namespace Stratolance::Match {

/// Takes its object along a path while it is enabled: once, in the time that the match lasts.
class FollowPath : public Engine::Component {
public:
    /// The path has to outlive this component; null leaves the object where it is.
    void Setup(const Path* path, float matchDuration, int32_t startTick, int32_t delayTick);

    /// How much of the path it has behind it; below 0 until the delay is over.
    float PathPercentage() const { return elapsedTime / matchDuration; }
    Engine::Vector3 GetPointAtTime(float t) const { return path ? path->GetPoint(t) : Owner().Position(); }
    /// Empty without a path.
    std::span<const Engine::Vector3> GetPathPoints() const;

    void OnEnable() override;
    void OnDisable() override { subscription.Reset(); }

private:
    void Move();

    const Path* path = nullptr;
    float matchDuration = 180;
    int32_t startTick = 0, delayTick = 0;
    float elapsedTime = 0;
    Engine::Subscription subscription;
};

/// The ways of a map's ships. Made for each match from the map's template.
class ShipPathsSystem : public Engine::Component {
public:
    struct ShipPaths {
        std::vector<Path> paths;
        void Describe(Engine::Fields& fields);
    };

    /// They are given out in turn. Null for a game mode without any.
    const Path* GetPath(std::string_view gamemodeKey, int index) const;

    void Describe(Engine::Fields& fields) override;

private:
    /// By game mode.
    Engine::OrderedMap<std::string, ShipPaths> shipPathsDic;
};

/// Takes its object straight on.
class FollowLine : public Engine::Component {
public:
    void Setup(Engine::Vector3 startPoint, Engine::Vector3 direction, float speed, int32_t delayTick);

    void OnDisable() override { subscription.Reset(); }

private:
    Engine::Subscription subscription;
};

/// Where fleets come from that fly straight on.
class SkirmishShipSpawnPointData : public Engine::Component {
public:
    float Velocity() const { return velocity; }
    /// Each revival brings a fleet to the next set of places. The origin when there are none.
    Engine::Vector3 GetSpawnPoint(int fleetId, int reviveCount) const;

    void Describe(Engine::Fields& fields) override;

private:
    float velocity = 0;
    std::vector<std::vector<Engine::Vector3>> spawnPoints;
};

}  // namespace Stratolance::Match
