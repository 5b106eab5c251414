#include "match/render/map/LandTiles.h"

#include "engine/generate/TerrainMesh.h"
#include "engine/render/Camera.h"

namespace Stratolance::Match {

using Engine::Entity, Engine::MeshRenderer, Engine::Vector3;

static const Engine::RegisterComponents<LandTiles> registeredLandTiles;

/// Height samples along a side of a square.
static constexpr int TileCells = 64;
/// Ground below it can't be seen.
static constexpr float DeepSea = -60;
/// In shares of the distance where the coarsest shape begins: where the finest one is made, well before it shows, and
/// where it is dropped.
static constexpr float FineDistance = 0.36f, CoarseDistance = 0.48f;

void LandTiles::Show(std::shared_ptr<const Engine::Terrain> shown, const std::shared_ptr<Engine::Material>& material) {
    terrain = std::move(shown);
    for (int row = 0; row < terrain->Resolution(); row += TileCells) {
        for (int column = 0; column < terrain->Resolution(); column += TileCells) ShowTile(column, row, material);
    }
    SetLodEndDistance(lodEndDistance);
}

void LandTiles::ShowTile(int column, int row, const std::shared_ptr<Engine::Material>& material) {
    constexpr struct {
        int step;
        float size;
    } Coarse[] = {{4, 0.25f}, {8, 0}};
    const float side = 1 / float(terrain->Resolution()), share = side * TileCells;
    const Engine::Bounds bounds = terrain->BoundsOf(float(column) * side, float(row) * side, share, share);
    if (bounds.Max().y < DeepSea) return;

    const float spacing = terrain->Spacing(), half = terrain->Recipe().size / 2;
    const Vector3 middle{(float(column) + TileCells / 2) * spacing - half, 0,
                         (float(row) + TileCells / 2) * spacing - half};
    Entity& tile = Entity::Create("Tile", &Owner());
    tile.SetPosition(middle);
    // One level is enough for shadows, and several would shade each other.
    auto addLevel = [&](std::shared_ptr<const Engine::Mesh> mesh, bool castShadows = false) {
        Entity& level = Entity::Create("Level", &tile);
        level.SetPosition({});
        auto& renderer = level.Add<MeshRenderer>();
        renderer.mesh = std::move(mesh);
        renderer.SetSharedMaterial(material);
        renderer.castShadows = castShadows;
        return &renderer;
    };
    const std::shared_ptr<const Engine::Mesh> coarser = TerrainTile(*terrain, column, row, TileCells, 2);
    MeshRenderer* finest = addLevel(coarser, true);
    std::vector<Engine::LodGroup::Level> levels{{1.4f, {finest}}, {0.6f, {addLevel(coarser)}}};
    for (auto [step, size] : Coarse) {
        levels.push_back({size, {addLevel(TerrainTile(*terrain, column, row, TileCells, step))}});
    }
    auto& group = tile.Add<Engine::LodGroup>();
    group.SetLevels(std::move(levels));
    tiles.push_back({column, row, middle, &group, finest, coarser});
}

void LandTiles::SetLodEndDistance(float value) {
    constexpr float RadiusPerMetre = 0.14f;  // at the size of the last level but one
    lodEndDistance = value;
    for (Tile& tile : tiles) tile.group->radius = RadiusPerMetre * value;
}

void LandTiles::OnFrame() {
    const Engine::Camera* camera = Engine::Camera::Main();
    if (!camera || !terrain) return;
    Vector3 eye = camera->Owner().Position();
    eye.y = 0;
    bool made = false;
    for (Tile& tile : tiles) {
        const float distance = Distance(tile.middle, eye);
        const bool fine = tile.finest->mesh != tile.coarser;
        if (fine && distance > CoarseDistance * lodEndDistance) {
            tile.finest->mesh = tile.coarser;
        } else if (!fine && !made && distance < FineDistance * lodEndDistance) {
            // One a frame, so that none takes long.
            tile.finest->mesh = TerrainTile(*terrain, tile.column, tile.row, TileCells, 1);
            made = true;
        }
    }
}

}  // namespace Stratolance::Match
