/*
 * Computes two square textures for an aircraft, its base paint and the map of its decals, pixel by
 * pixel. For the base paint, JetPainter asks JetSkin which material or point of the aircraft lies
 * at a pixel, the reverse of the lookup by which JetBuilder::Finish places faces in the texture.
 * The skin's colour is built in layers, from camouflage through panels, dirt and wear to marks and
 * lamps, so their order matters. Results depend only on the recipe, the size and the coordinates,
 * which lets Fill paint rows independently.
 */
#include <algorithm>
#include <cmath>

#include "art/JetSkin.h"
#include "engine/generate/Noise.h"
#include "engine/generate/ParallelRows.h"
#include "engine/generate/StableMath.h"

namespace Art {

using Stable::SmoothStep;

namespace {

class JetPainter {
public:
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
        // The material's value selects the row, so the rows must follow the order of
        // JetSkin::Material. The opacity of 0 keeps paint jobs off these places.
        static constexpr struct {
            uint32_t low, high;
        } Colors[] = {{0x151E27, 0x8CA0AC},
                      {0x0C0E10, 0x15181B},
                      {0x7A746B, 0x34312F},
                      {0xFFB45A, 0xD9531E},
                      {0xC9CDCE, 0xC9CDCE}};
        return Lerp(Color::Rgb(Colors[material].low), Color::Rgb(Colors[material].high), share).WithAlpha(0);
    }

    Color SkinColor(JetSkin::View view, Vector3 p) const {
        const bool side = view == JetSkin::Left || view == JetSkin::Right;
        const float place = 0.5f - p.z / r.length, out = std::fabs(p.x);
        Color color = Camouflage(side ? Vector2{p.y * 1.4f, p.z} : Vector2{p.x, p.z});
        if (view == JetSkin::Bottom) color = Lerp(color, Color::Rgb(0xC4CBD0), 0.45f);
        // Limits in descending order make the step fall: the tint is strongest in front of 0.08
        // and gone behind 0.085.
        color = Lerp(color, r.secondary * 0.8f, SmoothStep(0.085f, 0.08f, place) * 0.75f);  // the cover of the radar
        // Dark paint in front of the canopy prevents reflections from dazzling the pilot.
        const float ahead =
            SmoothStep(0.065f, 0.07f, place) * SmoothStep(r.canopyPlace + 0.05f, r.canopyPlace + 0.045f, place);
        if (view == JetSkin::Top)
            color = Lerp(color, Color::Rgb(0x202327), ahead * SmoothStep(0.3f, 0.27f, out) * 0.9f);

        // Side views get a default OnWing, whose `there` is false, so they are shaded with the
        // panels of the body.
        const OnWing wingPlace = side ? OnWing{} : FindOnWing(p);
        color = color * (wingPlace.there ? WingPanels(wingPlace) : BodyPanels(side, p)) * Weather(side, p);
        if (!side) color = color * Contact(view, place, out);
        color = color * (1 - 0.45f * SmoothStep(0.8f, 0.95f, place) * float(out < r.engineSpacing));  // soot
        if (wingPlace.there) {
            // Rain and dust have worn the paint off the leading edge.
            const float worn = SmoothStep(0.035f, 0.02f, wingPlace.across - 0.012f * Noise(p * 4.0f, seed + 8));
            color = Lerp(color, Color::Rgb(0xB9BDBE), worn * 0.55f);
        }

        float marked = side ? FinMark(p) : WingMark(p);
        color = Lerp(color, r.accent, marked * 0.92f);
        // Lamps come last and replace the colour entirely, so no dirt or mark dims them.
        if (const Color* lamp = Lamp(side, wingPlace, p)) return lamp->WithAlpha(0);
        // A full mark leaves an opacity of 0.35, so a paint job shows only partly there.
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
                // The pattern repeats every 2.9 metres, and the fraction of t selects the colour:
                // 3.2 gives 0.2 and the primary one, 3.7 gives 0.7 and the secondary one. Adding
                // |p.x| bends the stripes into arrows when seen from above.
                float t = (p.y + std::fabs(p.x) * 0.9f + 0.3f * Noise(p, seed)) / 2.9f;
                second = SmoothStep(0.5f, 0.52f, t - std::floor(t));
                break;
            }
        }
        return Lerp(r.primary, r.secondary, second);
    }

    /// A point on the wing, seen from above or below. `along` and `across` are those of Blade::At; `chord` is the
    /// length of the chord there.
    struct OnWing {
        bool there = false;
        float along = 0, across = 0, chord = 1;
    };
    OnWing FindOnWing(Vector3 p) const {
        // Works for both wings, because only the distance from the middle counts. With the root at
        // x = 1 and the tip at x = 6, a point at x = -3.5 is halfway along. `across` then counts
        // chords from the leading edge.
        const float along = (std::fabs(p.x) - wing.root.x) / (wing.tip.x - wing.root.x);
        const float chord = Lerp(wing.rootChord, wing.tipChord, along);
        const float across = (wing.root.z + (wing.tip.z - wing.root.z) * along - p.z) / chord;
        // The tolerance of 2% lets pixels right at the wing's edges still count as wing.
        const bool there = std::fabs(p.x) > BodySide() && along < 1.02f && across > -0.02f && across < 1.02f;
        return {there, along, across, chord};
    }

    /// Returns how far the body and its engines extend to the side.
    float BodySide() const {
        // With engines 1.2 metres wide and 1.5 apart, this gives 1.3 metres, more than the 0.86 of
        // a body 1.9 wide.
        return std::max(r.bodyWidth * 0.45f, r.engines > 1 ? (r.engineSpacing + r.engineSize) * 0.48f : 0.0f);
    }

    /// Returns the brightness at a distance in metres from a gap between panels: a dark line with a bright edge beside
    /// it.
    float Gap(float distance, float depth) const {
        // A gap is at least 1.2 centimetres wide, and more if pixels are large, so that it doesn't
        // vanish in small textures.
        const float width = std::max(0.012f, pixel * 0.7f), away = std::fabs(distance);
        const float dark = 1 - SmoothStep(width * 0.4f, width * 1.4f, away);
        // Uses the signed distance, so the bright edge appears on one side only. With a depth of
        // 0.6, brightness is 0.4 in the middle of the gap and 1.13 at the edge.
        const float edge =
            SmoothStep(width, width * 1.6f, distance) * (1 - SmoothStep(width * 1.8f, width * 3, distance));
        return 1 - depth * dark + depth * 0.22f * edge;
    }

    /// Draws gaps between panels along the wing's spars and ribs. Those around the flaps are darker.
    float WingPanels(const OnWing& p) const {
        static constexpr float Spars[] = {0.14f, 0.42f, Blade::Hinge};
        constexpr float Ribs = 7, FlapFrom = 0.3f, FlapTo = 0.86f;
        const float span = wing.tip.x - wing.root.x;
        float shade = 1;
        for (float spar : Spars) {
            // The exact comparison works because the spar was copied from the same constant.
            // Beyond the ends of the flap, the hinge line is drawn as an ordinary gap.
            const bool hinge = spar == Blade::Hinge && p.along > FlapFrom && p.along < FlapTo;
            shade *= Gap((p.across - spar) * p.chord, hinge ? 0.6f : spar == Spars[0] ? 0.34f : 0.2f);
        }
        const int rib = int(std::floor(p.along * Ribs + 0.5f));
        // Counts the spars ahead of the point, so 0.3 gives row 1. This requires Spars to be in
        // ascending order.
        int row = 0;
        while (row < 3 && p.across > Spars[row]) ++row;
        // A panel may extend over several ribs.
        if (HashCell(rib, row, seed + 3) % 3 > 0) shade *= Gap((p.along - float(rib) / Ribs) * span, 0.22f);
        if (p.across > Blade::Hinge) {
            for (float end : {FlapFrom, FlapTo}) shade *= Gap((p.along - end) * span, 0.6f);
        }
        return shade * Tone(int(std::floor(p.along * Ribs)), row);
    }

    /// Draws gaps between panels: rings around the body at irregular distances, and seams along it.
    float BodyPanels(bool side, Vector3 p) const {
        constexpr float Frame = 1.25f, Seam = 0.62f;
        // 0.31 is half of Seam: it centres a strip on the middle of the body instead of putting a
        // seam there.
        const float around = side ? p.y + 10 : std::fabs(p.x) + 0.31f;
        const int strip = int(std::floor(around / Seam));
        auto frameAt = [&](int frame) {
            // Shifts a frame by up to 0.3 of the regular distance either way, 0.375 metres, so
            // neighbours can't change places.
            return (float(frame) + 0.6f * (HashFraction(HashCell(frame, side, seed)) - 0.5f)) * Frame;
        };
        // Finds the last frame at or before the point. z = 2.6 is nearest to frame 2, regularly at
        // 2.5; if that one was shifted to 2.8, the point belongs to frame 1.
        int frame = int(std::floor(p.z / Frame + 0.5f));
        if (p.z < frameAt(frame)) --frame;
        float shade = 1;
        for (int one : {frame, frame + 1}) {
            // About a third of the frames run around the whole body and are darker. The others
            // appear in about three of five strips.
            const bool whole = HashCell(one, 7, seed) % 3 == 0;
            if (whole || HashCell(one, strip, seed + 1) % 5 < 3) shade *= Gap(p.z - frameAt(one), whole ? 0.32f : 0.2f);
        }
        for (int one : {strip, strip + 1}) {
            if (HashCell(frame, one, seed + 2) % 5 < 2) shade *= Gap(around - float(one) * Seam, 0.2f);
        }
        return shade * Tone(frame, strip);
    }

    /// Returns the brightness of a panel. Each one has aged differently.
    float Tone(int column, int row) const { return 0.96f + 0.075f * HashFraction(HashCell(column, row, seed + 5)); }

    /// Returns the brightness of the dirt, which the airflow has drawn out into streaks.
    float Weather(bool side, Vector3 p) const {
        const float out = side ? p.y + 10 : p.x;
        // The scales of 5 across and 0.28 along make a streak about 18 times as long as it is
        // wide.
        const float streaks = FractalNoise(Vector2{out * 5, p.z * 0.28f}, 3, seed + 6);
        const float stains = FractalNoise(Vector2{out * 0.8f, p.z * 0.5f}, 3, seed + 7);
        return 1 + 0.1f * streaks + 0.08f * stains;
    }

    /// Darkens the places where surfaces meet, because little light reaches them.
    float Contact(JetSkin::View view, float place, float out) const {
        float shade = 1;
        if (place > r.wingPlace - r.strake * 0.5f) {
            const float away = out - BodySide();
            // Beside the body, the shadow lies on the wing and fades within 0.75 metres. On the
            // body it is weaker and ends after 0.3.
            shade -= (away > 0 ? 0.28f : 0.16f) * (1 - SmoothStep(0, away > 0 ? 0.75f : 0.3f, std::fabs(away)));
        }
        const float t = (place - r.canopyPlace) / r.canopyLength;
        if (view == JetSkin::Top && t > 0 && t < 1)
            shade *= 1 - 0.35f * SmoothStep(0.62f, 0.4f, out) * SmoothStep(1, 0.85f, t);
        return shade;
    }

    /// Returns the colour of the lamp at a point, or null if there is none. There are lights on the wing tips, red on
    /// the left, and strips on the body for flying in formation at night.
    const Color* Lamp(bool side, const OnWing& onWing, Vector3 p) const {
        // Static, because the caller receives a pointer to one of them.
        static constexpr Color Red = Color::Rgb(0xFF3B30), Green = Color::Rgb(0x30E070), Strip = Color::Rgb(0xB4C08C);
        if (!side) {
            const bool tip = onWing.there && std::fabs(wing.tip.x - std::fabs(p.x)) < 0.11f && onWing.across < 0.16f;
            return !tip ? nullptr : p.x < 0 ? &Red : &Green;
        }
        const float place = 0.5f - p.z / r.length, high = p.y - 0.08f * r.bodyHeight;
        return std::fabs(high) < 0.04f && place > 0.275f && place < 0.325f ? &Strip : nullptr;
    }

    float WingMark(Vector3 p) const {
        // A band between 0.5 and 0.14 metres from the tip, on both wings.
        float out = std::fabs(p.x), tip = wing.tip.x;
        return SmoothStep(tip - 0.52f, tip - 0.5f, out) * (1 - SmoothStep(tip - 0.14f, tip - 0.12f, out));
    }

    float FinMark(Vector3 p) const {
        if (r.fins == 0 || p.z > fin.root.z) return 0;
        float height = (p.y - fin.root.y) / (fin.tip.y - fin.root.y);
        return SmoothStep(0.7f, 0.71f, height) * (1 - SmoothStep(0.9f, 0.91f, height));
    }

    const JetRecipe& r;
    // Must be declared before `pixel`: members are initialised in this order, and the constructor
    // computes `pixel` from the skin's scale.
    JetSkin skin;
    Blade wing, fin;
    uint32_t seed;
    /// Size of a pixel, in metres.
    float pixel;
};

template <class Pixel>
Picture Fill(int size, Pixel pixel) {
    Picture picture(size, size);
    ParallelRows(size, [&](int begin, int end) {
        for (int y = begin; y < end; ++y) {
            for (int x = 0; x < size; ++x) {
                // Samples the centre of the pixel: with a size of 4, the first column is at 0.125.
                // `pixel` must not change shared state, since ranges of rows may be painted at the
                // same time.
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
    // Without fins, their decal moves to the sides of the rear body.
    if (recipe.fins == 0) onFin = {0, 0, -recipe.length * 0.3f};
    float wingSize = std::min(2.6f, wing.rootChord * 0.42f), finSize = std::min(1.5f, recipe.finHeight * 0.5f);
    struct Spot {
        JetSkin::View view;
        Vector3 center;
        float size;
        int slot;
    };
    // Each wing has its own slot, while the two sides of the fins share slot 2 and those of the
    // nose slot 3. If spots overlap, the first one in this list wins.
    const Spot spots[] = {{JetSkin::Top, onWing, wingSize, 0}, {JetSkin::Top, {-onWing.x, 0, onWing.z}, wingSize, 1},
                          {JetSkin::Left, onFin, finSize, 2},  {JetSkin::Right, onFin, finSize, 2},
                          {JetSkin::Left, onNose, 0.9f, 3},    {JetSkin::Right, onNose, 0.9f, 3}};
    return Fill(size, [&](Vector2 uv) {
        for (const Spot& spot : spots) {
            // The scale converts metres to texture units, so the quotient is the distance in decal
            // sizes. Adding 0.5 maps the square around the centre to 0 to 1.
            Vector2 way = (uv - skin.At(spot.center, spot.view)) / (skin.Scale() * spot.size) + Vector2{0.5f, 0.5f};
            if (way.x < 0 || way.y < 0 || way.x > 1 || way.y > 1) continue;
            // The centre of slot 3 becomes (0.5 + 0.25, 0 + 0.25), the middle of the lower right
            // quarter.
            Vector2 corner{float(spot.slot % 2) / 2, spot.slot < 2 ? 0.5f : 0.0f};
            return Color{corner.x + way.x / 2, corner.y + way.y / 2, 1, 1};
        }
        return Color{0, 0, 0, 1};
    });
}

}  // namespace Art
