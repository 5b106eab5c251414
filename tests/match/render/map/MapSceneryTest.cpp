/*
 * Checks that scenery read from JSON refuses unknown sky names and that a loaded map has meshes of
 * props only around the camera. The second test finds these meshes as children of the entity that
 * owns the MapProps. They change while frames run, so it moves the camera first and measures
 * afterwards.
 */
#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/world/World.h"
#include "match/render/map/MapProps.h"
#include "match/render/map/MapScenery.h"

using namespace Stratolance::Match;
using Engine::Vector3;

TEST(MapScenery, RefusesMisspeltSkies) {
    const auto read = [](const Engine::Json& skies) {
        MapScenery scenery;
        Engine::ReadJson(Engine::Json{{"skies", skies}}, scenery);
    };
    EXPECT_NO_THROW(read({"day", "sunset", "night"}));
    for (const Engine::Json& wrong : {Engine::Json("sunest"), Engine::Json()}) {
        EXPECT_THROW(read({"day", wrong}), Engine::JsonError);
    }
}

TEST(MapScenery, HasTreesAndRocksOnlyNearTheCamera) {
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
            // The places lie about 6,576 apart, so a mesh within 2,000 of the first is over 4,500
            // from the second. The meshes counted near the first place must therefore be gone by
            // the second round.
            EXPECT_LT(Distance(mesh->bounds.center, place), 3500);
            near += Distance(mesh->bounds.center, place) < 2000;
        }
        EXPECT_GT(near, 10);
    }
}
