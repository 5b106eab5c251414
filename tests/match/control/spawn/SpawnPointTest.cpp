/*
 * Checks where jets and ships are placed on the maps, and that these places leave enough room. Map
 * creates the spawn point system of a map, which a test must then initialize with a gamemode
 * before it asks for places. Places are chosen by index and looked up separately, and a lookup
 * gives null where there is no place. The last test relies on that null to walk through all places
 * of a team.
 */
#include <set>

#include <gmock/gmock.h>

#include "art/Terrain.h"
#include "data/match/EnvironmentData.h"
#include "data/match/GamemodesData.h"
#include "data/match/GamemodesUtils.h"
#include "match/control/ships/GameplayShipsController.h"
#include "match/control/spawn/SpawnPointSystem.h"
#include "match/jets/Arena.h"

using namespace Stratolance;
using namespace Stratolance::Match;
using Engine::Vector3;

namespace {

struct SpawnPointTest : testing::Test {
    Arena arena;
    SpawnPointSystem& Map(const std::string& map) {
        return *Engine::MakeFromTemplate(arena.configs.EnvironmentData().GetSceneSpawnPointByKey(map))
                    .Get<SpawnPointSystem>();
    }
};

constexpr Team First = Team::TeamId1, Second = Team::TeamId2;

}  // namespace

TEST_F(SpawnPointTest, AssignsFixedAndRandomPlaces) {
    SpawnPointSystem& system = Map("desert");
    EXPECT_THROW(system.Initialize("chess", "", 100, 0), std::out_of_range);
    system.Initialize("deathmatch", "unknown variant", 100, 0);
    // Jets share their initial places in pairs: jets 0 and 1 get place 0, jets 2 and 3 place 1,
    // jets 4 and 5 place 2.
    for (int jet = 0; jet < 6; ++jet) {
        EXPECT_EQ(system.GetSpawnPointIndex(First, jet, SpawnPointType::InitialPosition), jet / 2);
    }
    std::set<int> drawn;
    // Starting with 0 also demands that the very first draw is not place 0. After that, no place
    // may be drawn twice in a row, and 100 draws must reach all five.
    int last = 0;
    for (int i = 0; i < 100; ++i) {
        const int index = system.GetSpawnPointIndex(Second, 0, SpawnPointType::Random);
        EXPECT_NE(index, last);
        ASSERT_TRUE(system.GetSpawnPoint(Second, index));
        drawn.insert(last = index);
    }
    EXPECT_EQ(drawn.size(), 5u);
    EXPECT_NE(system.GetSpawnPointIndex(First, 0, SpawnPointType::Random), 0);
    // An unknown team still gets index 0 instead of an exception, so callers have to check the
    // looked-up place for null.
    EXPECT_EQ(system.GetSpawnPointIndex(Team::TeamId3, 0, SpawnPointType::Random), 0);
    EXPECT_FALSE(system.GetSpawnPoint(Team::TeamId3, 0));
    EXPECT_FALSE(system.GetSpawnPoint(First, 99));
    EXPECT_THROW(system.GetSpawnPointIndex(First, 0, SpawnPointType(7)), std::invalid_argument);
}

TEST_F(SpawnPointTest, PlacesMoveWithTheConvoy) {
    SpawnPointSystem& system = Map("volcano");
    system.Initialize("deathmatch", "payload", 100, 0);
    const Vector3 start = system.GetSpawnPoint(First, 0)->Position();
    // These 400 ticks are 10 seconds, so the place has to move faster than 50 units per second on
    // average.
    arena.Tick(400);
    EXPECT_GT(Distance(start, system.GetSpawnPoint(First, 0)->Position()), 500);
}

TEST_F(SpawnPointTest, TurnsTheCameraOfDestroyedJets) {
    Engine::Entity& camera = Engine::Entity::Create("Camera");
    // The turn from 358 to 3 degrees crosses the full circle: 5 degrees in one second, while the
    // tilt of 20 stays.
    camera.SetRotation(Engine::Quaternion::Euler(20, 358, 0));
    camera.Add<DeadCameraSystem>();
    arena.world.RunFor(1);
    const Vector3 angles = camera.Rotation().EulerAngles();
    EXPECT_NEAR(angles.x, 20, 0.1f);
    EXPECT_NEAR(angles.y, 3, 0.2f);
}

/// On every map, jets and ships must start and stay above the ground and inside the battle zone, and jets need free
/// space in front of them.
TEST_F(SpawnPointTest, EveryMapLeavesEnoughRoom) {
    for (auto& [map, environment] : arena.configs.EnvironmentData().LocalMaps()) {
        const Art::Terrain terrain(Art::TerrainRecipe::Preset(map));
        // Where the ground lies below 0, the height is measured from the sea at 0 instead.
        auto clearance = [&](Vector3 place) { return place.y - std::max(terrain.HeightAt(place.x, place.z), 0.0f); };
        auto distance = [](Vector3 place) { return Length(Vector3{place.x, 0, place.z}); };
        SpawnPointSystem& system = Map(map);
        const auto& paths = *Engine::MakeFromTemplate(environment.shipPathsSystem).Get<ShipPathsSystem>();
        for (auto& [mode, rules] : arena.configs.GamemodesData().RemoteConfig().modes) {
            const float radius = float(rules.battleZoneRadius);
            for (int second = 0; second <= int(rules.matchDuration); second += 20) {
                SCOPED_TRACE(fmt::format("{} {} after {} s", map, mode, second));
                // A start in the past stands for a match that is already running: for second 20 it
                // is tick -800. Moving places are thus checked along the whole match without
                // simulating it.
                system.Initialize(mode, "", rules.matchDuration, -second * 40);
                for (Team team : {First, Second}) {
                    // The loop below ends at the first null and would pass without checking
                    // anything if a team had no places. This demands at least three.
                    ASSERT_TRUE(system.GetSpawnPoint(team, 2));
                    for (int i = 0; Engine::Entity* point = system.GetSpawnPoint(team, i); ++i) {
                        EXPECT_LT(distance(point->Position()), radius - 200) << point->Name();
                        for (float way = 0; way <= 1500; way += 100) {
                            EXPECT_GT(clearance(point->Position() + point->Forward() * way), 150)
                                << point->Name() << " after " << way << " m";
                        }
                    }
                }
            }
            if (rules.numberOfShips == 0) continue;
            for (int i = 0; i < 6; ++i) {
                for (Vector3 place : paths.GetPath(mode, i)->Vertices()) {
                    EXPECT_GT(clearance(place), 100) << map << " " << mode << " " << i;
                    EXPECT_LT(distance(place), radius - 500) << map << " " << mode << " " << i;
                }
            }
        }
    }
}
