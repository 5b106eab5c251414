#include "art/TerrainPaint.h"

#include <algorithm>
#include <cmath>

#include "engine/generate/Noise.h"
#include "engine/generate/ParallelRows.h"
#include "engine/generate/StableMath.h"

namespace Art {

using Stable::SmoothStep;

namespace {

class TerrainPainter {
public:
    explicit TerrainPainter(const Terrain& terrain)
        : terrain(terrain), recipe(terrain.Recipe()), seed(HashBits(recipe.seed)) {}

    /// Each lies over the ones before it, and all over the grass.
    struct Cover {
        float sand, rock, top;
    };
    Cover CoverAt(Vector2 p, float height) const {
        float rough = FractalNoise(p / 240, 4, seed + 201);
        float flat = terrain.NormalAt(p.x, p.y).y + rough * 0.05f;
        return {1 - SmoothStep(0.6f, 1.2f, (height - rough * 3) / recipe.sandHeight), 1 - SmoothStep(0.6f, 0.76f, flat),
                SmoothStep(-60, 60, height - recipe.topHeight + rough * 140) * SmoothStep(0.5f, 0.7f, flat)};
    }

    Color ColorAt(Vector2 p) const {
        float height = terrain.HeightAt(p.x, p.y);
        // Water hides it, so it needs no detail.
        if (height < -50) return Color{recipe.sand.r, recipe.sand.g, recipe.sand.b, 0};
        Cover cover = CoverAt(p, height);
        float woods = SmoothStep(-0.15f, 0.2f, FractalNoise(p / 700, 5, seed + 210));
        float band = Stable::Sin(height / 13 + 2.5f * Noise(p / 900, seed + 230)) +
                     0.6f * Stable::Sin(height / 4.7f + Noise(p / 300, seed + 231));
        Color color = Lerp(Lerp(recipe.grass, recipe.forest, woods), recipe.sand, cover.sand);
        color = Lerp(color, recipe.rock * (1 + recipe.banding * band), cover.rock);
        color = Lerp(color, recipe.top, cover.top);
        color = color * ((1 + 0.14f * FractalNoise(p / 60, 3, seed + 220)) * Openness(p, height));
        color.a = 0;
        return recipe.lava ? WithLava(color, p) : color;
    }

private:
    /// Darker where the ground around is higher, lighter on crests.
    float Openness(Vector2 p, float height) const {
        float around = 0;
        for (int i = 0; i < 8; ++i) {
            float reach = i % 2 ? 55.0f : 120.0f;
            Vector2 way{Stable::Cos(float(i) * Pi / 4) * reach, Stable::Sin(float(i) * Pi / 4) * reach};
            around += Clamp((terrain.HeightAt(p.x + way.x, p.y + way.y) - height) / reach, -1.0f, 1.0f) / 8;
        }
        return Clamp(1 - around * 0.75f, 0.55f, 1.08f);
    }

    Color WithLava(Color color, Vector2 p) const {
        Vector2 way = p - recipe.conePlace;
        float distance = Length(way);
        if (distance > recipe.coneRadius) return color;
        // Streams keep to a direction from the crater and wind a little.
        float angle = Stable::Atan2(way.y, way.x) + 0.5f * Noise(way / 700, seed + 240);
        float stream = std::fabs(Noise(Vector2{Stable::Cos(angle), Stable::Sin(angle)} * 1.7f, seed + 241));
        float reach = recipe.coneRadius * (0.55f + 0.35f * Noise(way / 900, seed + 242));
        float width = 0.035f + 10 / (distance + 60);
        float heat = (1 - SmoothStep(width * 0.4f, width, stream)) * (1 - SmoothStep(reach * 0.6f, reach, distance));
        heat = std::max(heat, 1 - SmoothStep(0.45f, 0.62f, distance / recipe.craterRadius));
        heat *= 0.75f + 0.5f * FractalNoise(way / 45, 3, seed + 243);
        Color glow = Lerp(Color::Rgb(0x7A1402), Color::Rgb(0xFFB428), SmoothStep(0.35f, 1, heat));
        color = Lerp(color, glow, SmoothStep(0.15f, 0.4f, heat));
        color.a = Clamp01(heat);
        return color;
    }

    const Terrain& terrain;
    const TerrainRecipe& recipe;
    uint32_t seed;
};

template <class Pixel>
Picture Paint(const Terrain& terrain, int size, Pixel pixel) {
    Picture picture(size, size);
    float side = terrain.Recipe().size, step = side / float(size);
    ParallelRows(size, [&](int begin, int end) {
        for (int y = begin; y < end; ++y) {
            for (int x = 0; x < size; ++x) {
                picture.At(x, y) =
                    pixel(Vector2{(float(x) + 0.5f) * step - side / 2, (float(y) + 0.5f) * step - side / 2});
            }
        }
    });
    return picture;
}

}  // namespace

Picture PaintTerrain(const Terrain& terrain, int size) {
    TerrainPainter painter(terrain);
    return Paint(terrain, size, [&](Vector2 p) { return PackColor(painter.ColorAt(p)); });
}

Picture PaintTerrainLayers(const Terrain& terrain, int size) {
    TerrainPainter painter(terrain);
    return Paint(terrain, size, [&](Vector2 p) {
        TerrainPainter::Cover cover = painter.CoverAt(p, terrain.HeightAt(p.x, p.y));
        uint32_t top = uint32_t(cover.top * 255), rock = uint32_t(cover.rock * float(255 - top));
        uint32_t sand = uint32_t(cover.sand * float(255 - top - rock));
        return (255 - rock - sand - top) | rock << 8 | sand << 16 | top << 24;
    });
}

}  // namespace Art
