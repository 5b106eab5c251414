#include "art/Sky.h"

#include <algorithm>
#include <cmath>

#include "engine/generate/Noise.h"
#include "engine/generate/ParallelRows.h"
#include "engine/generate/StableMath.h"

namespace Art {

using Stable::SmoothStep;

void SkyRecipe::Describe(Fields& fields) {
    fields("seed", seed)("sunHeight", sunHeight)("sunHeading", sunHeading)("sunSize", sunSize)("sun", sun);
    fields("glow", glow)("zenith", zenith)("middle", middle)("horizon", horizon)("ground", ground);
    fields("wisps", wisps)("banks", banks)("cloud", cloud)("cloudShade", cloudShade)("stars", stars);
}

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
        // Full moon: the air glows enough for hills and jets to stand out against it.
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

Vector3 SkyRecipe::SunDirection() const {
    float height = sunHeight * DegreesToRadians, heading = sunHeading * DegreesToRadians;
    float flat = Stable::Cos(height);
    return {flat * Stable::Sin(heading), Stable::Sin(height), flat * Stable::Cos(heading)};
}

namespace {

class SkyPainter {
public:
    explicit SkyPainter(const SkyRecipe& recipe) : r(recipe), sun(recipe.SunDirection()) {}

    Color At(Vector3 direction) const {
        float height = direction.y, towardsSun = Dot(direction, sun);
        if (height <= AllGround) return r.ground.WithAlpha(1);
        Color color = Lerp(r.horizon, r.middle, Stable::Pow(Clamp01(height * 3.2f), 0.8f));
        color = Lerp(color, r.zenith, SmoothStep(0.15f, 0.95f, height));
        float glow = Stable::Pow(Clamp01(towardsSun), 6) * 0.35f + Stable::Pow(Clamp01(towardsSun), 60) * 0.5f;
        color = Lerp(color, r.glow, glow * (1 - 0.4f * Clamp01(height)));
        if (r.stars > 0) color = Lerp(color, Color::White, r.stars * Star(direction));
        color = Disc(color, towardsSun);
        color = Wisps(color, direction, towardsSun);
        color = Banks(color, direction, towardsSun);
        return Lerp(color, r.ground, SmoothStep(0.004f, AllGround, height)).WithAlpha(1);
    }

private:
    /// How high a direction points from which on down there is nothing but ground.
    static constexpr float AllGround = -0.05f;

    Color Disc(Color color, float towardsSun) const {
        if (r.sunSize <= 0) return color;
        float edge = Stable::Cos(r.sunSize / 2 * DegreesToRadians), soft = (1 - edge) * 0.25f;
        return Lerp(color, r.sun, SmoothStep(edge - soft, edge + soft, towardsSun));
    }

    Color Wisps(Color color, Vector3 direction, float towardsSun) const {
        if (r.wisps <= 0 || direction.y <= 0.02f) return color;
        // A flat layer high above, drawn out by the wind.
        Vector2 p{direction.x / (direction.y + 0.08f), direction.z / (direction.y + 0.08f)};
        float patch = SmoothStep(0.25f, -0.35f, Noise(p * 0.45f, r.seed + 4) + 0.9f - 2 * r.wisps * 0.9f);
        if (patch <= 0) return color;
        Vector2 bent = p + Vector2{Noise(p * 0.9f, r.seed + 1), Noise(p * 0.9f, r.seed + 2)} * 0.5f;
        float veil = FractalNoise(Vector2{bent.x * 0.7f, bent.y * 2.1f}, 6, r.seed + 3);
        float cover = SmoothStep(0.02f, 0.75f, veil) * patch * SmoothStep(0.02f, 0.22f, direction.y);
        return Lerp(color, Lerp(r.cloud, r.glow, Stable::Pow(Clamp01(towardsSun), 8) * 0.4f), cover * 0.75f);
    }

    /// Heaps of cloud along the horizon, lit from the sun's side.
    Color Banks(Color color, Vector3 direction, float towardsSun) const {
        float flat = std::sqrt(direction.x * direction.x + direction.z * direction.z);
        if (r.banks <= 0 || direction.y > 0.45f || flat <= 0) return color;
        Vector3 around{direction.x / flat * 3, direction.y * 13, direction.z / flat * 3};
        auto heap = [&](Vector3 p) { return FractalNoise(p * 0.75f, 5, r.seed + 10); };
        float tall = r.banks * (0.16f + 0.18f * Noise(Vector3{around.x * 0.6f, 0, around.z * 0.6f}, r.seed + 11));
        const float above = direction.y / std::max(tall, 0.02f);
        constexpr float HighestHeap = 2.9f;  // that noise can make
        if (above > HighestHeap * 0.9f + 0.55f) return color;
        const float here = heap(around);
        float body = here * 0.9f + 0.55f - above;
        float cover = SmoothStep(0, 0.12f, body) * SmoothStep(-0.03f, 0.02f, direction.y);
        if (cover <= 0) return color;
        float lit = Clamp01(0.5f + (here - heap(around + sun * 0.55f)) * 1.5f + direction.y * 2.2f);
        Color cloud = Lerp(r.cloudShade, r.cloud, lit);
        cloud = Lerp(cloud, r.glow, Stable::Pow(Clamp01(towardsSun), 10) * 0.35f);
        // Far things take the colour of the air before them.
        return Lerp(color, Lerp(cloud, r.horizon, 0.3f + 0.4f * SmoothStep(0.08f, 0, direction.y)), cover * 0.92f);
    }

    float Star(Vector3 direction) const {
        Vector3 p = direction * 90;
        int x = int(std::floor(p.x)), y = int(std::floor(p.y)), z = int(std::floor(p.z));
        uint32_t hash = HashCell(x, y, z, r.seed + 20);
        if (hash % 7 != 0) return 0;
        Vector3 place{float(x) + 0.4f + 0.2f * HashFraction(hash, 5), float(y) + 0.4f + 0.2f * HashFraction(hash, 10),
                      float(z) + 0.4f + 0.2f * HashFraction(hash, 15)};
        // Not smaller than a pixel, or they would look like crosses; few are bright.
        constexpr float Size = 0.38f;
        const float bright = HashFraction(HashBits(hash));
        return SmoothStep(Size, 0.05f, Distance(p, place)) * (0.12f + 0.88f * bright * bright * bright) *
               SmoothStep(0, 0.25f, direction.y);
    }

    const SkyRecipe& r;
    Vector3 sun;
};

/// What a cube map's texel shows, with x and y from -1 to 1 in the order of its memory.
Vector3 FaceDirection(int face, float x, float y) {
    switch (face) {
        case 0:
            return {1, -y, -x};
        case 1:
            return {-1, -y, x};
        case 2:
            return {x, 1, y};
        case 3:
            return {x, -1, -y};
        case 4:
            return {x, -y, 1};
        default:
            return {-x, -y, -1};
    }
}

/// Half a step of noise hides the steps of slow gradients.
uint32_t Dither(Color color, int x, int y) {
    float noise = (HashFraction(HashCell(x, y, 9)) - 0.5f) / 255;
    return PackColor({color.r + noise, color.g + noise, color.b + noise, 1});
}

}  // namespace

Color SkyColor(const SkyRecipe& recipe, Vector3 direction) {
    return SkyPainter(recipe).At(Normalized(direction));
}

std::array<Picture, 6> PaintSky(const SkyRecipe& recipe, int size) {
    SkyPainter painter(recipe);
    std::array<Picture, 6> faces;
    faces.fill(Picture(size, size));
    ParallelRows(size * 6, [&](int begin, int end) {
        for (int row = begin; row < end; ++row) {
            int face = row / size, y = row % size;
            for (int x = 0; x < size; ++x) {
                float u = (float(x) + 0.5f) / float(size) * 2 - 1, v = (float(y) + 0.5f) / float(size) * 2 - 1;
                faces[size_t(face)].At(x, y) = Dither(painter.At(Normalized(FaceDirection(face, u, v))), x, y);
            }
        }
    });
    return faces;
}

}  // namespace Art
