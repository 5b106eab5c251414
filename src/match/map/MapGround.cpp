/*
 * Builds the collision data of a map from its presets and attaches it to the entity that owns the
 * component. OnCreate gets a shape from MapShape::Of, gives ground and stones to two colliders and
 * the cloud grid to a CloudComponent, and adds the sea as a child entity. Shapes are read-only
 * once made, so several owners can hold the same one.
 */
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
    const Art::Terrain terrain(Art::TerrainRecipe::Preset(map));
    const Art::CloudField clouds(Art::CloudRecipe::Preset(map));
    const Art::CloudRecipe& air = clouds.Recipe();
    return {.ground = std::make_shared<Engine::HeightField>(terrain.SampleArea(), terrain.Resolution(),
                                                            terrain.Resolution(), terrain.Heights()),
            .stones = MakeStones(terrain),
            .clouds = std::make_shared<std::vector<uint8_t>>(clouds.InsideBits()),
            .cloudBounds = clouds.Box(),
            .cloudSize = {air.columns, air.layers, air.rows}};
}
}  // namespace

std::shared_ptr<const MapShape> MapShape::Of(const std::string& map) {
    static std::mutex lock;
    static std::map<std::string, std::weak_ptr<const MapShape>> shapes;
    static std::shared_ptr<const MapShape> last;
    // Held during generation too: a second thread that wants the same map waits and then shares
    // the result instead of generating it again.
    std::lock_guard guard(lock);
    std::weak_ptr<const MapShape>& known = shapes[map];
    // The map holds weak references, so only matches and last keep a shape alive.
    if (auto shape = known.lock()) return last = shape;
    last.reset();  // avoid keeping two maps in memory
    known = last = std::make_shared<MapShape>(Generate(map));
    return last;
}

void MapGround::OnCreate() {
    shape = MapShape::Of(map);
    Owner().Add<Engine::HeightFieldCollider>().SetField(shape->ground);
    Owner().Add<Engine::MeshCollider>().SetMesh(shape->stones);

    Engine::Entity& sea = Engine::Entity::Create("Sea", &Owner());
    sea.SetLayer(int(Layer::Water));
    auto& water = sea.Add<Engine::BoxCollider>();
    const float width = 10 * shape->ground->Area().width, depth = 100;
    water.SetSize({width, depth, width});
    // The box reaches from height -100 to 0, so its top is the water surface.
    water.SetCenter({0, -depth / 2, 0});

    auto& clouds = Owner().Add<CloudComponent>();
    clouds.cloudHitMapBounds = shape->cloudBounds;
    clouds.textureSize = shape->cloudSize;
    clouds.cloudHitMapStorage = shape->clouds;
}

}  // namespace Stratolance::Match
