#include "match/map/MapGround.h"

#include <map>
#include <mutex>

#include "art/CloudField.h"
#include "art/Terrain.h"
#include "data/game/GameUtils.h"
#include "engine/physics/Collider.h"
#include "match/jets/targeting/JetTargetableSystem.h"
#include "match/map/Stones.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MapGround> registered;

namespace {
MapShape Generate(const std::string& map) {
    auto terrain = std::make_shared<Art::Terrain>(Art::TerrainRecipe::Preset(map));
    const Art::CloudField clouds(Art::CloudRecipe::Preset(map));
    const Art::CloudRecipe& air = clouds.Recipe();
    return {.terrain = terrain,
            .ground = std::make_shared<Engine::HeightField>(terrain->SampleArea(), terrain->Resolution(),
                                                            terrain->Resolution(), terrain->Heights()),
            .stones = MakeStones(*terrain),
            .clouds = std::make_shared<std::vector<uint8_t>>(clouds.InsideBits()),
            .cloudBounds = clouds.Box(),
            .cloudSize = {air.columns, air.layers, air.rows}};
}
}  // namespace

const MapShape& MapShape::Of(const std::string& map) {
    static std::mutex lock;
    static std::map<std::string, MapShape> shapes;
    std::lock_guard guard(lock);
    auto known = shapes.find(map);
    return known != shapes.end() ? known->second : shapes.emplace(map, Generate(map)).first->second;
}

void MapGround::OnCreate() {
    const MapShape& shape = MapShape::Of(map);
    Owner().Add<Engine::HeightFieldCollider>().SetField(shape.ground);
    Owner().Add<Engine::MeshCollider>().SetMesh(shape.stones);

    Engine::Entity& sea = Engine::Entity::Create("Sea", &Owner());
    sea.SetLayer(int(Layer::Water));
    auto& water = sea.Add<Engine::BoxCollider>();
    const float width = 10 * shape.ground->Area().width, depth = 100;
    water.SetSize({width, depth, width});
    water.SetCenter({0, -depth / 2, 0});

    auto& clouds = Owner().Add<CloudComponent>();
    clouds.cloudHitMapBounds = shape.cloudBounds;
    clouds.textureSize = shape.cloudSize;
    clouds.cloudHitMapStorage = shape.clouds;
}

}  // namespace Stratolance::Match
