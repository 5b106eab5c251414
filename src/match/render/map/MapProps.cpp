/*
 * Shows the props of a map, such as trees, rocks and sea stacks, and fits them to the ground as it
 * is drawn at the current level of detail. Show sorts them: large ones get their own entities with
 * several meshes, while the others are grouped into squares. OnFrame merges the props of a nearby
 * square into one mesh, rebuilds it when the ground or the props need another level of detail, and
 * removes it far away. Finished shapes are kept and shared between squares.
 */
#include "match/render/map/MapProps.h"

#include <cmath>

#include "engine/generate/MeshBuilder.h"
#include "engine/generate/ParallelRows.h"
#include "engine/render/Camera.h"
#include "match/render/terrain/ProceduralTerrainProp.h"

namespace Stratolance::Match {

using Art::PropKind, Art::PropPlace, Engine::Vector3;

const Engine::RegisterComponents<MapProps> registered;

static constexpr float SquareSide = 512;
/// Props vanish this much farther away than they appear, so that they don't flicker at the border.
static constexpr float VanishDistance = 400;
/// Distances from the camera at which props get simpler meshes: a tree is about 40 pixels tall at the first and 12 at
/// the second. ViewBorder delays the change, to avoid switching back and forth.
static constexpr float FarDistance = 320, FarthestDistance = 1000, ViewBorder = 80;

/// Makes trees as dark as the meadows of their map.
static void Darken(Engine::Mesh& tree, const Art::TerrainRecipe& recipe) {
    // Compares the meadow's green with that of the default recipe: half the green halves the
    // trees' colours. The limit of 1 keeps bright meadows from making trees brighter than their
    // own colours.
    const float share = std::min(recipe.grass.g / Art::TerrainRecipe().grass.g, 1.0f);
    for (auto& vertex : tree.vertices)
        vertex.color = PackColor((Engine::UnpackColor(vertex.color) * share).WithAlpha(1));
}

/// Returns the colour of loose stones. In deserts, they are darker than the sand that they lie on: in the red of the
/// mountains, they would look like confetti.
static Engine::Color StoneColor(const Art::TerrainRecipe& recipe) {
    const bool sandy = recipe.sandHeight > recipe.plainHeight;
    return sandy ? (recipe.sand * 0.6f).WithAlpha(1) : recipe.rock;
}

// A distance of exactly 320 is still Near. OnFrame compares views with `>`, so the values of
// PropView must grow from Near to Farthest.
static Art::PropView ViewFrom(float distance) {
    return distance > FarthestDistance ? Art::PropView::Farthest
           : distance > FarDistance    ? Art::PropView::Far
                                       : Art::PropView::Near;
}

/// Returns the segment of the terrain at a position. Empty outside the terrain.
static Engine::Bounds SegmentAt(HarroTerrainRenderer& land, Vector3 position) {
    Engine::Vector2 uv;
    int segment = -1;
    land.PropManager().UvAndSegmentFromPosition(position, uv, segment);
    return segment < 0 || size_t(segment) >= land.segmentBounds.size() ? Engine::Bounds()
                                                                       : land.segmentBounds[size_t(segment)];
}

void MapProps::Show(std::shared_ptr<const Art::Terrain> shown, HarroTerrainRenderer* below) {
    terrain = std::move(shown);
    land = below;
    rock = terrain->Recipe().rock;
    material = Engine::Material::Create("Lit");
    material->Set("_Smoothness", 0.1f);
    material->Set("_BaseColor", Engine::Color{0.8f, 0.8f, 0.8f, 1});
    stone = Engine::Material::Create("Rock");
    stone->Set("_BaseColor", Engine::Color{1.14f, 1.14f, 1.14f, 1});
    if (land && land->terrainAsset && land->terrainAsset->layers[0])
        stone->Set("_GrainMap", land->terrainAsset->layers[0]->texture);
    const std::vector<PropPlace> places = PlaceProps(*terrain);
    // Runs before ShowLarge, which then finds the meshes of sea stacks ready instead of making
    // them one after another. Needs `rock`, which is set above.
    MakeSeaStacks(places);
    std::map<std::pair<int, int>, std::vector<PropPlace>> grid;
    for (const PropPlace& place : places) {
        // Large props are always visible
        if (place.kind == PropKind::Arch || place.kind == PropKind::SeaStack) {
            ShowLarge(place);
        } else {
            // Rounds down instead of towards zero, so that squares on both sides of the origin
            // have the same size: x = -10 falls into column -1, not into column 0.
            grid[{int(std::floor(place.position.x / SquareSide)), int(std::floor(place.position.z / SquareSide))}]
                .push_back(place);
        }
    }
    for (auto& [cell, places] : grid) {
        auto square = std::make_unique<Square>();
        // Column -1 spans -512 to 0, so its middle is at (-1 + 0.5) * 512 = -256.
        square->middle = {(float(cell.first) + 0.5f) * SquareSide, 0, (float(cell.second) + 0.5f) * SquareSide};
        square->places = std::move(places);
        for (const PropPlace& place : square->places) square->highest = std::max(square->highest, place.position.y);
        // One segment stands for the whole square, so its props share a single level of detail.
        if (land) square->segment = SegmentAt(*land, square->middle);
        squares.push_back(std::move(square));
    }
}

float MapProps::Square::DistanceTo(Vector3 eye) const {
    // Distance to the nearest point of a box that has the square's sides and reaches down from its
    // highest prop. It is 0 inside and below. An eye 512 metres east of the middle and 30 metres
    // above the highest prop is 256 metres away sideways, about 258 in all.
    const Vector3 away{std::max(std::abs(eye.x - middle.x) - SquareSide / 2, 0.0f), std::max(eye.y - highest, 0.0f),
                       std::max(std::abs(eye.z - middle.z) - SquareSide / 2, 0.0f)};
    return Length(away);
}

int MapProps::QuartersOf(const Square& square, Vector3 eye) const {
    if (!land) return 0;
    const float height = land->Owner().Position().y;
    // Puts the eye at the height of the terrain, so that only its horizontal position counts.
    const float lod = land->lodSettings.BlendedLodForBounds(square.segment, {eye.x, height, eye.z}, height);
    // Counts levels of detail in quarters, so a mesh is rebuilt only after a noticeable change. A
    // level of 1.3 gives 5, and a bias of 1 makes it 9.
    return int(std::lround(lod * 4)) + land->lodSettings.propLodBias * 4;
}

void MapProps::OnFrame() {
    const Engine::Camera* camera = Engine::Camera::Main();
    if (!camera) return;
    const Vector3 eye = camera->Owner().Position(), below{eye.x, 0, eye.z};
    const Engine::Frustum frustum = camera->GetFrustum();
    for (auto& square : squares) {
        // The horizontal distance to the middle decides whether a square exists. Its detail
        // depends on `away`, the distance to its nearest point, which also counts the height.
        const float distance = Engine::Distance(square->middle, below);
        if (square->shown) Sink(*square, distance);
        if (distance > appearDistance + VanishDistance) {
            if (square->shown) square->shown->Owner().Destroy();
            continue;
        }
        const float away = square->DistanceTo(eye);
        // For example, a Near square at 350 metres would become Far, but 350 - 80 = 270 is still
        // Near, so it changes only beyond 400 metres.
        Art::PropView view = ViewFrom(away);
        // Switches to coarser meshes a little later than to finer ones, to avoid switching back and forth at the
        // border.
        if (square->shown && view > square->view) view = std::max(square->view, ViewFrom(away - ViewBorder));
        // Squares behind the camera keep their mesh, to leave time for the visible ones.
        const Engine::Bounds& ground = square->segment;
        const bool keeps = square->shown && !frustum.Touches(ground.center, Length(ground.extents));
        const int quarters = keeps ? square->shownQuarters : QuartersOf(*square, eye);
        // A shown square is rebuilt when its level or view changes. A hidden one appears only
        // within appearDistance; in the zone beyond it, existing squares stay but no new ones are
        // made.
        if (square->shown ? quarters != square->shownQuarters || view != square->view : distance < appearDistance) {
            // Both values must be stored before MakeMesh, which reads them from the square.
            square->shownQuarters = quarters;
            square->view = view;
            if (!square->shown) {
                square->shown = &Engine::Entity::Create("Props", &Owner()).Add<Engine::MeshRenderer>();
                square->shown->SetSharedMaterial(material);
            }
            square->shown->mesh = MakeMesh(*square);
            // A new entity starts at height 0, so it is lowered at once. Otherwise, the props
            // would stand at full height for a frame.
            Sink(*square, distance);
            // Builds one square per frame to keep frames short. The first call builds all.
            if (complete) return;
        }
    }
    // Not reached without a camera, so the building of all squares in range waits for the first
    // frame that has one.
    complete = true;
}

void MapProps::Sink(Square& square, float distance) const {
    constexpr float Tallest = 16, Way = 500;
    // Lets props rise out of the ground on the last 500 metres. With an appearDistance of 2000,
    // they are 16 metres down at 2000, 8 at 1750 and in place from 1500 on.
    const float sunk = Tallest * Engine::Clamp01((distance - appearDistance + Way) / Way);
    Engine::Entity& entity = square.shown->Owner();
    if (entity.LocalPosition().y != -sunk) entity.SetLocalPosition({0, -sunk, 0});
}

// Returns how far the drawn ground lies above the exact height at a place, negative if it lies
// below. Coarse levels cut off hilltops and fill valleys, so props at the exact height would float
// or be buried.
float MapProps::Rise(Vector3 place, int lod) const {
    if (!land || !land->terrainAsset) return 0;
    // The ground is drawn as squares of two triangles. Interpolates the corners of the square at this place.
    const int stride = std::max(terrain->Resolution() / land->terrainAsset->Resolution(), 1) << lod;
    // `stride` is the distance between the drawn corners in height samples and doubles with each
    // level: with 2048 samples and an asset of 512, it is 4 at level 0 and 16 at level 2.
    const float half = terrain->Recipe().size / 2, spacing = terrain->Spacing() * float(stride);
    // Samples lie in the middle of their cells, so the first one is half a spacing inside the
    // terrain's edge.
    const float x = (place.x + half - terrain->Spacing() / 2) / spacing,
                z = (place.z + half - terrain->Spacing() / 2) / spacing;
    const int column = int(std::floor(x)), row = int(std::floor(z));
    const auto at = [&](int c, int r) { return terrain->SampleHeight((column + c) * stride, (row + r) * stride); };
    const float right = x - float(column), forward = z - float(row);
    const float besides = at(0, 1), ahead = at(1, 0);
    // The diagonal runs between `ahead` and `besides`, and the sum tells on which side the place
    // lies. The three weights add up to 1: with right = 0.25 and forward = 0.5, they are 0.25 for
    // the near corner, 0.25 for `ahead` and 0.5 for `besides`.
    const float height = right + forward < 1
                             ? at(0, 0) * (1 - right - forward) + ahead * right + besides * forward
                             : at(1, 1) * (right + forward - 1) + besides * (1 - right) + ahead * (1 - forward);
    return height - terrain->HeightAt(place.x, place.z);
}

float MapProps::RiseAtQuarters(Vector3 place, int quarters) const {
    // 9 quarters are level 2 and a rest of 1, which gives the rise at level 2 plus a quarter of
    // the way to level 3.
    const int lod = quarters / 4, rest = quarters % 4;
    const float rise = Rise(place, lod);
    return rest ? rise + (Rise(place, lod + 1) - rise) * float(rest) / 4 : rise;
}

// Makes a shape on first use and returns the stored one afterwards. Trees are darkened before they
// are shared, so this happens once per shape and not once per place.
const std::shared_ptr<Engine::Mesh>& MapProps::Shape(const PropPlace& place, Art::PropView view) {
    auto& shape = shapes[{place.kind, place.shape, view}];
    if (shape) return shape;
    const Engine::Color color = place.kind == PropKind::Rock ? StoneColor(terrain->Recipe()) : rock;
    shape = MakeProp(place.kind, place.shape, color, view);
    if (place.kind == PropKind::Tree || place.kind == PropKind::Palm) Darken(*shape, terrain->Recipe());
    return shape;
}

void MapProps::MakeSeaStacks(const std::vector<PropPlace>& places) {
    // Collects pointers to map entries while adding more, so the map must not move its entries
    // when it grows.
    std::vector<decltype(shapes)::value_type*> made;
    for (const PropPlace& place : places) {
        if (place.kind != PropKind::SeaStack) continue;
        for (Art::PropView view : {Art::PropView::Near, Art::PropView::Far, Art::PropView::Farthest}) {
            made.push_back(&*shapes.try_emplace({place.kind, place.shape, view}).first);
        }
    }
    // The entries were added beforehand, because the map must not change its structure while
    // several threads use it. The threads only fill in meshes, with the same colour that Shape
    // would use.
    Engine::ParallelRows(int(made.size()), [&](int begin, int end) {
        for (auto i = size_t(begin); i < size_t(end); ++i) {
            const auto& [kind, shape, view] = made[i]->first;
            made[i]->second = MakeProp(kind, shape, rock, view);
        }
    });
}

std::shared_ptr<Engine::Mesh> MapProps::MakeMesh(const Square& square) {
    auto mesh = std::make_shared<Engine::Mesh>("Props");
    size_t vertices = 0, indices = 0;
    for (const PropPlace& place : square.places) {
        // Counts first, so that the large arrays are allocated once. This loop also makes the
        // shapes that are still missing.
        vertices += Shape(place, square.view)->vertices.size();
        indices += Shape(place, square.view)->indices.size();
    }
    mesh->vertices.reserve(vertices);
    mesh->indices.reserve(indices);
    for (const PropPlace& place : square.places) {
        const auto turn = Engine::Quaternion::AngleAxis(place.heading, Vector3::Up);
        // Props on top of sea stacks keep their height, because the ground is far below.
        const bool onGround = place.position.y < terrain->HeightAt(place.position.x, place.position.z) + 1;
        // Vertices are stored at their places on the map, not relative to the square. The entity's
        // own position is thus free for Sink, which lowers the whole square without a new mesh.
        const Vector3 foot =
            place.position + Vector3::Up * (onGround ? RiseAtQuarters(place.position, square.shownQuarters) : 0);
        Append(*mesh, *Shape(place, square.view), foot, turn, place.size);
    }
    return mesh;
}

void MapProps::ShowLarge(const PropPlace& place) {
    // Smallest size on the screen for each mesh, as a fraction of the screen's height
    constexpr std::pair<Art::PropView, float> Views[] = {
        {Art::PropView::Near, 0.25f}, {Art::PropView::Far, 0.08f}, {Art::PropView::Farthest, 0}};
    Engine::Entity& large = Engine::Entity::Create(place.kind == PropKind::Arch ? "Arch" : "Sea stack", &Owner());
    large.SetPlace(place.position, Engine::Quaternion::AngleAxis(place.heading, Vector3::Up));
    large.SetLocalScale(Vector3::One * place.size);
    std::vector<Engine::LodGroup::Level> levels;
    for (auto [view, size] : Views) {
        auto& renderer = Engine::Entity::Create("View", &large).Add<Engine::MeshRenderer>();
        renderer.mesh = Shape(place, view);
        renderer.SetSharedMaterial(stone);
        // Only the finest mesh casts shadows, so the coarser ones add no shadows of their own.
        renderer.castShadows = view == Art::PropView::Near;
        levels.push_back({size, {&renderer}});
    }
    auto& group = large.Add<Engine::LodGroup>();
    group.radius = Length(Shape(place)->bounds.extents);
    group.SetLevels(std::move(levels));
    // Only arches on a rendered terrain follow its level of detail. Sea stacks keep the position
    // set above.
    if (!land || place.kind == PropKind::SeaStack) return;
    auto& prop = large.Add<ProceduralTerrainProp>();
    prop.terrain = land;
    const float ground = terrain->HeightAt(place.position.x, place.position.z);
    // The index in the cache is the level of detail, and the last level is included: a maxLodLevel
    // of 3 gives four heights. Each is the height of the ground as drawn at that level.
    for (int lod = 0; lod <= land->lodSettings.maxLodLevel; ++lod) {
        prop.heightCache.push_back(ground + Rise(place.position, lod));
    }
}

}  // namespace Stratolance::Match
