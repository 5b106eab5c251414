#pragma once

#include "engine/base/OrderedMap.h"
#include "match/control/ships/Path.h"
#include "match/jets/scene/MatchContext.h"

namespace Stratolance::Match {

/// Moves its entity along a path, from the start to the end in the course of the match.
class FollowPath : public Engine::Component {
public:
    /// path must outlive this component. If it is null, the entity stays where it is.
    void Setup(const Path* path, float matchDuration, int32_t startTick, int32_t delayTick);

    /// Fraction of the path that the entity has travelled, from 0 to 1. Negative until the delay is over.
    float PathPercentage() const { return elapsedTime / matchDuration; }
    Engine::Vector3 GetPointAtTime(float t) const { return path ? path->GetPoint(t) : Owner().Position(); }
    /// Empty if there is no path.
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

/// The paths of a map's ships. Created for each match from the map's template.
class ShipPathsSystem : public Engine::Component {
public:
    struct ShipPaths {
        std::vector<Path> paths;
        void Describe(Engine::Fields& fields);
    };

    /// Returns the path for the ship with this index. Ships share paths if there are too few. Null if the game mode has
    /// no paths.
    const Path* GetPath(std::string_view gamemodeKey, int index) const;

    void Describe(Engine::Fields& fields) override;

private:
    /// Paths by game mode.
    Engine::OrderedMap<std::string, ShipPaths> shipPathsDic;
};

/// Moves its entity in a straight line.
class FollowLine : public Engine::Component {
public:
    void Setup(Engine::Vector3 startPoint, Engine::Vector3 direction, float speed, int32_t delayTick);

    void OnDisable() override { subscription.Reset(); }

private:
    Engine::Subscription subscription;
};

/// Start positions of fleets that fly in a straight line.
class SkirmishShipSpawnPointData : public Engine::Component {
public:
    float Velocity() const { return velocity; }
    /// Returns a fleet's start position, which changes with each revival. Returns the origin if the map has no start
    /// positions.
    Engine::Vector3 GetSpawnPoint(int fleetId, int reviveCount) const;

    void Describe(Engine::Fields& fields) override;

private:
    float velocity = 0;
    std::vector<std::vector<Engine::Vector3>> spawnPoints;
};

}  // namespace Stratolance::Match
