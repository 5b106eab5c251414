/*
 * Loads whole maps and probes them with rays and spheres, the way jets and bullets would meet
 * them. The first test samples a grid for land, sea and clouds. The second computes where rocks,
 * sea stacks and arches were placed and checks that the physics shapes stand there, with openings
 * that jets fit through. Each map gets a world of its own, so nothing from the last one is in the
 * way.
 */
#include "match/map/MapGround.h"

#include <gtest/gtest.h>

#include <set>

#include "art/Props.h"
#include "data/game/GameUtils.h"
#include "engine/base/Text.h"
#include "engine/physics/Physics.h"
#include "engine/world/World.h"
#include "match/jets/targeting/JetTargetableSystem.h"
#include "match/map/KeptMap.h"

using namespace Stratolance;
using namespace Stratolance::Match;

using Engine::Vector3;

// Loading advances only while frames run, so this runs frames of zero length until it is done. The
// scene's name has capital letters, but the map's shape is kept under a lowercase key.
static void LoadMap(Engine::World& world, const std::string& map) {
    auto loading = world.GetScenes().Load("environments/" + map + "Server");
    while (!loading.Done()) world.RunFrame(0);
    loading.Result();
    KeepMap(Engine::ToLower(map));
}

TEST(MapGround, GroundAndSeaStopJetsAndCloudsHideThem) {
    for (std::string map : {"Archipelago", "Desert", "Volcano"}) {
        Engine::World world{{.content = "content"}};
        LoadMap(world, map);

        int land = 0, sea = 0, clouds = 0, air = 0;
        const CloudComponent& sky = *ComponentsContainer<CloudComponent>::First();
        // The grid has 21 by 21 points, so each map gives 441 samples. Each ray starts at 5000 and
        // ends at -1000, and must hit something on its way.
        for (int x = -7000; x <= 7000; x += 700) {
            for (int z = -7000; z <= 7000; z += 700) {
                Engine::RayHit hit;
                ASSERT_TRUE(Engine::Physics::Current().Raycast({float(x), 5000, float(z)}, {0, -1, 0}, 6000,
                                                               Engine::AllLayers, hit));
                EXPECT_GE(hit.point.y, -0.01f);
                ++(hit.collider->Owner().Layer() == int(Layer::Water) ? sea : land);
                ++(sky.Contains({float(x), 1150, float(z)}).value() ? clouds : air);
            }
        }
        EXPECT_GT(land, 20) << map;
        // The desert needs no sea: the added 99 satisfies the check even if no sample hits water.
        EXPECT_GT(sea + (map == "Desert" ? 99 : 0), 20) << map;
        EXPECT_GT(clouds, 5) << map;
        EXPECT_GT(air, clouds) << map;
    }
}

TEST(MapGround, JetsCanFlyThroughArchesButNotThroughRock) {
    for (std::string map : {"Archipelago", "Desert", "Volcano"}) {
        Engine::World world{{.content = "content"}};
        LoadMap(world, map);
        auto& physics = Engine::Physics::Current();
        Engine::RayHit hit;
        // Measures how far the topmost surface lies above a prop's foot. The ray starts 900 above
        // the foot, so taller things would be missed.
        auto heightOver = [&](Vector3 foot) {
            EXPECT_TRUE(physics.Raycast(foot + Vector3{0, 900, 0}, {0, -1, 0}, 2000, Engine::AllLayers, hit));
            return hit.point.y - foot.y;
        };
        int arches = 0, rocks = 0;
        std::set<int> stacks;
        const std::string key = Engine::ToLower(map);
        // The terrain is rebuilt from the recipe and the kept heights, so PlaceProps must give the
        // same places as it did for the loaded scene.
        const Art::Terrain terrain(Art::TerrainRecipe::Preset(key), MapShape::Of(key)->ground->Heights());
        for (auto& place : Art::PlaceProps(terrain)) {
            // Rocks below sea level are left out, since a ray from above would stop at the water.
            if (place.kind == Art::PropKind::Rock && place.position.y > 0) {
                EXPECT_GT(heightOver(place.position), 2 * place.size) << map << " rock " << ++rocks;
            }
            if (place.kind == Art::PropKind::SeaStack) {
                // The insertion fails if another stack already had this shape.
                EXPECT_TRUE(stacks.insert(place.shape).second) << "each stack has a shape of its own";
                EXPECT_GT(heightOver(place.position), 60 * place.size) << map;
            }
            if (place.kind != Art::PropKind::Arch) continue;
            ++arches;
            EXPECT_GT(heightOver(place.position), 100 * place.size) << map;
            const Vector3 through = Engine::Quaternion::AngleAxis(place.heading, Vector3::Up) * Vector3::Forward;
            // The middle of the opening is 75 above the foot for an arch of size 1, whose top is
            // higher than 100.
            const Vector3 middle = place.position + Vector3{0, 75 * place.size, 0};
            // A sphere with a radius of 15 flies from 90 before the arch to 90 behind it without
            // touching anything.
            EXPECT_FALSE(physics.SphereCast(middle - through * 90, 15, through, 180, Engine::AllLayers, hit)) << map;
            const Vector3 pier = Cross(Vector3::Up, through);
            // A ray to the side must hit a pier. Without this, an arch that has no shape at all
            // around its opening could pass the check before.
            EXPECT_TRUE(physics.Raycast(middle, pier, 200 * place.size, Engine::AllLayers, hit)) << map;
        }
        EXPECT_GT(arches, 3) << map;
        // This checks both directions: Archipelago needs more than 50 stacks, and the other maps
        // must not have that many.
        EXPECT_EQ(stacks.size() > 50, map == "Archipelago");
    }
}
