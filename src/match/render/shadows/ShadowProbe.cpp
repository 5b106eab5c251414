/*
 * Renders a depth map of the shadow casters as seen from the sun and hands it to shaders through
 * globals. OnEnable registers three callbacks for one command list: the first fits an orthographic
 * camera to the entity's box and selects a temporary target, the second records the draws, and the
 * third runs the list and copies the result into shadowMap. They depend on that order, because the
 * draws need the target and the last step uses the camera matrices stored by the first.
 */
#include "match/render/shadows/ShadowProbe.h"

#include <algorithm>
#include <array>

#include "engine/base/Log.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Renderer.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

using Engine::CommandList, Engine::Matrix4, Engine::ShaderName, Engine::Vector3, Engine::Vector4;

// Being const, this has internal linkage, so other files in the namespace can define the same
// name.
const Engine::RegisterComponents<ShadowProbe> registered;
static const ShaderName ProbeTexture = "_ShadowProbeTexture";

/// Returns zero if the vector has almost no length.
static Vector3 NormalizedOrZero(Vector3 v) {
    return Length(v) > 1e-5f ? Normalized(v) : Vector3{};
}

// Flattens the box's corners along the direction and aligns the result with an edge of their
// outline. Bits 0, 1 and 2 of a corner's index choose the sides in x, y and z, so corner 5 is
// (0.5, -0.5, 0.5). For an unrotated unit cube and direction (0, -1, 0), nearest is 2 and farthest
// is 0. The last edge left, from 5 to 1, gives half = (0.5, 0.5, 0.5).
ShadowProbe::Transformation ShadowProbe::GetBestFitDirectionAlignedBox(const Matrix4& box, Vector3 direction) {
    direction = NormalizedOrZero(direction);
    const Vector3 center = box.Position();
    std::array<Vector3, 8> verts;
    std::array<float, 8> distances;
    for (int i = 0; i < 8; ++i) {
        const Vector3 corner{i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f};
        const Vector3 place = TransformPoint(box, corner) - center;
        distances[size_t(i)] = Dot(direction, place);
        // Projected onto the plane through the centre that faces the light
        verts[size_t(i)] = place - direction * distances[size_t(i)];
    }
    const auto nearest = size_t(std::min_element(distances.begin(), distances.end()) - distances.begin());
    const auto farthest = size_t(std::max_element(distances.begin(), distances.end()) - distances.begin());

    // Distances are relative to the centre, so that of the farthest corner is half the depth.
    Vector3 up, half{0, 0, std::abs(distances[farthest])};
    // Entry j is a corner that shares an edge with corner j. Each edge that isn't skipped
    // overwrites the result of the one before.
    constexpr std::array<size_t, 6> EdgePairVert{1, 3, 0, 7, 5, 1};
    for (size_t j = 0; j < EdgePairVert.size(); ++j) {
        const size_t k = EdgePairVert[j];
        // Seen from the light, the edges at the nearest and farthest corners are inside the outline.
        if (j == nearest || j == farthest || k == nearest || k == farthest) continue;
        const Vector3 edge = verts[k] - verts[j];
        Vector3 foot = verts[j];
        // Moves foot to the point on the edge's line closest to the centre. An edge parallel to
        // the light shrinks to a point, and the test avoids dividing by its zero length.
        if (const float square = Dot(edge, edge); square > 0) foot = foot - edge * (Dot(foot, edge) / square);
        half.x = Length(foot);
        up = NormalizedOrZero(edge);
        float highest = Dot(up, verts[0]);
        for (Vector3 corner : verts) highest = std::max(highest, Dot(up, corner));
        half.y = std::abs(highest);
    }
    return {center, Engine::Quaternion::LookRotation(direction, up), half};
}

void ShadowProbe::Describe(Engine::Fields& fields) {
    fields("sun", sun)("cullingMask", cullingMask)("bias", bias)("normalBias", normalBias);
    fields("resolution", resolution)("automaticUpdate", automaticUpdate);
}

void ShadowProbe::OnEnable() {
    Engine::Log(Engine::LogLevel::Info, "Shadow probe register");
    // The callbacks hold a plain pointer to this component, so the registration must not outlive
    // it.
    registration = CommandBufferService::Register(
        StaticShadows, {.initialize = [this](auto&, CommandList& list) { PrepareShadowBuffer(list); },
                        .load = [this](auto&, CommandList& list) { CollectPassOneShot(list); },
                        .render = [this](auto&, CommandList& list) { RenderShadowBuffer(list); }});
}

void ShadowProbe::OnDisable() {
    Engine::Log(Engine::LogLevel::Info, "Shadow probe unregister");
    // Goes first, because a callback that ran after the map is dropped would create and publish
    // another.
    registration = {};
    if (!shadowMap) return;
    shadowMap = nullptr;
    // Without a shadow map, shaders treat everything as lit.
    Engine::GraphicsDevice::Current().Globals().Set(ProbeTexture, shadowMap);
}

void ShadowProbe::UpdateShadowProbe() {
    // The flag is up only during the call and lets RenderShadowBuffer draw even if automaticUpdate
    // is false.
    explicitUpdate = true;
    CommandBufferService::Update(StaticShadows);
    explicitUpdate = false;
}

void ShadowProbe::PrepareShadowBuffer(CommandList& list) {
    static const ShaderName Drawn = "_ShadowProbeDrawn", MainLightPosition = "_MainLightPosition",
                            LightDirection = "_LightDirection", ShadowBias = "_ShadowBias";
    // SetResolution allows 3 to 12, which gives sides from 8 to 4096 pixels.
    const int side = 1 << resolution;
    Engine::TextureOptions options;
    options.width = options.height = side;
    options.format = Engine::TextureFormat::Depth32F;
    options.target = true;
    if (!shadowMap || shadowMap->Width() != side) shadowMap = Engine::Texture::Create(options);
    const Vector3 direction = sun ? sun->Owner().Forward() : Owner().Forward();
    const auto [position, rotation, half] = GetBestFitDirectionAlignedBox(Owner().LocalToWorld(), direction);
    // The pose has no scale because the projection takes the box's half sizes. The camera sits in
    // the middle of the box, so the depth range also starts behind it.
    shadowCameraView = Inverse(Matrix4::Transform(position, rotation, Vector3::One));
    shadowCameraProjection = Matrix4::Orthographic(-half.x, half.x, -half.y, half.y, -half.z, half.z);

    const Vector3 towards = -NormalizedOrZero(direction);
    const Vector4 light{towards.x, towards.y, towards.z, 0};
    list.SetMatrices(shadowCameraView, shadowCameraProjection);
    list.GetTransient(Drawn, options);
    list.SetTarget(Drawn);
    list.SetGlobal(MainLightPosition, light);
    list.SetGlobal(LightDirection, light);
    list.SetGlobal(ShadowBias, Vector4{bias, normalBias, 0, 0});
    list.ClearTarget({}, 1.0f);
}

void ShadowProbe::CollectPassOneShot(CommandList& list) const {
    static const ShaderName ShadowCaster = "ShadowCaster";
    for (Engine::MeshRenderer* renderer : GetWorld().FindAll<Engine::MeshRenderer>()) {
        if (!renderer->IsActiveAndEnabled() || !renderer->castShadows || !renderer->mesh) continue;
        // Tests the bit of the object's layer: a mask of 5 accepts layers 0 and 2 but not 1.
        if (!(cullingMask >> renderer->Owner().Layer() & 1)) continue;
        for (int slot = 0; slot < renderer->MaterialCount(); ++slot) {
            const auto material = renderer->SharedMaterial(slot);
            const int pass = material ? material->FindPass(ShadowCaster) : -1;
            // Materials beyond the last mesh part draw that part again: three materials on two
            // parts draw parts 0, 1 and 1.
            if (pass >= 0) list.Draw(*renderer, material, std::min(slot, renderer->mesh->PartCount() - 1), pass);
        }
    }
}

void ShadowProbe::RenderShadowBuffer(const CommandList& list) {
    static const ShaderName Drawn = "_ShadowProbeDrawn", ProbeProjection = "_shadowProbeProjection",
                            PixelOffset = "_shadowProbePixelOffset";
    // When a map is unloaded, its objects leave the list one by one. Don't draw the shadows for each of them.
    if (Owner().IsEnding() || !sun || !(automaticUpdate || explicitUpdate)) return;
    // The list is only recorded until here, so returning above leaves the previous map and its
    // matrix in use.
    list.Run();
    auto globals = CommandList::Take("Shadow probe");
    // Samples a copy, because the software driver stalls in each frame that reads a texture into which many triangles
    // were drawn.
    globals->Blit(Drawn, shadowMap);
    // Must follow the copy, which still reads this texture.
    globals->ReleaseTransient(Drawn);
    globals->SetGlobal(ProbeProjection, shadowCameraProjection * shadowCameraView);
    globals->SetGlobal(ProbeTexture, shadowMap);
    // Half a pixel in texture coordinates, 1/2048 for resolution 10.
    globals->SetGlobal(PixelOffset, 1 / (2 * float(1 << resolution)));
    globals->Run();
}

}  // namespace Stratolance::Match
