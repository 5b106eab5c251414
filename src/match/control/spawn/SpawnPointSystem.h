#pragma once

#include "data/match/Team.h"
#include "match/control/ships/Movement.h"

namespace Stratolance::Match {

enum class SpawnPointType { InitialPosition = 0, Random = 1 };

/// Where jets enter a match and come back to it. Made for each match from the map's template.
class SpawnPointSystem : public Engine::Component {
public:
    /// The spawn points of a game mode, or of a variant that a match may ask for.
    struct SpawnPointTeam {
        /// Carries the spawn points along a path; may be absent.
        Engine::Ref<FollowPath> followPath;
        Path path;
        std::vector<Engine::Ref<Engine::Entity>> team1SpawnPoints, team2SpawnPoints;

        void Describe(Engine::Fields& fields);
    };

    /// Throws std::out_of_range when the map has neither the variant nor the game mode.
    void Initialize(std::string_view gamemodeKey, std::string_view spawnPointVariant, float matchDuration,
                    int32_t delayTick);

    /// At the beginning the jets of both teams take their places in turn. Later it is any but the last one.
    int GetSpawnPointIndex(Team team, int jetIndex, SpawnPointType type);
    /// Null for any other than the first two teams, and for an index beyond the last place.
    Engine::Entity* GetSpawnPoint(Team team, int index) const;

    void Describe(Engine::Fields& fields) override;

private:
    const std::vector<Engine::Ref<Engine::Entity>>* PointsOf(Team team) const;
    int GetRandomIndex(Team team);

    Engine::OrderedMap<std::string, SpawnPointTeam> spawnPointGamemodeDic;
    const SpawnPointTeam* spawnPointTeam = nullptr;
    int lastRandomTeam1SpawnPointIndex = 0, lastRandomTeam2SpawnPointIndex = 0;
};

/// Turns its object slowly about the vertical: the camera of a player who waits for his next jet.
class DeadCameraSystem : public Engine::Component {
public:
    void OnFrame() override;
};

}  // namespace Stratolance::Match
