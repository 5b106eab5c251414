/*
 * Keeps track of what a world can draw and decides which of it a camera should draw. Enabled
 * renderers register themselves in their world's RenderScene, and each remembers its index there
 * so that it can leave quickly. Bounding spheres serve the test against a camera's view, and
 * LodGroup picks one level by size on the screen. A group writes itself and a mask of levels into
 * its renderers, which LevelShows reads later, so the levels must be changed through SetLevels.
 */
#include "engine/render/Renderer.h"

#include "engine/render/Camera.h"
#include "engine/render/RenderScene.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
WorldLocal<RenderScene> scenes;
const RegisterComponents<MeshRenderer, LodGroup> registered;

// The axes' lengths are the scales along x, y and z. Taking the largest keeps a sphere big enough
// under uneven scaling: scales of 1, 2 and 3 give 3. Comparing squares needs only one root.
float LargestScale(const Matrix4& place) {
    return std::sqrt(
        std::max({LengthSquared(place.Axis(0)), LengthSquared(place.Axis(1)), LengthSquared(place.Axis(2))}));
}
}  // namespace

RenderScene& RenderScene::Of(World& world) {
    return scenes.Get(world);
}
RenderScene& RenderScene::Current() {
    return *scenes;
}

void RenderScene::Add(Renderer& renderer) {
    if (renderer.place >= 0) return;
    renderer.place = int(renderers.size());
    renderers.push_back(&renderer);
}

// Moves the last renderer into the gap, which avoids shifting the others but changes their order.
// Removing index 1 of four puts the renderer from index 3 there. If the renderer is itself the
// last, it is moved onto itself, so its place must be reset at the end.
void RenderScene::Remove(Renderer& renderer) {
    if (renderer.place < 0) return;
    renderers.back()->place = renderer.place;
    renderers[size_t(renderer.place)] = renderers.back();
    renderers.pop_back();
    renderer.place = -1;
}

// Renderer

void Renderer::OnEnable() {
    RenderScene::Of(GetWorld()).Add(*this);
}
void Renderer::OnDisable() {
    RenderScene::Of(GetWorld()).Remove(*this);
}

std::shared_ptr<Material> Renderer::SharedMaterial(int slot) const {
    return slot >= 0 && slot < MaterialCount() ? materials[size_t(slot)] : nullptr;
}

void Renderer::SetSharedMaterial(std::shared_ptr<Material> material, int slot) {
    // Slots skipped by growing stay null: setting slot 3 of a renderer with one material leaves 1
    // and 2 empty.
    if (slot >= MaterialCount()) materials.resize(size_t(slot) + 1);
    materials[size_t(slot)] = std::move(material);
    // The new material may be shared with others, so the next OwnMaterial has to copy it again.
    if (slot < 32) owned &= ~(1u << slot);
}

void Renderer::SetSharedMaterials(std::vector<std::shared_ptr<Material>> value) {
    materials = std::move(value);
    owned = 0;
}

Material& Renderer::OwnMaterial(int slot) {
    std::shared_ptr<Material> material = SharedMaterial(slot);
    if (!material) throw std::logic_error(Owner().Path() + " has no material to make its own");
    if (!(owned >> slot & 1)) {
        // The copy replaces the shared material in this slot alone; other renderers keep the
        // original.
        materials[size_t(slot)] = std::make_shared<Material>(*material);
        owned |= 1u << slot;
    }
    return *materials[size_t(slot)];
}

bool Renderer::Visible() const {
    return place >= 0 && seenInFrame >= 0 && seenInFrame == RenderScene::Of(GetWorld()).frame;
}

void Renderer::Sphere(Vector3& center, float& radius) {
    const Mesh* mesh = GetMesh();
    const Matrix4& at = Place();
    center = mesh ? TransformPoint(at, mesh->bounds.center) : at.Position();
    // The extents reach from the box's center to a corner, so their length is the radius around
    // it. Extents of (1, 2, 2) have length 3, and a largest scale of 2 makes that 6.
    radius = mesh ? Length(mesh->bounds.extents) * LargestScale(at) : 0;
}

void Renderer::Describe(Fields& fields) {
    fields("materials", materials)("block", block)("castShadows", castShadows)("receiveShadows", receiveShadows)(
        "sortingOrder", sortingOrder);
}

void MeshRenderer::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields("mesh", mesh);
}

void MeshRenderer::Sphere(Vector3& resultCenter, float& resultRadius) {
    uint32_t version = Owner().PlaceVersion();
    // Measures again only if the entity moved, another mesh was set or the same mesh changed its
    // content. `measured` is just compared, never followed, so it may outlive its mesh.
    if (version != placeVersion || measured != mesh.get() || (mesh && meshVersion != mesh->Version())) {
        Renderer::Sphere(center, radius);
        placeVersion = version;
        measured = mesh.get();
        meshVersion = mesh ? mesh->Version() : 0;
    }
    resultCenter = center;
    resultRadius = radius;
}

// Levels of detail

void LodGroup::SetLevels(std::vector<Level> value) {
    // Must run while `levels` still holds the old renderers; they would otherwise stay tied to
    // this group.
    OnDestroy();
    levels = std::move(value);
    OnCreate();
}

void LodGroup::OnCreate() {
    for (size_t i = 0; i < levels.size(); ++i) {
        for (auto& renderer : levels[i].renderers) {
            if (!renderer) continue;
            renderer->group = this;
            // A renderer can serve several levels: one listed in levels 0 and 2 gets the mask
            // 0b101.
            renderer->levels |= 1u << i;
        }
    }
}

void LodGroup::OnDestroy() {
    for (auto& level : levels) {
        for (auto& renderer : level.renderers) {
            if (!renderer) continue;
            renderer->group = nullptr;
            renderer->levels = 0;
        }
    }
}

int LodGroup::LevelFor(const Camera& camera) const {
    const Matrix4& place = Owner().LocalToWorld();
    Matrix4 projection = camera.Projection();
    // Height on the screen. With perspective, it shrinks with the distance.
    float size = radius * LargestScale(place) * projection.m[5];
    // An element of 0 here marks a perspective projection. With radius 2, scale 1, m[5] = 1.5 and
    // distance 10, the size is 0.3. The lower limit avoids a division by zero when the camera is
    // at the object.
    if (projection.m[15] == 0) size /= std::max(Length(TransformPoint(camera.View(), place.Position())), 1e-3f);
    // The first level that fits wins, so sizes must descend. With limits 0.5 and 0.2, a size of
    // 0.3 selects level 1.
    for (size_t i = 0; i < levels.size(); ++i) {
        if (size >= levels[i].size) return int(i);
    }
    return -1;
}

void LodGroup::Describe(Fields& fields) {
    fields("radius", radius)("levels", levels)("coarseShadows", coarseShadows);
}

bool RenderScene::LevelShows(const Renderer& renderer, const Camera& camera, bool asShadow) {
    LodGroup* group = renderer.group.Get();
    if (!group) return true;
    int level = group->LevelFor(camera);
    // Of three levels, 0 becomes 1, while 2 stays 2 as the last. An object too small to be drawn
    // keeps -1 and casts no shadow either.
    if (asShadow && level >= 0 && group->coarseShadows) level = std::min(level + 1, int(group->Levels().size()) - 1);
    return level >= 0 && (renderer.levels >> level & 1);
}

void VisibilityQuery::Find(const Camera& camera, std::vector<int>& visible) const {
    visible.clear();
    Frustum frustum = camera.GetFrustum();
    for (size_t i = 0; i < spheres.size(); ++i) {
        if (frustum.Touches(spheres[i].center, spheres[i].radius)) visible.push_back(int(i));
    }
}

void LodGroup::Level::Describe(Fields& fields) {
    fields("size", size)("renderers", renderers);
}

}  // namespace Engine
