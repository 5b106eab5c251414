/*
 * Colours the ground eight points at a time, blending layers by height, slope and noise. Paint
 * creates one painter for the whole picture and shares it between parallel rows, which works
 * because its methods only read its fields. For each group of pixels, At finds the height, stacks
 * the colours, darkens hollows through Openness and lets AddLava cover the result if the recipe
 * has lava. The glow that AddLava returns becomes the alpha of the packed colour.
 */
#include "art/TerrainPaint.h"

#include <algorithm>
#include <cstring>

#include "engine/generate/Lanes.h"
#include "engine/generate/Noise.h"
#include "engine/generate/ParallelRows.h"
#include "engine/generate/StableMath.h"

namespace Art {
namespace GroundColors {
namespace {

using Lanes::All, Lanes::Any, Lanes::Clamp01, Lanes::Colors, Lanes::Floats, Lanes::FractalNoise, Lanes::Ints,
    Lanes::Length, Lanes::Max, Lanes::Noise, Lanes::Points, Lanes::Sin, Lanes::SmoothStep, Lanes::Words;

/// Computes the colours of several points at once.
class TerrainPainter {
public:
    explicit TerrainPainter(const Terrain& terrain)
        : recipe(terrain.Recipe()),
          resolution(terrain.Resolution()),
          spacing(terrain.Spacing()),
          heights(terrain.Heights()),
          seed(HashBits(recipe.seed)) {
        // Eight directions, 45° apart, for Openness. Odd ones reach 55 m and even ones 120 m, so
        // both small and wide hollows are noticed.
        for (int i = 0; i < 8; ++i) {
            const float reach = ReachOf(i);
            ways[i] = {Stable::Cos(float(i) * Pi / 4) * reach, Stable::Sin(float(i) * Pi / 4) * reach};
        }
    }

    LANES Words At(const Points& p) const {
        const Floats height = HeightAt(p.x, p.y);
        // Water hides deep ground, so it needs no detail.
        const Ints deep = height < -50;
        const Words sand = Lanes::Pack(All(recipe.sand), All(0));
        // Skips the rest only if all eight points are deep. In a mixed group everything is
        // computed, and the last line picks sand for the deep ones.
        if (!Any(~deep)) return sand;
        const Floats rough = FractalNoise(p / 240, 4, seed + 201);
        const Floats flat = FlatnessAt(p) + rough * 0.05f;
        const Floats woods = SmoothStep(-0.15f, 0.2f, FractalNoise(p / 700, 5, seed + 210));
        const Floats band = Sin(height / 13 + 2.5f * Noise(p / 900, seed + 230)) +
                            0.6f * Sin(height / 4.7f + Noise(p / 300, seed + 231));
        // Each colour covers the ones before it.
        Colors color = Lerp(All(recipe.grass), All(recipe.forest), woods);
        // With sandHeight 9 and no roughness, sand is complete up to 5.4 m and gone at 10.8 m.
        // Roughness shifts this line so that it doesn't follow one height.
        color = Lerp(color, All(recipe.sand), 1 - SmoothStep(0.6f, 1.2f, (height - rough * 3) / recipe.sandHeight));
        color = Lerp(color, All(recipe.rock) * (1 + recipe.banding * band), 1 - SmoothStep(0.6f, 0.76f, flat));
        color = Lerp(color, All(recipe.top),
                     SmoothStep(-60, 60, height - recipe.topHeight + rough * 140) * SmoothStep(0.5f, 0.7f, flat));
        color = color * ((1 + 0.14f * FractalNoise(p / 60, 3, seed + 220)) * Openness(p, height));
        Floats glow{};
        if (recipe.lava) glow = AddLava(color, p);
        const Words land = Lanes::Pack(color, glow);
        return deep ? sand : land;
    }

private:
    static constexpr float ReachOf(int way) { return way % 2 ? 55.0f : 120.0f; }

    /// Like Terrain::HeightAt, for several points at once.
    LANES Floats HeightAt(Floats x, Floats z) const {
        const int last = resolution - 1;
        // A sample sits half a cell in, hence the 0.5. With size 16384 and resolution 1024, x = 0
        // gives u = 511.5, halfway between columns 511 and 512. Clamping to 0 also makes the
        // truncation below round down.
        const Floats u = Lanes::Clamp((x / recipe.size + 0.5f) * float(resolution) - 0.5f, 0, float(last));
        const Floats v = Lanes::Clamp((z / recipe.size + 0.5f) * float(resolution) - 0.5f, 0, float(last));
        const Ints column = __builtin_convertvector(u, Ints), row = __builtin_convertvector(v, Ints);
        const Floats tu = u - __builtin_convertvector(column, Floats), tv = v - __builtin_convertvector(row, Floats);
        const Ints first = row * resolution + column;
        // In the last column and row, the neighbour is the sample itself, which keeps the indices
        // inside the grid.
        const Ints right = column < last ? first + 1 : first;
        const Ints next = row < last ? Ints{} + resolution : Ints{};
        const Floats a = HeightsOf(first), b = HeightsOf(right), c = HeightsOf(first + next),
                     d = HeightsOf(right + next);
        const Floats low = a + (b - a) * tu, high = c + (d - c) * tu;
        return low + (high - low) * tv;
    }
    LANES Floats HeightsOf(Ints samples) const {
        const float* all = heights.data();
        return Floats{all[samples[0]], all[samples[1]], all[samples[2]], all[samples[3]],
                      all[samples[4]], all[samples[5]], all[samples[6]], all[samples[7]]};
    }

    /// Returns how level the ground is, from 0 (vertical) to 1 (flat).
    LANES Floats FlatnessAt(const Points& p) const {
        // The vector is the normal, from height differences across two cells. With spacing 16, a
        // rise of 32 m over those 32 m gives (-32, 32, 0), whose normalised y is 0.71.
        return Normalized(Lanes::Vectors{HeightAt(p.x - spacing, p.y) - HeightAt(p.x + spacing, p.y), All(2 * spacing),
                                         HeightAt(p.x, p.y - spacing) - HeightAt(p.x, p.y + spacing)})
            .y;
    }

    /// Returns the brightness of a point: darker if the ground around it is higher, brighter on crests.
    LANES Floats Openness(const Points& p, Floats height) const {
        Floats around{};
        for (int i = 0; i < 8; ++i) {
            const Floats there = HeightAt(p.x + ways[i].x, p.y + ways[i].y);
            // Uses slopes rather than heights, so near and far directions count alike. An average
            // slope of 0.2 gives a brightness of 0.85, and from 0.6 on it stays at 0.55.
            around += Lanes::Clamp((there - height) / ReachOf(i), -1, 1) / 8;
        }
        return Lanes::Clamp(1 - around * 0.75f, 0.55f, 1.08f);
    }

    /// Adds lava to the colours and returns how much the ground glows.
    LANES Floats AddLava(Colors& color, const Points& p) const {
        const Points way = p - Points{All(recipe.conePlace.x), All(recipe.conePlace.y)};
        const Floats distance = Length(way);
        const Ints near = distance <= recipe.coneRadius;
        if (!Any(near)) return All(0);
        // Streams flow away from the crater and wind a little.
        const Floats angle = Lanes::Atan2(way.y, way.x) + 0.5f * Noise(way / 700, seed + 240);
        // Reads the noise on a circle, so there is no seam where the angle jumps from π to -π.
        // Streams lie where the noise crosses zero.
        const Floats stream = Lanes::Absolute(Noise(Points{Lanes::Cos(angle), Lanes::Sin(angle)} * 1.7f, seed + 241));
        const Floats reach = recipe.coneRadius * (0.55f + 0.35f * Noise(way / 900, seed + 242));
        const Floats width = 0.035f + 10 / (distance + 60);
        Floats heat = (1 - SmoothStep(width * 0.4f, width, stream)) * (1 - SmoothStep(reach * 0.6f, reach, distance));
        heat = Max(heat, 1 - SmoothStep(0.45f, 0.62f, distance / recipe.craterRadius));
        heat *= 0.75f + 0.5f * FractalNoise(way / 45, 3, seed + 243);
        const Colors glow = Lerp(All(Color::Rgb(0x7A1402)), All(Color::Rgb(0xFFB428)), SmoothStep(0.35f, 1, heat));
        // Ground shows through below a heat of 0.4. Up to 0.35 the lava has its dark colour, so
        // streams get a dark edge.
        color = Choose(near, Lerp(color, glow, SmoothStep(0.15f, 0.4f, heat)), color);
        return near ? Clamp01(heat) : All(0);
    }

    const TerrainRecipe& recipe;
    int resolution;
    float spacing;
    std::vector<float> heights;
    uint32_t seed;
    Vector2 ways[8];
};

Picture Paint(const Terrain& terrain, int size) {
    const TerrainPainter painter(terrain);
    Picture picture(size, size);
    const float side = terrain.Recipe().size, step = side / float(size);
    ParallelRows(size, [&](int begin, int end) {
        Lanes::Run([&]() __attribute__((always_inline)) {
            for (int y = begin; y < end; ++y) {
                for (int x = 0; x < size; x += Lanes::Count) {
                    const Floats columns = float(x) + Floats{0, 1, 2, 3, 4, 5, 6, 7};
                    const Words colors =
                        painter.At({(columns + 0.5f) * step - side / 2, All((float(y) + 0.5f) * step - side / 2)});
                    // The last group may reach past the row: with size 20, the third group starts
                    // at 16 and only 4 of its 8 pixels are copied. Copying all would write outside
                    // the row.
                    std::memcpy(&picture.At(x, y), &colors,
                                size_t(std::min(Lanes::Count, size - x)) * sizeof(uint32_t));
                }
            }
        });
    });
    return picture;
}

}  // namespace
}  // namespace GroundColors

Picture PaintTerrain(const Terrain& terrain, int size) {
    return GroundColors::Paint(terrain, size);
}

}  // namespace Art
