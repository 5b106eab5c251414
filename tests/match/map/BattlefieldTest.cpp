#include <gtest/gtest.h>

#include "data/match/EnvironmentData.h"
#include "engine/physics/Physics.h"
#include "match/control/ships/GameplayShipsController.h"
#include "match/control/spawn/SpawnPointSystem.h"
#include "match/jets/Arena.h"
#include "match/jets/targeting/JetTargetableSystem.h"
#include "match/map/KeptMap.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using Engine::Vector3;

/// Jets have free space in front of them when a match begins, and ships never touch the scenery.
TEST(Battlefield, SpawnPointsAndShipPathsAreFree) {
    Arena arena;
    auto& physics = Engine::Physics::Current();
    for (auto& [map, environment] : arena.configs.EnvironmentData().LocalMaps()) {
        const std::string scene = arena.configs.EnvironmentData().GetSceneNameServerByKey(map);
        auto loading = arena.world.GetScenes().Load(scene, Engine::LoadMode::Additive);
        while (!loading.Done()) arena.world.RunFrame(0);
        loading.Result();
        KeepMap(map);
        const CloudComponent& clouds = *ComponentsContainer<CloudComponent>::First();

        SpawnPointSystem& spawns = *Engine::MakeFromTemplate(environment.spawnPointSystem).Get<SpawnPointSystem>();
        // Places near the convoy move and turn with it, so they are checked along its path.
        for (const char* mode : {"skirmish", "deathmatch", "freeForAll"}) {
            spawns.Initialize(mode, "", 300, 0);
            for (int i = 0; i < 12; ++i) {
                const Engine::Entity* point = spawns.GetSpawnPoint(i % 2 ? Team::TeamId1 : Team::TeamId2, i / 2);
                if (!point) continue;
                SCOPED_TRACE(map + " " + point->Name());
                Engine::RayHit hit;
                EXPECT_FALSE(physics.SphereCast(point->Position(), 40, point->Forward(), 4000, Engine::AllLayers, hit));
                for (float way = 0; way < 600; way += 50) {
                    EXPECT_FALSE(clouds.Contains(point->Position() + point->Forward() * way).value_or(false));
                }
            }
        }

        // The convoy takes its places through clouds, but attackers see it when the match begins. The fourth place is
        // only for jets that return.
        spawns.Initialize("payload", "", 300, 0);
        for (int i = 0; i < 3; ++i) {
            const Engine::Entity* point = spawns.GetSpawnPoint(Team::TeamId1, i);
            EXPECT_FALSE(clouds.Contains(point->Position()).value_or(false)) << map << " " << point->Name();

            // Both teams see their enemies ahead.
            const Engine::Entity* enemy = spawns.GetSpawnPoint(Team::TeamId2, i);
            const Vector3 way = Normalized(enemy->Position() - point->Position());
            constexpr float Ahead = 0.95f;  // at most 18 degrees aside
            EXPECT_GT(Dot(point->Forward(), way), Ahead) << map << " " << point->Name();
            EXPECT_GT(Dot(enemy->Forward(), -way), Ahead) << map << " " << enemy->Name();
        }

        const auto& paths = *Engine::MakeFromTemplate(environment.shipPathsSystem).Get<ShipPathsSystem>();
        constexpr float ShipRadius = 90;
        for (const char* mode : {"payload", "skirmish"}) {
            for (int i = 0; i < 6; ++i) {
                const Path& path = *paths.GetPath(mode, i);
                for (float way = 0; way < path.Length(); way += ShipRadius) {
                    Engine::Collider* touched[1];
                    const Vector3 place = path.GetPoint(way / path.Length());
                    EXPECT_EQ(physics.OverlapSphere(place, ShipRadius, Engine::AllLayers, touched), 0) << map << mode;
                }
            }
        }
        auto unloading = arena.world.GetScenes().Unload(scene);
        while (!unloading.Done()) arena.world.RunFrame(0);
    }
}

/// If its route differed, the attackers would win far more often on one map than on another.
TEST(Battlefield, TheConvoyIsTheSameOnAllMaps) {
    Arena arena;
    std::vector<Vector3> first;
    for (auto& [map, environment] : arena.configs.EnvironmentData().LocalMaps()) {
        std::vector<Vector3> places;
        const auto& paths = *Engine::MakeFromTemplate(environment.shipPathsSystem).Get<ShipPathsSystem>();
        for (int ship = 0; ship < 3; ++ship) {
            for (const Vector3 point : paths.GetPath("payload", ship)->Points()) places.push_back(point);
        }
        // Jets start near the convoy wherever it is, here after each minute.
        SpawnPointSystem& spawns = *Engine::MakeFromTemplate(environment.spawnPointSystem).Get<SpawnPointSystem>();
        for (int minute = 0; minute < 5; ++minute) {
            spawns.Initialize("payload", "", 300, -minute * Clock::ToTicks(60));
            for (int i = 0; i < 8; ++i) {
                places.push_back(spawns.GetSpawnPoint(i % 2 ? Team::TeamId1 : Team::TeamId2, i / 2)->Position());
            }
        }
        if (first.empty()) first = places;
        ASSERT_EQ(places.size(), first.size());
        for (size_t i = 0; i < places.size(); ++i) {
            EXPECT_LT(Distance(places[i] - places[0], first[i] - first[0]), 0.1f) << map << " " << i;
        }
    }
}
