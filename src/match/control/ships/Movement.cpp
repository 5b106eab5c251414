/*
 * Places ships from the match clock. FollowPath and FollowLine work out the position anew on each
 * clock tick from the ticks gone by, not by adding steps, so a missed update causes no drift. The
 * other two components only hold map data and pick an entry by index, wrapping around when there
 * are too few.
 */
#include "match/control/ships/Movement.h"

namespace Stratolance::Match {

using Engine::Vector3;

const Engine::RegisterComponents<FollowPath, ShipPathsSystem, FollowLine, SkirmishShipSpawnPointData> registered;

// FollowPath

void FollowPath::Setup(const Path* newPath, float duration, int32_t start, int32_t delay) {
    path = newPath;
    matchDuration = duration;
    startTick = start;
    delayTick = delay;
    Move();
}

std::span<const Vector3> FollowPath::GetPathPoints() const {
    if (!path) return {};
    return path->Vertices();
}

// Stops itself at the end of the path. Ship::Travel enables it again after Setup has reset the
// times.
void FollowPath::OnEnable() {
    subscription = MatchClock().OnTick.Subscribe([this](int) {
        Move();
        if (elapsedTime >= matchDuration) SetEnabled(false);
    });
}

void FollowPath::Move() {
    // Before the delay is over this is negative, and Path clamps it, so the ship waits at the
    // start.
    elapsedTime = float(NetTime::Now().tick - startTick - delayTick) * Clock::DeltaTime;
    if (path) Owner().SetPlace(path->GetPoint(PathPercentage()), path->GetRotation(PathPercentage()));
}

// ShipPathsSystem

const Path* ShipPathsSystem::GetPath(std::string_view gamemodeKey, int index) const {
    const ShipPaths* ways = shipPathsDic.Find(gamemodeKey);
    return ways && !ways->paths.empty() ? &ways->paths[size_t(index) % ways->paths.size()] : nullptr;
}

// FollowLine

void FollowLine::Setup(Vector3 startPoint, Vector3 direction, float speed, int32_t delayTick) {
    // Until this tick the factor below is negative, so the entity approaches startPoint from
    // behind and passes it when the delay ends.
    const int32_t start = NetTime::Now().tick + delayTick;
    subscription = MatchClock().OnTick.Subscribe([this, startPoint, start, velocity = direction * speed](int) {
        Owner().SetPosition(startPoint + velocity * (float(NetTime::Now().tick - start) * Clock::DeltaTime));
    });
}

// SkirmishShipSpawnPointData

Vector3 SkirmishShipSpawnPointData::GetSpawnPoint(int fleetId, int reviveCount) const {
    if (spawnPoints.empty()) return {};
    // The revival picks the list and the fleet the position in it: with 2 lists, revival 3 uses
    // list 1.
    auto& fleet = spawnPoints[size_t(reviveCount) % spawnPoints.size()];
    return fleet.empty() ? Vector3() : fleet[size_t(fleetId) % fleet.size()];
}

void ShipPathsSystem::ShipPaths::Describe(Engine::Fields& fields) {
    fields("paths", paths);
}
void ShipPathsSystem::Describe(Engine::Fields& fields) {
    fields("shipPathsDic", shipPathsDic);
}
void SkirmishShipSpawnPointData::Describe(Engine::Fields& fields) {
    fields("Velocity", velocity)("spawnPoints", spawnPoints);
}

}  // namespace Stratolance::Match
