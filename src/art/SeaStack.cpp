#include "art/SeaStack.h"

#include <algorithm>
#include <cmath>

#include "engine/generate/Noise.h"
#include "engine/generate/StableMath.h"

namespace Art {
namespace {

/// Height of the foot, which is below the sea's surface.
constexpr float StackFoot = -7;
/// Minimum number of metres after which the texture of the rock's grain repeats.
constexpr float GrainWidth = 118;

/// One upright rock of a group. Its walls lie between irregular corners, which are set back where a layer has broken
/// off.
class StackColumn {
public:
    struct Shape {
        Vector2 center;
        float radius, top;
        int corners, layers;
        uint32_t seed;
    };

    StackColumn(const Shape& shape, PropView view) : shape(shape), view(view) {
        for (int corner = 0; corner < shape.corners; ++corner) {
            const uint32_t hash = HashCell(corner, 0, shape.seed);
            const float turn = (float(corner) + 0.65f * HashFraction(hash)) / float(shape.corners) * 2 * Pi;
            ways.push_back(Vector2{Stable::Cos(turn), Stable::Sin(turn)} * Reach(HashFraction(hash, 16)));
        }
        lean = {HashFraction(shape.seed) - 0.5f, HashFraction(shape.seed, 16) - 0.5f};
    }

    void AddTo(MeshBuilder& mesh, Color rock) const {
        const std::vector<std::vector<Vector3>> rings = Rings();
        for (size_t i = 0; i + 1 < rings.size(); ++i) {
            const size_t count = rings[i].size();
            const float around = GrainWidth * std::ceil(2 * Pi * shape.radius / GrainWidth) / float(count);
            for (size_t k = 0; k < count; ++k) {
                const size_t next = (k + 1) % count;
                const auto corner = [&](size_t ring, size_t at, size_t turn) {
                    const Vector3 place = rings[ring][at];
                    return MeshBuilder::Corner{place, {around * float(turn), place.y}};
                };
                const auto a = corner(i, k, k), b = corner(i + 1, k, k), c = corner(i + 1, next, k + 1);
                AddFace(mesh, rock, a, b, c);
                AddFace(mesh, rock, a, c, corner(i, next, k + 1));
            }
        }
    }

    /// Returns the points on its top that are flat enough for trees.
    std::vector<Vector3> Tops() const {
        std::vector<Vector3> tops;
        const std::vector<std::vector<Vector3>> rings = Rings();
        const auto &edge = rings[rings.size() - 3], &inside = rings[rings.size() - 2];
        for (size_t i = 0; i < inside.size(); ++i) {
            const Vector3 out = edge[i] - inside[i];
            if (std::fabs(out.y) < 0.8f * Length(Vector2{out.x, out.z})) tops.push_back(inside[i] + out * 0.3f);
        }
        return tops;
    }

private:
    /// Returns the distance of a corner from the centre, relative to the radius. Some corners are much nearer, which
    /// gives clefts.
    static float Reach(float random) { return random < 0.25f ? 0.62f + 0.5f * random : 0.84f + 0.3f * random; }

    /// Width of a layer's top relative to its foot.
    static constexpr float Batter = 0.97f;

    std::vector<std::vector<Vector3>> Rings() const {
        // Below the sea, fallen rocks lie around the foot.
        std::vector<std::vector<Vector3>> rings{Ring(0, 1.15f + 2 / shape.radius, StackFoot)};
        if (view == PropView::Near && LayerFoot(1) > 9) {
            rings.push_back(Ring(0, 1.08f, -1));
            rings.push_back(Ring(0, 0.92f, 1.5f));
            rings.push_back(Ring(0, 1, 6));
        }
        const int stride = view == PropView::Near ? 1 : view == PropView::Far ? 2 : 4;
        for (int layer = 0; layer < shape.layers; layer += stride) {
            const int next = std::min(layer + stride, shape.layers);
            if (layer > 0) rings.push_back(Ring(layer, 1, LayerFoot(layer), layer));
            rings.push_back(Ring(layer, Batter, LayerFoot(next), next));
        }
        // Crags instead of a flat top.
        const int last = shape.layers;
        if (view == PropView::Near && last > 1) rings.push_back(Ring(last, Batter, shape.top * 1.06f, last + 1, 0.6f));
        rings.push_back(Ring(last, Batter, shape.top * 1.1f, 0, 0));
        return rings;
    }

    float LayerFoot(int layer) const {
        if (layer == 0) return 0;
        if (layer == shape.layers) return shape.top;
        const float uneven = 0.4f * (HashFraction(HashCell(layer, 1, shape.seed)) - 0.5f);
        return shape.top * (float(layer) + uneven) / float(shape.layers);
    }

    /// Returns how much of a corner is left in a layer. If nothing has broken off, each layer starts where the one
    /// below it ends.
    float Left(int corner, int layer, float share) const {
        float left = 1;
        for (int i = 1; i <= layer; ++i) {
            const uint32_t hash = HashCell(corner / 2, i + 2, shape.seed);
            const float broken = HashFraction(hash);
            left *= broken < 0.42f ? 0.94f - 0.2f * HashFraction(hash, 16) : Batter;
        }
        return left * share;
    }

    /// Returns a ring of corners. If it is the edge between two layers, `edge` is greater than 0, and its height
    /// differs from corner to corner.
    std::vector<Vector3> Ring(int layer, float share, float height, int edge = 0, float spread = 1) const {
        std::vector<Vector3> ring;
        const int between = view == PropView::Near && shape.corners > 8 ? 2 : 1;
        const int step = view == PropView::Farthest ? 2 : 1;
        for (int i = 0; i < shape.corners * between; i += step) {
            const int corner = i / between, next = (corner + 1) % shape.corners;
            const float there = float(i % between) / float(between);
            const Vector2 way = (ways[size_t(corner)] + (ways[size_t(next)] - ways[size_t(corner)]) * there) * spread;
            const float left = LerpUnclamped(Left(corner, layer, share), Left(next, layer, share), there);
            // The higher a layer, the more it is tilted.
            const float up = std::max(height, 0.0f) / shape.top;
            Vector2 foot = shape.center + (way + lean * (0.5f * up)) * shape.radius;
            const Vector3 whole{foot.x, height, foot.y};
            const float rough = Noise(whole / (0.7f * shape.radius), shape.seed + 1) +
                                0.5f * Noise(whole / (0.25f * shape.radius), shape.seed + 2);
            foot += way * ((left * (1 + 0.25f * rough) - 1) * shape.radius);
            Vector3 place{foot.x, height + (1.4f * up * Dot(way, lean) + 0.16f * rough) * up * shape.radius, foot.y};
            if (edge > 0) {
                const float uneven = HashFraction(HashCell((i + 1) / between / 2, edge, shape.seed + 5)) - 0.5f;
                place.y += 0.5f * uneven * shape.top / float(shape.layers);
            }
            ring.push_back(place);
        }
        return ring;
    }

    void AddFace(MeshBuilder& mesh, Color rock, MeshBuilder::Corner a, MeshBuilder::Corner b,
                 MeshBuilder::Corner c) const {
        const Vector3 middle = (a.position + b.position + c.position) / 3,
                      out = Cross(b.position - a.position, c.position - a.position);
        const float steep = out.y / std::max(Length(out), 1e-6f);
        const float tone = 1 + 0.1f * Noise(middle / 21, shape.seed + 3);
        // Green in patches, because a ledge with an evenly green edge would look artificial.
        const float green = Stable::SmoothStep(0.62f, 0.8f, steep + 0.15f * Noise(middle / 9, shape.seed + 4)) *
                            Stable::SmoothStep(12, 22, middle.y) *
                            Stable::SmoothStep(-0.45f, 0.3f, Noise(middle / 4, shape.seed + 6));
        mesh.SetColor(Lerp(rock * tone, Color::Rgb(0x6C7F45) * tone, green));
        mesh.Triangle(a, b, c);
    }

    Shape shape;
    PropView view;
    /// Directions to the corners, relative to the radius.
    std::vector<Vector2> ways;
    Vector2 lean;
};

/// Returns all rocks of a group, the largest first.
std::vector<StackColumn> ColumnsOf(uint32_t shape, PropView view) {
    std::vector<StackColumn> columns;
    const float radius = 100 * SeaStack::RadiusPerHeight(shape);
    const uint32_t seed = HashBits(shape + 17);
    const auto add = [&](int number, float away, float wide, float high, int corners, int layers) {
        const uint32_t hash = HashCell(number, 9, seed);
        const float turn = HashFraction(hash) * 2 * Pi;
        const Vector2 center = Vector2{Stable::Cos(turn), Stable::Sin(turn)} * (away * radius);
        columns.push_back(StackColumn({center, wide, high, corners, layers, HashBits(hash)}, view));
    };
    add(0, 0.1f, radius * 0.92f, 88, 10, 7);
    const auto between = [&](int number, float low, float high) {
        return low + (high - low) * HashFraction(HashCell(number, 10, seed));
    };
    const int beside = 1 + int(seed % 3);
    for (int i = 1; i <= beside; ++i) {
        add(i, between(i, 0.6f, 0.95f), radius * between(i + 10, 0.28f, 0.55f), between(i + 20, 25, 75), 7, 5);
    }
    if (view == PropView::Farthest) return columns;
    for (int i = 4; i < 6; ++i) {
        add(i, between(i, 1.1f, 1.35f), radius * between(i + 10, 0.08f, 0.2f), between(i + 20, 8, 34), 6, 3);
    }
    for (int i = 6; i < (view == PropView::Near ? 17 : 10); ++i) {
        add(i, between(i, 0.95f, 1.3f), between(i + 20, 1.5f, 6), between(i + 40, 0.5f, 4), 5, 1);
    }
    return columns;
}

}  // namespace

void AddSeaStack(MeshBuilder& mesh, uint32_t shape, Color rock, PropView view) {
    for (const StackColumn& column : ColumnsOf(shape, view)) column.AddTo(mesh, rock);
}

std::vector<Vector3> SeaStackTops(uint32_t shape) {
    return ColumnsOf(shape, PropView::Near)[0].Tops();
}

}  // namespace Art
