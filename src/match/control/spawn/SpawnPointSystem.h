#pragma once

#include "data/match/Team.h"
#include "match/control/ships/Movement.h"

namespace Stratolance::Match {

enum class SpawnPointType { InitialPosition = 0, Random = 1 };

/// The positions where jets start and return. Created for each match from the map's template.
class SpawnPointSystem : public Engine::Component {
public:
    /// The spawn points for a game mode, or for a variant of them that a match can select.
    struct SpawnPointTeam {
        /// Moves the spawn points along a path. Null if they don't move.
        Engine::Ref<FollowPath> followPath;
        Path path;
        std::vector<Engine::Ref<Engine::Entity>> team1SpawnPoints, team2SpawnPoints;

        void Describe(Engine::Fields& fields);
    };

    /// Throws std::out_of_range if the map has neither the variant nor the game mode.
    void Initialize(std::string_view gamemodeKey, std::string_view spawnPointVariant, float matchDuration,
                    int32_t delayTick);

    /// Returns the index of a spawn point for the jet. With InitialPosition, it is always the same for the same jet.
    /// With Random, it differs from the team's last random spawn point.
    int GetSpawnPointIndex(Team team, int jetIndex, SpawnPointType type);
    /// Null if the team isn't one of the first two, or if there is no spawn point with this index.
    Engine::Entity* GetSpawnPoint(Team team, int index) const;

    void Describe(Engine::Fields& fields) override;

private:
    const std::vector<Engine::Ref<Engine::Entity>>* PointsOf(Team team) const;
    int GetRandomIndex(Team team);

    Engine::OrderedMap<std::string, SpawnPointTeam> spawnPointGamemodeDic;
    const SpawnPointTeam* spawnPointTeam = nullptr;
    int lastRandomTeam1SpawnPointIndex = 0, lastRandomTeam2SpawnPointIndex = 0;
};

/// Slowly rotates its entity around the vertical axis. Used for the camera of a player who waits for a respawn.
class DeadCameraSystem : public Engine::Component {
public:
    void OnFrame() override;
};

}  // namespace Stratolance::Match
