/*
 * Moves a camera over land and checks that detail exists around it and nowhere else. Both tests
 * set its position, run frames so that the world can catch up, and then go through the children of
 * one entity: the props of a loaded scene, or the ground tiles of a preset terrain. A child's
 * distance to the camera decides whether it may be there.
 */
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/world/World.h"
#include "match/render/map/LandTiles.h"
#include "match/render/map/MapProps.h"

using namespace Stratolance::Match;
using Engine::Vector3;

TEST(MapScenery, HasTreesAndRocksAroundTheCameraOnly) {
    Engine::World world{{.content = "content"}};
    auto loading = world.GetScenes().Load("environments/Volcano");
    while (!loading.Done()) world.RunFrame(0);
    loading.Result();
    Engine::Entity& eye = Engine::Entity::Create("Camera");
    eye.Add<Engine::Camera>();
    Engine::Entity& map = world.FindFirst<MapProps>()->Owner();

    for (Vector3 place : {Vector3{-3000, 300, 0}, Vector3{3500, 300, -1000}}) {
        eye.SetPosition(place);
        for (int i = 0; i < 100; ++i) world.RunFrame(0);
        int near = 0;
        for (int i = 0; i < map.ChildCount(); ++i) {
            if (map.Child(i).Name() != "Props") continue;
            auto& mesh = map.Child(i).Get<Engine::MeshRenderer>()->mesh;
            EXPECT_LT(Distance(mesh->bounds.center, place), 3500);
            near += Distance(mesh->bounds.center, place) < 2000;
        }
        EXPECT_GT(near, 10);
    }
}

TEST(MapScenery, HasTheFinestGroundAroundTheCameraOnly) {
    Engine::World world{{.content = "content"}};
    const auto terrain = std::make_shared<const Engine::Terrain>(Engine::TerrainRecipe::Preset("archipelago"));
    auto& land = Engine::Entity::Create("Land").Add<LandTiles>();
    land.Show(terrain, nullptr);
    auto& camera = Engine::Entity::Create("Camera").Add<Engine::Camera>();

    auto fineTiles = [&](Vector3 eye) {
        camera.Owner().SetPosition(eye);
        for (int frame = 0; frame < 30; ++frame) world.RunFrame(0.02);
        int near = 0, far = 0;
        for (int i = 0; i < land.Owner().ChildCount(); ++i) {
            const Engine::Entity& tile = land.Owner().Child(i);
            const auto& levels = tile.Get<Engine::LodGroup>()->Levels();
            // A tile whose first two levels share one mesh has no finer ground to show up close.
            const bool fine = levels[0].renderers[0]->GetMesh() != levels[1].renderers[0]->GetMesh();
            // The condition picks the counter that is incremented. The eye's height is left out,
            // since only the distance along the ground matters here.
            if (fine) ++(Distance(tile.Position(), {eye.x, 0, eye.z}) < 2500 ? near : far);
        }
        EXPECT_EQ(far, 0);
        return near;
    };
    EXPECT_GT(fineTiles({0, 300, 0}), 0);
    // This place is 5,000 from the first, so no tile can be within 2,500 of both. Fine tiles left
    // behind would count as far.
    EXPECT_GT(fineTiles({4000, 300, 3000}), 0) << "and they follow it";
}
