/*
 * Computes the colour of a sky in given directions from a recipe, several at once. A painter
 * builds each colour from back to front: a gradient by height, the sun's glow, stars, the sun's
 * disc, high wisps, cloud banks and at last the ground, so later layers cover earlier ones. Two
 * paths feed it: one takes a list of directions and returns float colours, the other derives
 * directions from the texels of six cube faces and packs the results to 8 bits. The painter only
 * reads the recipe, so parallel rows can share it.
 */
#include "art/Sky.h"

#include <algorithm>
#include <cstring>

#include "engine/generate/Lanes.h"
#include "engine/generate/ParallelRows.h"
#include "engine/generate/StableMath.h"

namespace Art {

void SkyRecipe::Describe(Fields& fields) {
    fields("seed", seed)("sunHeight", sunHeight)("sunHeading", sunHeading)("sunSize", sunSize)("sun", sun);
    fields("glow", glow)("zenith", zenith)("middle", middle)("horizon", horizon)("ground", ground);
    fields("wisps", wisps)("banks", banks)("cloud", cloud)("cloudShade", cloudShade)("stars", stars);
}

// Starts from the defaults in the header, which are the day, and overrides what differs. Sunset
// and night keep the default `sunHeading` and `banks`, so changing those changes all three skies.
SkyRecipe SkyRecipe::Preset(std::string_view name) {
    SkyRecipe recipe;
    if (name == "sunset") {
        recipe.sunHeight = 9;
        recipe.sunSize = 2.6f;
        recipe.sun = Color::Rgb(0xFFDCB0);
        recipe.glow = Color::Rgb(0xFFA860);
        recipe.zenith = Color::Rgb(0x27427C);
        recipe.middle = Color::Rgb(0x8E7DA2);
        recipe.horizon = Color::Rgb(0xFBAA72);
        recipe.ground = Color::Rgb(0x75667A);
        recipe.cloud = Color::Rgb(0xFFC9A0);
        recipe.cloudShade = Color::Rgb(0x75678A);
        recipe.wisps = 0.6f;
    } else if (name == "night") {
        // The moon is full: the sky is bright enough for hills and jets to stand out.
        recipe.sunHeight = 34;
        recipe.sunSize = 2.2f;
        recipe.sun = Color::Rgb(0xE8F0FF);
        recipe.glow = Color::Rgb(0x8DA5C4);
        recipe.zenith = Color::Rgb(0x0C1630);
        recipe.middle = Color::Rgb(0x1E3352);
        recipe.horizon = Color::Rgb(0x4C6783);
        recipe.ground = Color::Rgb(0x22344A);
        recipe.cloud = Color::Rgb(0x63788F);
        recipe.cloudShade = Color::Rgb(0x2C3F58);
        recipe.wisps = 0.3f;
        recipe.stars = 1;
    }
    return recipe;
}

// The heading turns from +z towards +x, and `flat` is the length that remains in the horizontal
// plane, so the result has length 1. The default 42 and 140 degrees give a `flat` of 0.74 and the
// direction (0.48, 0.67, -0.57).
Vector3 SkyRecipe::SunDirection() const {
    float height = sunHeight * DegreesToRadians, heading = sunHeading * DegreesToRadians;
    float flat = Stable::Cos(height);
    return {flat * Stable::Sin(heading), Stable::Sin(height), flat * Stable::Cos(heading)};
}

namespace SkyColoring {
namespace {

using Lanes::All, Lanes::Any, Lanes::Clamp01, Lanes::Colors, Lanes::Floats, Lanes::FractalNoise, Lanes::Fraction,
    Lanes::Ints, Lanes::Max, Lanes::Noise, Lanes::Points, Lanes::Pow, Lanes::SmoothStep, Lanes::Vectors, Lanes::Words;

/// Computes the colours of several directions at once.
class SkyPainter {
public:
    explicit SkyPainter(const SkyRecipe& recipe) : r(recipe), sun(recipe.SunDirection()) {}

    // `direction` must have length 1: its y serves as the sine of the height, and its dot product
    // with `sun` as the cosine of the angle between them.
    LANES Colors At(const Vectors& direction) const {
        const Floats height = direction.y, towardsSun = Dot(direction, All(sun));
        const Ints below = height <= AllGround;
        // Skips all layers if every lane shows the ground. In a mixed group, the Choose at the end
        // gives such lanes the ground's colour.
        if (!Any(~below)) return All(r.ground);
        // `middle` takes over completely at a y of 0.3125 (1 / 3.2), about 18 degrees up.
        Colors color = Lerp(All(r.horizon), All(r.middle), Pow(Clamp01(height * 3.2f), 0.8f));
        color = Lerp(color, All(r.zenith), SmoothStep(0.15f, 0.95f, height));
        // A wide and a narrow lobe add up to 0.85 at the sun. Clamping first keeps the half of the
        // sky that faces away from the sun free of glow.
        const Floats glow = Pow(Clamp01(towardsSun), 6) * 0.35f + Pow(Clamp01(towardsSun), 60) * 0.5f;
        color = Lerp(color, All(r.glow), glow * (1 - 0.4f * Clamp01(height)));
        if (r.stars > 0) color = Lerp(color, All(Color::White), r.stars * Stars(direction));
        AddDisc(color, towardsSun);
        AddWisps(color, direction, towardsSun);
        AddBanks(color, direction, towardsSun);
        // The edges run from high to low: the ground fades in from a y of 0.004 and is complete at
        // -0.05, so it meets the lanes below without a seam.
        return Choose(below, All(r.ground), Lerp(color, All(r.ground), SmoothStep(0.004f, AllGround, height)));
    }

private:
    /// Directions whose y is lower than this show only the ground.
    static constexpr float AllGround = -0.05f;

    LANES void AddDisc(Colors& color, Floats towardsSun) const {
        if (r.sunSize <= 0) return;
        // The cosine grows towards the centre, and the blend is half done at the sun's radius. A
        // diameter of 1.6 degrees fades in from 0.89 to 0.69 degrees off the centre.
        const float edge = Stable::Cos(r.sunSize / 2 * DegreesToRadians), soft = (1 - edge) * 0.25f;
        color = Lerp(color, All(r.sun), SmoothStep(edge - soft, edge + soft, towardsSun));
    }

    LANES void AddWisps(Colors& color, const Vectors& direction, Floats towardsSun) const {
        // In these lanes, the divisor below is at least 0.1. Other lanes may divide by zero at a y
        // of -0.08, but the Choose at the end drops their results.
        Ints seen = direction.y > 0.02f;
        if (r.wisps <= 0 || !Any(seen)) return;
        // A flat layer at a great height, stretched by the wind.
        const Points p{direction.x / (direction.y + 0.08f), direction.z / (direction.y + 0.08f)};
        // `patch` grows as the noise falls, and more wisps shift the limit. With 0.45 wisps,
        // patches start where the noise is below 0.16; with 0.6, they start below 0.43.
        const Floats patch = SmoothStep(0.25f, -0.35f, Noise(p * 0.45f, r.seed + 4) + 0.9f - 2 * r.wisps * 0.9f);
        seen &= patch > 0;
        if (!Any(seen)) return;
        const Points bent = p + Points{Noise(p * 0.9f, r.seed + 1), Noise(p * 0.9f, r.seed + 2)} * 0.5f;
        const Floats veil = FractalNoise(Points{bent.x * 0.7f, bent.y * 2.1f}, 6, r.seed + 3);
        const Floats cover = SmoothStep(0.02f, 0.75f, veil) * patch * SmoothStep(0.02f, 0.22f, direction.y);
        const Colors cloud = Lerp(All(r.cloud), All(r.glow), Pow(Clamp01(towardsSun), 8) * 0.4f);
        color = Choose(seen, Lerp(color, cloud, cover * 0.75f), color);
    }

    /// Adds banks of clouds along the horizon, which the sun lights from its side.
    LANES void AddBanks(Colors& color, const Vectors& direction, Floats towardsSun) const {
        const Floats flat = Lanes::Root(direction.x * direction.x + direction.z * direction.z);
        // Straight up or down, `flat` is 0 and there is no heading to compute.
        Ints seen = (direction.y <= 0.45f) & (flat > 0);
        if (r.banks <= 0 || !Any(seen)) return;
        // The headings form a ring of radius 3 in the noise, so the banks join up after a full
        // turn.
        const Vectors around{direction.x / flat * 3, direction.y * 13, direction.z / flat * 3};
        const Floats tall =
            r.banks * (0.16f + 0.18f * Noise(Vectors{around.x * 0.6f, All(0), around.z * 0.6f}, r.seed + 11));
        // Height in units of the bank's local height. With 0.5 banks, that is 0.08 where the noise
        // is 0. The lower limit keeps the divisor positive where the noise is strongly negative.
        const Floats above = direction.y / Max(tall, All(0.02f));
        constexpr float HighestHeap = 2.9f;  // maximum of the noise
        // Above 3.16 (2.9 * 0.9 + 0.55), `body` can't be positive, so this skips the costly
        // HeapAt. The two factors must match those of `body`.
        seen &= above <= HighestHeap * 0.9f + 0.55f;
        if (!Any(seen)) return;
        const Floats here = HeapAt(around);
        const Floats body = here * 0.9f + 0.55f - above;
        const Floats cover = SmoothStep(0, 0.12f, body) * SmoothStep(-0.03f, 0.02f, direction.y);
        seen &= cover > 0;
        if (!Any(seen)) return;
        // Compares the heap here with the heap a little nearer to the sun. If it thins out that
        // way, the difference is positive and this side is lit; equal values give 0.5 plus the
        // share for height.
        const Floats lit = Clamp01(0.5f + (here - HeapAt(around + All(sun * 0.55f))) * 1.5f + direction.y * 2.2f);
        Colors cloud = Lerp(All(r.cloudShade), All(r.cloud), lit);
        cloud = Lerp(cloud, All(r.glow), Pow(Clamp01(towardsSun), 10) * 0.35f);
        // Distant clouds take on the colour of the air in front of them.
        cloud = Lerp(cloud, All(r.horizon), 0.3f + 0.4f * SmoothStep(0.08f, 0, direction.y));
        color = Choose(seen, Lerp(color, cloud, cover * 0.92f), color);
    }
    LANES Floats HeapAt(const Vectors& p) const { return FractalNoise(p * 0.75f, 5, r.seed + 10); }

    // Cuts a sphere of radius 90 into unit cells, of which about one in 17 has a star. Its centre
    // lies between 0.4 and 0.6 of the cell on each axis and its radius is at most 0.4, so it stays
    // inside its cell and no neighbours have to be searched.
    LANES Floats Stars(const Vectors& direction) const {
        const Vectors p = direction * 90;
        const Floats x = Lanes::Floor(p.x), y = Lanes::Floor(p.y), z = Lanes::Floor(p.z);
        const Words hash = Lanes::HashCell(__builtin_convertvector(x, Ints), __builtin_convertvector(y, Ints),
                                           __builtin_convertvector(z, Ints), r.seed + 20);
        const Ints stands = hash % 17 == 0;
        if (!Any(stands)) return All(0);
        const Vectors place{x + 0.4f + 0.2f * Fraction(hash, 5), y + 0.4f + 0.2f * Fraction(hash, 10),
                            z + 0.4f + 0.2f * Fraction(hash, 15)};
        // Only a few stars are bright, and these are larger. All are at least as large as a pixel, because smaller ones
        // would look like crosses.
        const Floats share = Fraction(Lanes::Hash(hash)), bright = share * share * share * share;
        const Floats size = 0.24f + 0.16f * bright;
        const Vectors way = p - place;
        const Floats light = SmoothStep(1, 0.1f, Lanes::Root(Dot(way, way)) / size) *
                             (0.18f + 0.82f * bright * bright) * SmoothStep(0, 0.25f, direction.y);
        return stands ? light : All(0);
    }

    // A reference, not a copy: the recipe must outlive the painter.
    const SkyRecipe& r;
    Vector3 sun;
};

/// Returns the directions that texels of a cube texture show. x and y range from -1 to 1, in the order of the texels in
/// memory.
LANES Vectors FaceDirections(int face, Floats x, Floats y) {
    // These vectors end on the surface of the cube, so the caller has to normalise them.
    const Floats one = All(1);
    switch (face) {
        case 0:
            return {one, -y, -x};
        case 1:
            return {-one, -y, x};
        case 2:
            return {x, one, y};
        case 3:
            return {x, -one, -y};
        case 4:
            return {x, -y, one};
        default:
            return {-x, -y, -one};
    }
}

/// Packs colours to 8 bits with a little noise, which hides the visible steps in smooth gradients.
LANES Words Dither(const Colors& color, Ints x, Ints y) {
    // At most half of an 8-bit step up or down, and equal for the three channels, so that it
    // changes brightness rather than tint.
    const Floats noise = (Fraction(Lanes::HashCell(x, y, 9)) - 0.5f) / 255;
    return Lanes::Pack({color.r + noise, color.g + noise, color.b + noise}, All(1));
}

void PaintDirections(const SkyRecipe& recipe, std::span<const Vector3> directions, std::span<Color> colors) {
    const SkyPainter painter(recipe);
    Lanes::Run([&]() __attribute__((always_inline)) {
        for (size_t first = 0; first < directions.size(); first += Lanes::Count) {
            const size_t count = std::min(size_t(Lanes::Count), directions.size() - first);
            // Fills all lanes with the first direction, so that a last group with fewer directions
            // still has valid values in the spare ones. `colors` must be at least as long as
            // `directions`.
            Vectors ways = All(directions[first]);
            for (size_t i = 1; i < count; ++i) {
                const Vector3 way = directions[first + i];
                ways.x[i] = way.x, ways.y[i] = way.y, ways.z[i] = way.z;
            }
            const Colors made = painter.At(Normalized(ways));
            for (size_t i = 0; i < count; ++i) colors[first + i] = {made.r[i], made.g[i], made.b[i], 1};
        }
    });
}

std::array<Picture, 6> PaintFaces(const SkyRecipe& recipe, int size) {
    const SkyPainter painter(recipe);
    std::array<Picture, 6> faces;
    faces.fill(Picture(size, size));
    // Treats the faces as one tall picture to divide the work. With a size of 512, row 1030 is row
    // 6 of face 2. Each row writes only its own texels, so no lock is needed.
    ParallelRows(size * 6, [&](int begin, int end) {
        Lanes::Run([&]() __attribute__((always_inline)) {
            for (int row = begin; row < end; ++row) {
                const int face = row / size, y = row % size;
                const Floats v = All((float(y) + 0.5f) / float(size) * 2 - 1);
                for (int x = 0; x < size; x += Lanes::Count) {
                    const Ints columns = x + Ints{0, 1, 2, 3, 4, 5, 6, 7};
                    const Floats u = (__builtin_convertvector(columns, Floats) + 0.5f) / float(size) * 2 - 1;
                    const Words texels =
                        Dither(painter.At(Normalized(FaceDirections(face, u, v))), columns, Ints{} + y);
                    // The last group may extend past the end of the row: with a size of 20, only 4
                    // texels are copied at column 16.
                    std::memcpy(&faces[size_t(face)].At(x, y), &texels,
                                size_t(std::min(Lanes::Count, size - x)) * sizeof(uint32_t));
                }
            }
        });
    });
    return faces;
}

}  // namespace
}  // namespace SkyColoring

// Takes the same path as a list of directions. Unlike PaintSky, neither adds noise to the colours.
Color SkyColor(const SkyRecipe& recipe, Vector3 direction) {
    Color color;
    SkyColors(recipe, {&direction, 1}, {&color, 1});
    return color;
}

void SkyColors(const SkyRecipe& recipe, std::span<const Vector3> directions, std::span<Color> colors) {
    SkyColoring::PaintDirections(recipe, directions, colors);
}

std::array<Picture, 6> PaintSky(const SkyRecipe& recipe, int size) {
    return SkyColoring::PaintFaces(recipe, size);
}

}  // namespace Art
