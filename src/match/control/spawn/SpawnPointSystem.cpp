/*
 * Chooses the spawn points of a match and hands them out by team and index. Initialize has to run
 * first: it selects one entry of the map's dictionary, and the other methods read the team lists
 * of that entry. Callers get an index from GetSpawnPointIndex and turn it into an entity with
 * GetSpawnPoint. The file also holds the slow rotation of the dead player's camera.
 */
#include "match/control/spawn/SpawnPointSystem.h"

#include <algorithm>

#include "engine/world/World.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<SpawnPointSystem, DeadCameraSystem> registered;

void SpawnPointSystem::SpawnPointTeam::Describe(Engine::Fields& fields) {
    fields("followPath", followPath)("path", path);
    fields("team1SpawnPoints", team1SpawnPoints)("team2SpawnPoints", team2SpawnPoints);
}

void SpawnPointSystem::Initialize(std::string_view gamemodeKey, std::string_view spawnPointVariant, float matchDuration,
                                  int32_t delayTick) {
    const SpawnPointTeam* variant = spawnPointGamemodeDic.Find(spawnPointVariant);
    // An unknown variant falls back to the game mode's entry. The pointer refers into the
    // dictionary, so entries mustn't be removed while it is in use.
    spawnPointTeam = variant ? variant : &spawnPointGamemodeDic.at(gamemodeKey);
    if (FollowPath* carrier = spawnPointTeam->followPath.Get()) {
        carrier->Setup(&spawnPointTeam->path, matchDuration, 0, delayTick);
        carrier->SetEnabled(true);
    }
}

const std::vector<Engine::Ref<Engine::Entity>>* SpawnPointSystem::PointsOf(Team team) const {
    if (!spawnPointTeam) return nullptr;
    if (team == Team::TeamId1) return &spawnPointTeam->team1SpawnPoints;
    return team == Team::TeamId2 ? &spawnPointTeam->team2SpawnPoints : nullptr;
}

int SpawnPointSystem::GetSpawnPointIndex(Team team, int jetIndex, SpawnPointType type) {
    switch (type) {
        case SpawnPointType::InitialPosition:
            // Two consecutive jets share an index: jets 4 and 5 both get 2. The result isn't
            // checked against the number of points; GetSpawnPoint returns null if it is too high.
            return jetIndex / 2;
        case SpawnPointType::Random:
            return GetRandomIndex(team);
    }
    throw std::invalid_argument("Invalid spawn point type: " + std::to_string(int(type)));
}

int SpawnPointSystem::GetRandomIndex(Team team) {
    auto points = PointsOf(team);
    // Also covers teams without a list, so the line below only has to tell the first two teams
    // apart.
    if (!points || points->size() < 2) return 0;
    int& last = team == Team::TeamId1 ? lastRandomTeam1SpawnPointIndex : lastRandomTeam2SpawnPointIndex;
    const int drawn = GetWorld().Randoms().Range(0, int(points->size()) - 1);
    // Skips the last index without drawing again. With four points and a last index of 1, draws of
    // 0, 1 and 2 become 0, 2 and 3. Since the last index starts at 0, a team's first random point
    // is never 0.
    last = drawn < last ? drawn : drawn + 1;
    return last;
}

Engine::Entity* SpawnPointSystem::GetSpawnPoint(Team team, int index) const {
    auto points = PointsOf(team);
    return points && index >= 0 && size_t(index) < points->size() ? (*points)[size_t(index)].Get() : nullptr;
}

void DeadCameraSystem::OnFrame() {
    static constexpr float DegreesPerSecond = 5;
    Engine::Vector3 angles = Owner().Rotation().EulerAngles();
    // A full turn takes 72 seconds.
    angles.y += DegreesPerSecond * GetWorld().Time().Delta();
    Owner().SetRotation(Engine::Quaternion::Euler(angles));
}

void SpawnPointSystem::Describe(Engine::Fields& fields) {
    fields("spawnPointGamemodeDic", spawnPointGamemodeDic);
}

}  // namespace Stratolance::Match
