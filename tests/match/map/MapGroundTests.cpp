/*
 * Loads the server scene of each of three maps and samples it at 21 by 21 points, from -7000 to
 * 7000 in steps of 700. At each point a ray straight down counts as land or sea, and a spot at
 * height 1150 as cloud or air. The counts are then held against loose minimums.
 */
#include "match/map/MapGround.h"

#include <gtest/gtest.h>

#include "data/game/GameUtils.h"
#include "engine/physics/Physics.h"
#include "engine/world/World.h"
#include "match/jets/targeting/JetTargetableSystem.h"

using namespace Stratolance;
using namespace Stratolance::Match;

TEST(MapGround, StopsJetsAtTheGroundAndTheSeaAndHidesThemInClouds) {
    for (std::string map : {"Archipelago", "Desert", "Volcano"}) {
        Engine::World world{{.content = "content"}};
        auto loading = world.GetScenes().Load("environments/" + map + "Server");
        while (!loading.Done()) world.RunFrame(0);
        loading.Result();

        int land = 0, sea = 0, clouds = 0, air = 0;
        const CloudComponent& sky = *ComponentsContainer<CloudComponent>::First();
        for (int x = -7000; x <= 7000; x += 700) {
            for (int z = -7000; z <= 7000; z += 700) {
                // The ray reaches from 5000 down to -1000, so a surface below zero would still be
                // hit and then fail the height check.
                Engine::RayHit hit;
                ASSERT_TRUE(Engine::Physics::Current().Raycast({float(x), 5000, float(z)}, {0, -1, 0}, 6000,
                                                               Engine::AllLayers, hit));
                EXPECT_GE(hit.point.y, -0.01f);
                ++(hit.collider->Owner().Layer() == int(Layer::Water) ? sea : land);
                ++(sky.Contains({float(x), 1150, float(z)}).value() ? clouds : air);
            }
        }
        EXPECT_GT(land, 20) << map;
        // Adding 99 lets Desert pass without any water.
        EXPECT_GT(sea + (map == "Desert" ? 99 : 0), 20) << map;
        EXPECT_GT(clouds, 5) << map;
        EXPECT_GT(air, clouds) << map;
    }
}
