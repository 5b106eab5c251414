/*
 * Builds one mesh that holds the lights scattered over the parent's mesh. CreateLights first fills
 * areas with a running total, then lets BestPoint choose a place for each light among the
 * candidates of AnySpot, and appends it with AddLight. The order matters: AnySpot needs the
 * finished table, and BestPoint compares with the points stored so far. Both lists are emptied at
 * the end, when the mesh has gone to the entity's own renderer and a random pattern to the shader
 * globals.
 */
#include "match/render/aircraft/BlinkLights.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/base/Picture.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

using Engine::Mesh;
using Engine::Vector3;

const Engine::RegisterComponents<BlinkLights> registered;

namespace {

/// Returns the corners of a triangle. triangle is its number in the index list.
std::array<Vector3, 3> CornersOf(const Mesh& mesh, size_t triangle, Vector3 scale) {
    std::array<Vector3, 3> corners;
    for (size_t i = 0; i < 3; ++i) {
        const Vector3 p = mesh.vertices[mesh.indices[triangle * 3 + i]].position;
        corners[i] = {p.x * scale.x, p.y * scale.y, p.z * scale.z};
    }
    return corners;
}

}  // namespace

void BlinkLights::Describe(Engine::Fields& fields) {
    fields("numLights", numLights)("offset", offset)("blinkGroups", blinkGroups)("colors", colors)("samples", samples);
}

void BlinkLights::CreateLights() {
    constexpr size_t PatternLength = 64;  // the shader uses the same length
    // Makes this entity's space equal to the parent's, because the lights are computed in the
    // coordinates of the parent's mesh.
    Owner().SetLocalPosition({});
    Owner().SetLocalRotation({});
    Owner().SetLocalScale(Vector3::One);
    const Engine::Entity* parent = Owner().Parent();
    const auto* surface = parent ? parent->Get<Engine::MeshRenderer>() : nullptr;
    // Without a parent mesh or colours, the renderer keeps the mesh it had before.
    if (!surface || !surface->mesh || surface->mesh->indices.empty() || colors.empty()) return;
    const Mesh& mesh = *surface->mesh;
    // Areas, distances and the offset are measured with this scale applied, so a stretched parent
    // doesn't distort them.
    const Vector3 scale = parent->LocalScale();
    Engine::Random& random = GetWorld().Randoms();

    float totalArea = 0;
    for (size_t i = 0; i < mesh.indices.size() / 3; ++i) {
        const auto [a, b, c] = CornersOf(mesh, i, scale);
        totalArea += Length(Cross(b - a, c - a)) / 2;
        // Triangles with areas 2, 1 and 3 give the totals 2, 3 and 6.
        areas.push_back(totalArea);
    }
    auto lights = std::make_shared<Mesh>("Lights");
    for (int i = 0; i < numLights; ++i) {
        const Spot spot = BestPoint(mesh, scale, random);
        points.push_back(spot.position + spot.normal * offset);
        const Vector3 place = points.back();
        // Divides the scale out again, because the parent's transform applies it when the lights
        // are drawn. No component of the scale may be 0.
        AddLight(*lights, {place.x / scale.x, place.y / scale.y, place.z / scale.z}, random);
    }
    lights->ComputeBounds();
    Get<Engine::MeshRenderer>()->mesh = std::move(lights);
    areas = {};
    points = {};

    std::array<float, PatternLength> pattern;
    // The upper limit is exclusive, so about one entry in four is lit.
    for (float& lit : pattern) lit = float(random.Range(0, 4) == 3);
    Engine::GraphicsDevice::Of(GetWorld()).Globals().SetArray("_BlinkPattern", pattern);
}

BlinkLights::Spot BlinkLights::AnySpot(const Mesh& mesh, Vector3 scale, Engine::Random& random) const {
    constexpr float Flat = 1e-5f;
    // Finds the first total that isn't below the draw, so large triangles are hit more often. With
    // totals 2, 3 and 6, a draw of 2.5 selects triangle 1.
    const auto found = std::lower_bound(areas.begin(), areas.end(), random.Range(0.0f, areas.back()));
    const size_t triangle = std::min(size_t(found - areas.begin()), areas.size() - 1);
    const auto [a, b, c] = CornersOf(mesh, triangle, scale);
    // The root keeps the points from crowding at corner a: a quarter of the area lies in the half
    // nearest to a, and a draw of 0.25 gives v = 0.5.
    const float u = random.Value(), v = std::sqrt(random.Value());
    const Vector3 normal = Cross(b - a, c - a);
    const float length = Length(normal);
    // A triangle without area gets a zero normal instead of a division by zero, so its light stays
    // on the surface.
    return {a * (1 - v) + (b * (1 - u) + c * u) * v, length > Flat ? normal / length : Vector3()};
}

BlinkLights::Spot BlinkLights::BestPoint(const Mesh& mesh, Vector3 scale, Engine::Random& random) const {
    Spot best;
    // Below any distance, so the first candidate is accepted. For the first light nearest stays
    // infinite, and later candidates can't replace it.
    float farthest = -1;
    for (int i = 0; i < std::max(samples, 1); ++i) {
        const Spot spot = AnySpot(mesh, scale, random);
        float nearest = INFINITY;
        for (Vector3 point : points) nearest = std::min(nearest, Distance(point, spot.position));
        if (nearest > farthest) farthest = nearest, best = spot;
    }
    return best;
}

/// Adds four vertices at one point, which the shader moves apart. Their alpha encodes the light's blink group and
/// colour.
void BlinkLights::AddLight(Mesh& lights, Vector3 position, Engine::Random& random) const {
    const auto first = uint32_t(lights.vertices.size());
    const int color = random.Range(0, int(colors.size()));
    const float group = float(Engine::RoundHalfEven(double(random.Value() * float(blinkGroups))));
    const float groups = float(std::max(blinkGroups, 1));
    // The whole part before the division is the group, the fraction the colour. With 2 groups and
    // 4 colours, group 1 and colour 2 give (1 + 0.5) / 2 = 0.75.
    const float code = (group + float(color) / float(colors.size())) / groups;
    for (Engine::Vector2 uv : {Engine::Vector2{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
        lights.vertices.push_back({position, Vector3::Up, uv, PackColor(colors[size_t(color)].WithAlpha(code))});
    }
    // Two triangles that share the diagonal between corners 0 and 3.
    for (uint32_t corner : {3, 0, 2, 3, 1, 0}) lights.indices.push_back(first + corner);
}

}  // namespace Stratolance::Match
