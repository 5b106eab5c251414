/*
 * Decides where a map's scenery stands and builds the meshes for it. PlaceProps reads the terrain
 * and its recipe and returns kinds, shape numbers, positions, turns and scales; MakeProp turns one
 * kind and shape number into a mesh at one of three levels of detail. The two share nothing but
 * those numbers. All variety comes from hashes and noise of seeds, so the same input gives the
 * same scenery again. The plant and rock builders are put together from a few basic solids, stand
 * at the origin with y upwards, and mostly start below zero so that uneven ground leaves no gap.
 */
#include "art/Props.h"

#include <algorithm>
#include <cmath>

#include "art/SeaStack.h"
#include "engine/generate/Noise.h"
#include "engine/generate/StableMath.h"

namespace Art {

using Stable::SmoothStep;

// Sea stacks come first, with the trees on their tops, then the recipe's rules in order. A rule
// drops one candidate into each cell of a grid and discards those that fail its tests, so its
// spacing is an upper limit on density, not a promise.
std::vector<PropPlace> PlaceProps(const Terrain& terrain) {
    std::vector<PropPlace> places;
    const TerrainRecipe& recipe = terrain.Recipe();
    for (const SeaStack& stack : FindSeaStacks(recipe)) {
        const Vector3 foot{stack.place.x, 0, stack.place.y};
        // Stack models count as 100 high, so a stack of 150 gets scale 1.5. The tops come in model
        // units and need the same factor to meet the scaled rock.
        const float size = stack.height / 100;
        places.push_back({PropKind::SeaStack, int(stack.shape), foot, 0, size});
        for (Vector3 top : SeaStackTops(stack.shape)) {
            const uint32_t hash = HashBits(uint32_t(places.size()));
            if (HashFraction(hash) > 0.6f) continue;
            places.push_back({hash & 1 ? PropKind::Pine : PropKind::Tree, int(hash % PropPlace::PropShapes),
                              foot + top * size, HashFraction(hash, 4) * 360, 0.5f + 0.4f * HashFraction(hash, 12)});
        }
    }
    for (size_t rule = 0; rule < recipe.props.size(); ++rule) {
        const PropRule& r = recipe.props[rule];
        // The rule's index goes into the seed, so two rules with equal spacing don't put their
        // props on the same spots. Reordering the rules therefore moves props.
        uint32_t seed = HashBits(recipe.seed * 31 + uint32_t(rule));
        // The lower limit of 10 prevents a division by zero and a huge grid. A size of 1000 with
        // spacing 30 gives 33 cells a side, each about 30.3 wide. Spacing beyond the map's size
        // gives 0 cells, and the rule places nothing.
        int side = int(recipe.size / std::max(r.spacing, 10.0f));
        for (int row = 0; row < side; ++row) {
            for (int column = 0; column < side; ++column) {
                uint32_t hash = HashCell(column, row, seed);
                // Picks a random point in the cell, then shifts the grid so that the map's centre
                // is the origin. With size 1000 and 10 cells a side, column 0 and fraction 0.5
                // give 50 - 500 = -450.
                Vector2 p = Vector2{float(column) + HashFraction(hash), float(row) + HashFraction(hash, 16)} *
                                (recipe.size / float(side)) -
                            Vector2{recipe.size, recipe.size} / 2;
                float height = terrain.HeightAt(p.x, p.y);
                if (height < r.lowest || height > r.highest) continue;
                Vector3 normal = terrain.NormalAt(p.x, p.y);
                // The root is the sine of the slope and normal.y its cosine, so this compares the
                // tangent with the limit: 1 means 45 degrees. Multiplying instead of dividing
                // copes with a vertical face, and the min keeps rounding from putting a negative
                // number under the root.
                if (std::sqrt(1 - std::min(normal.y * normal.y, 1.0f)) > r.steepest * normal.y) continue;
                // Slow noise makes groves and clearings. Grouping 0 rejects only noise below
                // -0.75, while grouping 1 rejects all below 0.45 and leaves scattered patches.
                if (Noise(p / 420, seed) < r.grouping * 1.2f - 0.75f) continue;
                // enough of it must rise above the sea
                if (r.kind == PropKind::Arch) height = std::max(height, -20.0f);
                // Hashing again keeps shape, turn and size independent of the position in the
                // cell, which used the bits of the first hash.
                uint32_t more = HashBits(hash);
                places.push_back({r.kind,
                                  int(more % PropPlace::PropShapes),
                                  {p.x, height, p.y},
                                  HashFraction(more, 4) * 360,
                                  r.size.x + (r.size.y - r.size.x) * HashFraction(more, 12)});
            }
        }
    }
    return places;
}

namespace {

/// Adds a lump: an octahedron whose faces are split and pushed outwards by different amounts.
void Lump(MeshBuilder& b, Vector3 center, Vector3 size, int splits, float rough, uint32_t seed) {
    // The push depends on the direction alone, so faces that share a corner move it to the same
    // point and no cracks open.
    auto place = [&](Vector3 direction) {
        Vector3 d = Normalized(direction);
        return center + Scale(d, size) * (1 + rough * Noise(d * 1.7f, seed) + rough * 0.5f * Noise(d * 4, seed + 1));
    };
    // Each level cuts a triangle into four with the same winding and puts the new corners back on
    // the unit sphere. No splits give 8 triangles for the whole lump, one gives 32 and two give
    // 128. The lambda takes itself as an argument because it can't refer to its own name.
    auto split = [&](auto& self, Vector3 a, Vector3 c, Vector3 d, int left) -> void {
        if (left == 0) return b.Triangle(place(a), place(c), place(d));
        Vector3 ac = Normalized(a + c), cd = Normalized(c + d), da = Normalized(d + a);
        self(self, a, ac, da, left - 1);
        self(self, ac, c, cd, left - 1);
        self(self, da, cd, d, left - 1);
        self(self, ac, cd, da, left - 1);
    };
    // The three bits of the corner choose the signs of the axes, one face for each octant.
    for (int corner = 0; corner < 8; ++corner) {
        Vector3 x{corner & 1 ? -1.0f : 1.0f, 0, 0}, y{0, corner & 2 ? -1.0f : 1.0f, 0},
            z{0, 0, corner & 4 ? -1.0f : 1.0f};
        // Mirroring one axis reverses the winding, so an odd number of mirrored axes needs two
        // corners swapped to keep the face turned outwards. Corner 1 mirrors x and is swapped;
        // corner 3 mirrors x and y and is not.
        bool turned = ((corner & 1) + (corner >> 1 & 1) + (corner >> 2 & 1)) % 2;
        turned ? split(split, x, z, y, splits) : split(split, x, y, z, splits);
    }
}

/// Adds a round stick through several points with different radii, from bottom to top. Its ends are open, except for
/// the upper one if `closed` is set: most are hidden in leaves or too thin to see.
void Stick(MeshBuilder& b, std::initializer_list<std::pair<Vector3, float>> way, int sides = 6, bool closed = false) {
    std::vector<std::vector<Vector3>> rings;
    for (auto [at, radius] : way) {
        std::vector<Vector3> ring;
        for (int i = 0; i < sides; ++i) {
            float turn = float(i) / float(sides) * 2 * Pi;
            // Rings stay level even where the stick leans, and each starts at the same angle, so
            // their corners line up from ring to ring.
            ring.push_back(at + Vector3{Stable::Cos(turn), 0, Stable::Sin(turn)} * radius);
        }
        rings.push_back(std::move(ring));
    }
    b.Loft(rings, false, closed);
}

/// Adds an upright cone that is open at the bottom.
void Cone(MeshBuilder& b, Vector3 foot, float radius, float height, int sides) {
    auto at = [&](int i) {
        // The remainder makes the corner after the last one exactly the first, so the cone closes
        // without a rounding gap.
        float turn = float(i % sides) / float(sides) * 2 * Pi;
        return foot + Vector3{Stable::Cos(turn), 0, Stable::Sin(turn)} * radius;
    };
    for (int i = 0; i < sides; ++i) b.Triangle(at(i + 1), at(i), foot + Vector3{0, height, 0});
}

/// Adds a lump with few faces that looks round even from above.
void Crown(MeshBuilder& b, Vector3 center, float radius, float height, int sides, uint32_t seed) {
    auto at = [&](int i) {
        // Hashing the wrapped corner gives both neighbouring faces, above and below, the same
        // uneven reach of 0.94 to 1.18 times the radius.
        const int corner = i % sides;
        const float turn = (float(corner) + HashFraction(seed)) / float(sides) * 2 * Pi,
                    reach = radius * (0.94f + 0.24f * HashFraction(HashCell(corner, 7, seed)));
        return center + Vector3{Stable::Cos(turn) * reach, 0, Stable::Sin(turn) * reach};
    };
    // Two pyramids share one rim, so the crown is twice `height` tall.
    for (int i = 0; i < sides; ++i) {
        b.Triangle(at(i + 1), at(i), center + Vector3{0, height, 0});
        b.Triangle(at(i), at(i + 1), center - Vector3{0, height, 0});
    }
}

void Palm(MeshBuilder& b, uint32_t seed, PropView view) {
    const bool far = view != PropView::Near;
    // The lean of 2 to 6 comes from the seed and not from the view, so the crown stays in place
    // when the level of detail changes.
    float lean = 2 + 4 * HashFraction(seed);
    Vector3 crown{lean, 21, 0};
    b.SetColor(Color::Rgb(0x8B7355));
    if (view == PropView::Farthest) {
        Stick(b, {{{0, -1, 0}, 0.9f}, {crown, 0.4f}}, 3);
        // Halfway between the two greens is the average of the leaf colours used closer up.
        b.SetColor(Lerp(Color::Rgb(0x4E8434), Color::Rgb(0x7BAA45), 0.5f));
        return Cone(b, crown - Vector3{0, 2, 0}, 7, 3.2f, 6);
    }
    if (far)
        Stick(b, {{{0, -1, 0}, 0.9f}, {{lean * 0.4f, 12, 0}, 0.6f}, {crown, 0.4f}}, 3);
    else
        Stick(b, {{{0, -1, 0}, 0.9f}, {{lean * 0.2f, 8, 0}, 0.6f}, {{lean * 0.55f, 15, 0}, 0.5f}, {crown, 0.4f}});
    // Nine leaves stand 40 degrees apart, each turned by up to 16 degrees more.
    for (int i = 0; i < 9; ++i) {
        float turn = (float(i) + 0.4f * HashFraction(HashCell(i, 0, seed))) / 9 * 2 * Pi;
        Vector3 out{Stable::Sin(turn), 0, Stable::Cos(turn)}, side{out.z, 0, -out.x};
        Vector3 middle = crown + out * 4.2f + Vector3{0, 1.3f, 0}, tip = crown + out * 8.4f - Vector3{0, 2.6f, 0};
        b.SetColor(Lerp(Color::Rgb(0x4E8434), Color::Rgb(0x7BAA45), HashFraction(HashCell(i, 1, seed))));
        for (float way : {-1.0f, 1.0f}) {  // two halves that hang from the middle rib, visible from both sides
            Vector3 edge = middle + side * (way * 1.5f) - Vector3{0, 0.7f, 0};
            // Distant leaves skip the raised middle and go straight from crown to tip, with 4
            // triangles a leaf instead of 8. Each triangle is added in both windings to be visible
            // from either side.
            if (far) {
                b.Triangle(crown, tip, edge);
                b.Triangle(crown, edge, tip);
                continue;
            }
            b.Triangle(crown, middle, edge);
            b.Triangle(crown, edge, middle);
            b.Triangle(middle, tip, edge);
            b.Triangle(middle, edge, tip);
        }
    }
}

void Tree(MeshBuilder& b, uint32_t seed, PropView view) {
    const bool far = view != PropView::Near;
    if (view == PropView::Farthest) {  // without a trunk, which would be thinner than a pixel
        b.SetColor(Lerp(Color::Rgb(0x3C6B2B), Color::Rgb(0x6E9A3C), 0.5f));
        return Crown(b, {0, 12.5f, 0}, 7.6f, 10, 5, seed);
    }
    b.SetColor(Color::Rgb(0x6B5540));
    Stick(b, {{{0, -2, 0}, 1}, {{0.4f, 9, 0}, 0.7f}}, far ? 3 : 6);
    // Three clumps shrink as they rise: sizes 7.2, 5.7 and 4.2 at heights 11, 15 and 19. The
    // colour mix also grows with i, so higher clumps tend to be lighter.
    for (int i = 0; i < 3; ++i) {
        uint32_t hash = HashCell(i, 2, seed);
        float size = 7.2f - float(i) * 1.5f;
        b.SetColor(Lerp(Color::Rgb(0x3C6B2B), Color::Rgb(0x6E9A3C), float(i) * 0.3f + 0.4f * HashFraction(hash, 8)));
        const Vector3 center{(HashFraction(hash) - 0.5f) * 7, 11 + float(i) * 4, (HashFraction(hash, 16) - 0.5f) * 7};
        if (far)
            Crown(b, center, size, size * 0.85f, i < 2 ? 6 : 5, hash);
        else
            Lump(b, center, {size, size * 0.72f, size}, 1, 0.25f, hash);
    }
}

void Pine(MeshBuilder& b, uint32_t seed, PropView view) {
    const bool far = view != PropView::Near;
    b.SetColor(Color::Rgb(0x5B4634));
    Stick(b, {{{0, -2, 0}, 0.8f}, {{0, 8, 0}, 0.5f}}, far ? 3 : 5);
    if (view == PropView::Farthest) {
        // 0.375 is the mean of the four tiers' mixes 0, 0.25, 0.5 and 0.75, so the tree keeps its
        // overall colour when the tiers merge.
        b.SetColor(Lerp(Color::Rgb(0x27492E), Color::Rgb(0x4A7346), 0.375f + 0.2f * HashFraction(seed)));
        Cone(b, {0, 4, 0}, 6, 15, 4);
        return Cone(b, {0, 13, 0}, 4, 14, 4);
    }
    // Tiers start at 4, 9, 14 and 19 and are 8 high, so they overlap and end at 27, the same top
    // as the two cones of the farthest view. Near tiers begin with a narrow ring just below the
    // widest one, which gives them an underside.
    for (int i = 0; i < 4; ++i) {
        float foot = 4 + float(i) * 5, radius = 5.6f - float(i) * 1.15f;
        b.SetColor(Lerp(Color::Rgb(0x27492E), Color::Rgb(0x4A7346), float(i) / 4 + 0.2f * HashFraction(seed)));
        if (far)
            Cone(b, {0, foot, 0}, radius, 8, 5);
        else
            Stick(b, {{{0, foot - 0.8f, 0}, 0.3f}, {{0, foot, 0}, radius}, {{0, foot + 8, 0}, 0.1f}}, 7);
    }
}

void DeadTree(MeshBuilder& b, uint32_t seed, PropView view) {
    const bool far = view != PropView::Near;
    b.SetColor(Color::Rgb(0x3A3432));
    if (view == PropView::Farthest)
        Stick(b, {{{0, -2, 0}, 1}, {{0, 15, 0}, 0.15f}}, 3);
    else
        Stick(b, {{{0, -2, 0}, 1}, {{0.6f, 7, 0.3f}, 0.6f}, {{0, 15, 0}, 0.15f}}, far ? 3 : 5);
    for (int i = 0; i < 5; ++i) {
        float turn = HashFraction(HashCell(i, 3, seed)) * 2 * Pi, foot = 5 + float(i) * 1.8f,
              reach = 5 - float(i) * 0.6f;
        Vector3 out{Stable::Sin(turn), 0, Stable::Cos(turn)};
        // One straight segment runs to the same end point as the bent branch, so the outline
        // hardly changes.
        if (view == PropView::Farthest) {
            Stick(b, {{{0.4f, foot, 0.2f}, 0.35f}, {out * (reach * 1.2f) + Vector3{0, foot + 5.5f, 0}, 0.1f}}, 3);
            continue;
        }
        Stick(b,
              {{{0.4f, foot, 0.2f}, 0.35f},
               {out * reach + Vector3{0, foot + 3, 0}, 0.2f},
               {out * (reach * 1.2f) + Vector3{0, foot + 5.5f, 0}, 0.06f}},
              far ? 3 : 4);
    }
}

void Cactus(MeshBuilder& b, uint32_t seed, PropView view) {
    const bool far = view != PropView::Near;
    b.SetColor(Color::Rgb(0x5E7F4A));
    if (view == PropView::Farthest)
        Stick(b, {{{0, -1, 0}, 1.2f}, {{0, 13.4f, 0}, 1}}, 4, true);
    else
        Stick(b, {{{0, -1, 0}, 1.1f}, {{0, 2, 0}, 1.3f}, {{0, 12, 0}, 1.2f}, {{0, 13.4f, 0}, 0.7f}}, far ? 4 : 8, true);
    // An odd seed gives three arms, an even one two. Successive arms are half a turn apart, plus
    // up to 72 degrees of their own.
    for (int i = 0; i < 2 + int(seed % 2); ++i) {
        uint32_t hash = HashCell(i, 4, seed);
        float turn = (float(i) * 0.5f + 0.2f * HashFraction(hash)) * 2 * Pi, foot = 4 + 3 * HashFraction(hash, 8);
        Vector3 out{Stable::Sin(turn), 0, Stable::Cos(turn)};
        if (view == PropView::Farthest) {
            Stick(b,
                  {{out * 0.5f + Vector3{0, foot, 0}, 0.8f},
                   {out * 3.5f + Vector3{0, foot + 1.5f, 0}, 0.8f},
                   {out * 3.6f + Vector3{0, foot + 6.2f, 0}, 0.6f}},
                  3, true);
            continue;
        }
        Stick(b,
              {{out * 0.5f + Vector3{0, foot, 0}, 0.8f},
               {out * 3.1f + Vector3{0, foot + 0.8f, 0}, 0.8f},
               {out * 3.6f + Vector3{0, foot + 2, 0}, 0.8f},
               {out * 3.6f + Vector3{0, foot + 5.5f, 0}, 0.7f},
               {out * 3.6f + Vector3{0, foot + 6.2f, 0}, 0.3f}},
              far ? 3 : 7, true);
    }
}

void Rock(MeshBuilder& b, uint32_t seed, Color rock, PropView view) {
    const int splits = view == PropView::Near ? 2 : view == PropView::Far ? 1 : 0;
    for (int i = 0; i < 2; ++i) {
        uint32_t hash = HashCell(i, 5, seed);
        b.SetColor(rock * (0.85f + 0.3f * HashFraction(hash, 4)));
        // An unsplit octahedron cuts across the round shape that finer lumps approach, so it is
        // enlarged by 18 percent to look about as big.
        float size = (i ? 5.0f : 9.0f) * (splits ? 1 : 1.18f);
        Lump(b, {float(i) * 8, 1, float(i) * 3}, {size, size * (0.6f + 0.4f * HashFraction(hash)), size * 0.8f}, splits,
             0.4f, hash);
    }
}

/// Adds a bridge of rock between two uneven piers, wide enough for a jet to fly through.
void Arch(MeshBuilder& b, uint32_t seed, Color rock, PropView view) {
    const int Steps = view == PropView::Near ? 26 : view == PropView::Far ? 13 : 9;
    const int Sides = view == PropView::Near ? 14 : view == PropView::Far ? 7 : 5;
    // The seed's lowest bit chooses which pier is the heavier one.
    float heavy = seed & 1 ? 1.0f : -1.0f;
    std::vector<std::vector<Vector3>> rings;
    for (int i = 0; i <= Steps; ++i) {
        // The sweep runs from -18 to 198 degrees, past a half circle, which carries both open ends
        // to roughly 61 below the origin, while the top is near 120.
        float t = float(i) / float(Steps), turn = (t * 1.2f - 0.1f) * Pi, side = t * 2 - 1, foot = std::fabs(side);
        Vector3 out{-Stable::Cos(turn), Stable::Sin(turn), 0};
        // Flatter than a circle at the top, steeper at the sides.
        Vector3 middle{96 * std::copysign(Stable::Pow(std::fabs(out.x), 0.75f), out.x),
                       128 * std::copysign(Stable::Pow(std::fabs(out.y), 0.75f), out.y) - 8,
                       16 * Noise(Vector2{t * 3, 0.5f}, seed)};
        // The cube keeps the extra thickness near the feet: halfway between top and end, the heavy
        // side gains 5.5 of its 44.
        float pier = foot * foot * foot * (side * heavy > 0 ? 44.0f : 20.0f);
        float thick = 18 + pier + 9 * Noise(Vector2{t * 6, 0.5f}, seed + 1);
        middle.x += out.x * pier * 0.6f;  // piers grow away from the opening
        std::vector<Vector3> ring;
        for (int k = 0; k < Sides; ++k) {
            float around = float(k) / float(Sides) * 2 * Pi;
            // The ring lies across the arch's path, in the plane of `out` and z, and is 1.3 times
            // as deep as it is wide.
            Vector3 way = out * Stable::Cos(around) + Vector3{0, 0, Stable::Sin(around) * 1.3f};
            Vector3 p = middle + way * thick;
            ring.push_back(p + way * (thick * FractalNoise(p / 42, 4, seed + 2)));
        }
        rings.push_back(std::move(ring));
    }
    for (size_t i = 0; i + 1 < rings.size(); ++i) {
        for (size_t k = 0; k < rings[i].size(); ++k) {
            size_t next = (k + 1) % rings[i].size();
            Vector3 p = rings[i][k];
            // Each quad takes a single colour from its first corner. The sine of the height gives
            // faint level bands, about 31 apart.
            b.SetColor(rock * (0.95f + 0.05f * Stable::Sin(p.y / 5) + 0.1f * Noise(p / 20, seed + 3)));
            // Texture coordinates are metres along the surface, for the grain of the rock.
            const auto corner = [&](size_t ring, size_t at, size_t turn) {
                return MeshBuilder::Corner{rings[ring][at],
                                           {float(turn) / float(Sides) * 118, float(ring) / float(Steps) * 400}};
            };
            b.Quad(corner(i + 1, k, k), corner(i, k, k), corner(i, next, k + 1), corner(i + 1, next, k + 1));
        }
    }
}

}  // namespace

std::shared_ptr<Mesh> MakeProp(PropKind kind, int shape, Color rock, PropView view) {
    const bool far = view != PropView::Near;
    MeshBuilder b;
    // Kinds are 64 apart, so shapes below 64 never share a number with another kind. The view
    // stays out of the seed: all levels of detail of one shape must draw the same random values to
    // match.
    uint32_t seed = HashBits(uint32_t(shape) + uint32_t(kind) * 64);
    switch (kind) {
        case PropKind::Palm:
            Palm(b, seed, view);
            break;
        case PropKind::Tree:
            Tree(b, seed, view);
            break;
        case PropKind::Pine:
            Pine(b, seed, view);
            break;
        case PropKind::DeadTree:
            DeadTree(b, seed, view);
            break;
        case PropKind::Cactus:
            Cactus(b, seed, view);
            break;
        case PropKind::Arch:
            Arch(b, seed, rock, view);
            break;
        case PropKind::SeaStack:
            // Takes the plain shape number instead of the seed, because PlaceProps uses that same
            // number to find the tops where trees stand.
            AddSeaStack(b, uint32_t(shape), rock, view);
            break;
        default:
            Rock(b, seed, rock, view);
            break;
    }
    // Smooth normals make the few faces of distant treetops look round.
    const bool round = kind == PropKind::Tree || kind == PropKind::Arch || kind == PropKind::SeaStack;
    // The distant tree has to be tested first, since `round` also covers trees and would give it
    // 60.
    return b.Finish(kind == PropKind::Tree && far ? 110 : round ? 60 : 30);
}

}  // namespace Art
