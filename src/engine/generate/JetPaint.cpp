/*
 * Paints an aircraft's texture, and a second picture that tells where its decals go. Fill asks a
 * function for the colour at each pixel's centre. For the paint, JetPainter looks up what JetSkin
 * shows there and either blends a material's two colours or layers camouflage, panels and accent
 * marks for a point of the model in metres. The decals use the same JetSkin layout, so the two
 * pictures match only if they are made from the same recipe.
 */
#include <algorithm>
#include <cmath>

#include "engine/generate/JetSkin.h"
#include "engine/generate/Noise.h"
#include "engine/generate/ParallelRows.h"
#include "engine/generate/StableMath.h"

namespace Engine {

using Stable::SmoothStep;

namespace {

class JetPainter {
public:
    // Keeps a reference to the recipe, which must outlive the painter.
    JetPainter(const JetRecipe& recipe, int size)
        : r(recipe),
          skin(recipe),
          wing(JetWing(recipe)),
          fin(JetFin(recipe)),
          seed(HashBits(recipe.seed)),
          pixel(1 / (float(size) * skin.Scale())) {}

    Color At(Vector2 uv) const {
        JetSkin::Place place = skin.PlaceOf(uv);
        return place.material ? MaterialColor(*place.material, place.share) : SkinColor(place.view, place.point);
    }

private:
    static Color MaterialColor(JetSkin::Material material, float share) {
        // Indexed by JetSkin::Material, so the rows must keep the order of that enum.
        static constexpr struct {
            uint32_t low, high;
        } Colors[] = {{0x0B141D, 0x5F8CA6}, {0x0C0E10, 0x15181B}, {0x6B665F, 0x2A2929}, {0xFFB45A, 0xD9531E}};
        return Lerp(Color::Rgb(Colors[material].low), Color::Rgb(Colors[material].high), share).WithAlpha(0);
    }

    Color SkinColor(JetSkin::View view, Vector3 p) const {
        bool side = view == JetSkin::Left || view == JetSkin::Right;
        // Runs from 0 at the nose to 1 at the tail. On an aircraft of 15 m, 0.07 is about a metre
        // behind the nose.
        float place = 0.5f - p.z / r.length;
        Color color = Camouflage(side ? Vector2{p.y * 1.4f, p.z} : Vector2{p.x, p.z});
        if (view == JetSkin::Bottom) color = Lerp(color, Color::Rgb(0xC4CBD0), 0.45f);
        color = Lerp(color, r.secondary * 0.8f, SmoothStep(0.075f, 0.07f, place) * 0.8f);  // the radar's cover
        color = color * Panels(side, p);
        color = color * (1 - 0.4f * SmoothStep(0.84f, 0.95f, place) * float(std::fabs(p.x) < r.engineSpacing));
        float marked = side ? FinMark(p) : WingMark(p);
        // Comes after the panels, so that a full mark hides their lines and dirt. Alpha falls to
        // 0.35 there.
        color = Lerp(color, r.accent, marked);
        return color.WithAlpha(1 - 0.65f * marked);
    }

    Color Camouflage(Vector2 p) const {
        float second = 0;
        switch (r.scheme) {
            case JetRecipe::Scheme::Plain:
                second = 0.25f * SmoothStep(-0.2f, 0.3f, Noise(p / 3, seed));
                break;
            case JetRecipe::Scheme::Blotches:
                second = SmoothStep(-0.04f, 0.04f, FractalNoise(p / 3.4f, 3, seed));
                break;
            case JetRecipe::Scheme::Splinters:
                second = HashFraction(FindNearestCell(p / 2.6f, seed).hash) < 0.5f ? 1.0f : 0.0f;
                break;
            case JetRecipe::Scheme::Stripes: {
                // Repeats every 2.9 m along the body and bends back towards the wing tips. Without
                // the noise, p = {0, 2.03} gives 0.7, which is the secondary colour, and {0, 0.58}
                // gives 0.2, the primary one.
                float t = (p.y + std::fabs(p.x) * 0.9f + 0.3f * Noise(p, seed)) / 2.9f;
                second = SmoothStep(0.5f, 0.52f, t - std::floor(t));
                break;
            }
        }
        return Lerp(r.primary, r.secondary, second);
    }

    /// Dark gaps between the panels, and panels that have aged differently. On the wings they follow the sweep.
    float Panels(bool side, Vector3 p) const {
        float out = side ? p.y + 10 : std::fabs(p.x);
        float body = r.bodyWidth * 0.55f, along = p.z, edge = 0;
        if (!side && out > body) {
            // How far the leading edge has moved back at this distance from the root.
            float lead = (out - wing.root.x) * Stable::Tan(r.wingSweep * DegreesToRadians);
            float behind = wing.root.z - lead - p.z;
            // Darkens the first 20 cm behind the leading edge by up to 12 %.
            edge = SmoothStep(0.2f, 0.18f, std::fabs(behind - 0.1f) * 2) * 0.12f;
            along += lead * 0.75f;
        }
        float across = out / 1.45f, column = std::floor(across);
        // Each column shifts its rows by a fraction of its own, so that the gaps of neighbours
        // don't line up.
        float shifted = along / 2.1f + HashFraction(HashCell(int(column), side, seed)), row = std::floor(shifted);
        uint32_t hash = HashCell(int(column), int(row), seed + 5);
        // Distance in metres to the nearest gap. At out = 3.2, across is 2.207 and column 2, which
        // leaves 0.3 m.
        float fromColumn = std::min(across - column, column + 1 - across) * 1.45f;
        float fromRow = std::min(shifted - row, row + 1 - shifted) * 2.1f;
        // Some panels have a hatch in them.
        float hatch = 9;
        if (hash % 5 < 2) {
            Vector2 way{std::fabs(across - column - 0.5f) * 1.45f - 0.34f,
                        std::fabs(shifted - row - 0.4f) * 2.1f - 0.28f};
            // The larger value is negative inside the rectangle of 0.68 by 0.56 m and positive
            // outside, so its absolute value is the distance from the outline.
            hatch = std::fabs(std::max(way.x, way.y));
        }
        // Lines are never thinner than three quarters of a pixel, or they would break up in small
        // textures.
        float width = std::max(0.011f, pixel * 0.75f);
        auto line = [&](float gap) { return 1 - SmoothStep(width * 0.5f, width * 1.5f, gap); };
        // Takes the strongest line instead of the sum, so that crossings don't get darker.
        float dark = std::max({line(fromRow) * 0.26f, line(fromColumn) * 0.2f, line(hatch) * 0.16f});
        float tone = 0.965f + 0.07f * HashFraction(hash);
        float dirt = 1 + 0.07f * FractalNoise(Vector2{out * 3, along * 0.5f}, 3, seed + 6);
        return (1 - dark) * tone * dirt * (1 - edge);
    }

    float WingMark(Vector3 p) const {
        float out = std::fabs(p.x), tip = wing.tip.x;
        // A band with soft edges, 36 cm wide. If the tip is at 5 m, it is full from 4.5 to 4.86 m.
        return SmoothStep(tip - 0.52f, tip - 0.5f, out) * (1 - SmoothStep(tip - 0.14f, tip - 0.12f, out));
    }

    float FinMark(Vector3 p) const {
        // Without fins, returns before the division by the fin's height.
        if (r.fins == 0 || p.z > fin.root.z) return 0;
        float height = (p.y - fin.root.y) / (fin.tip.y - fin.root.y);
        return SmoothStep(0.7f, 0.71f, height) * (1 - SmoothStep(0.9f, 0.91f, height));
    }

    const JetRecipe& r;
    // Must stay declared before pixel, whose initializer calls skin.Scale().
    JetSkin skin;
    Blade wing, fin;
    uint32_t seed;
    /// Metres that one pixel covers.
    float pixel;
};

// The rows may be split among threads, so pixel must not change shared state.
template <class Pixel>
Picture Fill(int size, Pixel pixel) {
    Picture picture(size, size);
    ParallelRows(size, [&](int begin, int end) {
        for (int y = begin; y < end; ++y) {
            for (int x = 0; x < size; ++x) {
                picture.At(x, y) = PackColor(pixel(Vector2{float(x) + 0.5f, float(y) + 0.5f} / float(size)));
            }
        }
    });
    return picture;
}

}  // namespace

Picture PaintJet(const JetRecipe& recipe, int size) {
    JetPainter painter(recipe, size);
    return Fill(size, [&](Vector2 uv) { return painter.At(uv); });
}

Picture PaintJetDecals(const JetRecipe& recipe, int size) {
    JetSkin skin(recipe);
    Blade wing = JetWing(recipe), fin = JetFin(recipe);
    Vector3 onWing = wing.At(0.52f, 0.42f), onFin = fin.At(0.45f, 0.42f);
    Vector3 onNose{0, -0.1f * recipe.bodyHeight, recipe.length * 0.29f};
    // Without fins, these decals move to the body, behind its middle.
    if (recipe.fins == 0) onFin = {0, 0, -recipe.length * 0.3f};
    float wingSize = std::min(2.6f, wing.rootChord * 0.42f), finSize = std::min(1.5f, recipe.finHeight * 0.5f);
    struct Spot {
        JetSkin::View view;
        Vector3 center;
        float size;
        int slot;
    };
    const Spot spots[] = {{JetSkin::Top, {-onWing.x, 0, onWing.z}, wingSize, 0},
                          {JetSkin::Top, onWing, wingSize, 1},
                          {JetSkin::Left, onFin, finSize, 2},
                          {JetSkin::Right, onFin, finSize, 2},
                          {JetSkin::Left, onNose, 0.9f, 3},
                          {JetSkin::Right, onNose, 0.9f, 3}};
    return Fill(size, [&](Vector2 uv) {
        for (const Spot& spot : spots) {
            // Position within the spot's square, from 0 to 1 on both axes, with the center at 0.5.
            Vector2 way = (uv - skin.At(spot.center, spot.view)) / (skin.Scale() * spot.size) + Vector2{0.5f, 0.5f};
            if (way.x < 0 || way.y < 0 || way.x > 1 || way.y > 1) continue;
            // Red and green are a position in a sheet of two by two decals, and blue 1 marks a
            // decal. The middle of slot 1 gives {0.5 + 0.25, 0.5 + 0.25}. Where spots overlap, the
            // first in the list wins.
            Vector2 corner{float(spot.slot % 2) / 2, spot.slot < 2 ? 0.5f : 0.0f};
            return Color{corner.x + way.x / 2, corner.y + way.y / 2, 1, 1};
        }
        return Color{0, 0, 0, 1};
    });
}

}  // namespace Engine
