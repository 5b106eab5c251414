/*
 * Turns a density field into a mesh of soft, camera-facing squares. Build runs first: it samples
 * the field, settles each puff's place, size and colour, and lays out the triangles. Face then
 * sorts the puffs and writes their vertices for where the camera stands, so it has to run again
 * when the camera moves, and it does nothing while camera is unset. The texture with the four puff
 * pictures is painted once for each world and shared through PuffTexture.
 */
#include "scenes/combat/Clouds.h"

#include <algorithm>

#include "engine/generate/Noise.h"
#include "engine/render/PictureFile.h"
#include "engine/world/World.h"

using namespace Engine;

static const RegisterComponents<PuffClouds> registered;

namespace {

Picture PaintPuffs() {
    constexpr int Side = 128;
    Picture picture(Side * 2, Side * 2);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // Each quarter of the picture has its own seed, 5 to 8, and so its own shape. Pixel
            // (200, 10) lies in the second quarter and gets 6.
            const auto seed = uint32_t(x / Side + y / Side * 2 + 5);
            const Vector2 place{float(x % Side) / Side * 2 - 1, float(y % Side) / Side * 2 - 1};
            // The noise moves the distance from the middle in and out, which frays the round edge.
            const float ragged = Length(place) + FractalNoise(place * 2.2f, 4, seed) * 0.42f;
            // The first factor thins out towards the ragged edge. The second falls to 0 over the
            // last sixth of the radius, so no puff touches the border of its quarter and shows up
            // in its neighbour.
            const float thick = Clamp01((0.92f - ragged) * 1.5f) * Clamp01((1 - Length(place)) * 6);
            const float light = 0.9f + 0.1f * FractalNoise(place * 3.5f + Vector2{7, 3}, 3, seed);
            // The colour stays near white, to be tinted by the vertices. The alpha is a smooth
            // step: a thickness of 0.25 gives 0.16, while 0.5 stays 0.5.
            picture.At(x, y) = PackColor({light, light, light, thick * thick * (3 - 2 * thick)});
        }
    }
    return picture;
}

struct PuffPicture {
    std::shared_ptr<Texture> texture;
    PuffPicture() {
        TextureOptions options;
        options.filter = TextureFilter::Trilinear;
        options.mipmaps = true;
        texture = MakeTexture(PaintPuffs(), options);
    }
};
WorldLocal<PuffPicture> puffPicture;

/// Of a field, in steps of voxels.
struct Sampler {
    const CloudField& field;
    const CloudRecipe& recipe = field.Recipe();

    float At(int x, int y, int z) const {
        // Outside of the field the air is empty, so callers may step over its border without
        // checking.
        if (x < 0 || y < 0 || z < 0 || x >= recipe.columns || y >= recipe.layers || z >= recipe.rows) return 0;
        const int index = x + recipe.columns * (y + recipe.layers * z);
        return float(field.Density()[size_t(index)]) / 255;
    }
    Vector3 Voxel() const {
        return {recipe.size.x / float(recipe.columns), recipe.size.y / float(recipe.layers),
                recipe.size.z / float(recipe.rows)};
    }
    // Voxel 0 lies at the low corner of the field's box, and half the number of columns, layers
    // and rows at its center.
    Vector3 PlaceOf(Vector3 voxel) const { return recipe.center - recipe.size / 2 + Scale(voxel, Voxel()); }
    /// How much of the sun gets there.
    float Light(int x, int y, int z, Vector3 toSun) const {
        float shade = 0;
        // Adds up the density at five points, 75 to 375 units towards the sun. A free way gives 1,
        // and five full voxels give exp(-2.5), about 0.08.
        for (int step = 1; step <= 5; ++step) {
            const Vector3 way = toSun * (float(step) * 75);
            const Vector3 voxel = Voxel();
            shade += At(x + int(way.x / voxel.x), y + int(way.y / voxel.y), z + int(way.z / voxel.z));
        }
        return std::exp(-shade * 0.5f);
    }
};

}  // namespace

const std::shared_ptr<Texture>& PuffTexture() {
    return puffPicture->texture;
}

void PuffClouds::Build(const CloudField& field, const SkyRecipe& sky) {
    const Sampler sampler{field};
    const CloudRecipe& recipe = field.Recipe();
    // Seeded by the recipe, so the same field gives the same clouds. The braces below draw their
    // numbers from left to right; adding or moving a draw changes the puffs that follow.
    Random random(recipe.seed);
    puffs.clear();
    // Looks at one voxel in 16. The jitter of up to 1 or 1.5 voxels hides the grid that this would
    // leave.
    for (int z = 0; z < recipe.rows; z += 2) {
        for (int y = 0; y < recipe.layers; y += 4) {
            for (int x = 0; x < recipe.columns; x += 2) {
                const float density = sampler.At(x, y, z);
                if (density < 0.5f) continue;
                const float light = sampler.Light(x, y, z, sky.SunDirection());
                const Vector3 jitter{random.Range(-1.0f, 1.0f), random.Range(-1.5f, 1.5f), random.Range(-1.0f, 1.0f)};
                const Color color = Lerp(sky.cloudShade * 0.92f, sky.cloud, light);
                puffs.push_back({sampler.PlaceOf(Vector3{float(x), float(y), float(z)} + jitter),
                                 random.Range(300.0f, 470.0f), random.Range(-40.0f, 40.0f), random.Range(0, 4),
                                 color.WithAlpha(0.9f)});
            }
        }
    }
    auto material = Material::Create("Particle");
    material->Set("_MainTex", PuffTexture());
    material->Set("_Softness", 60.0f);
    material->SetQueue(2950);
    SetSharedMaterial(material);
    castShadows = false;
    mesh = faces;
    faces->vertices.resize(puffs.size() * 4);
    // Two triangles for each square: puff 1 gets 4, 5, 6 and 4, 6, 7. These stay as they are,
    // because Face writes the vertices themselves in drawing order.
    for (uint32_t i = 0; i < uint32_t(puffs.size()); ++i) {
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) faces->indices.push_back(i * 4 + corner);
    }
}

void PuffClouds::Face() {
    if (!camera) return;
    const Entity& eye = camera->Owner();
    const Vector3 from = eye.Position();
    const Vector3 forward = eye.Forward(), right = eye.Right(), up = eye.Up();
    order.clear();
    // Negated, so that an ascending sort puts the farthest first, as blending needs: distances 10
    // and 20 become -100 and -400, and -400 leads. Squares are enough for comparing.
    for (size_t i = 0; i < puffs.size(); ++i) order.emplace_back(-LengthSquared(puffs[i].position - from), int(i));
    std::sort(order.begin(), order.end());
    size_t vertex = 0;
    for (auto [distance, index] : order) {
        const Puff& puff = puffs[size_t(index)];
        // Puffs fade before the camera flies through them, and turn towards it, not towards its picture.
        const float away = std::sqrt(-distance);
        // A puff of size 400 is invisible up to a distance of 100 and reaches its full alpha at
        // 340.
        const float alpha = puff.color.a * Clamp01((away - puff.size * 0.25f) / (puff.size * 0.6f));
        const uint32_t color = PackColor(puff.color.WithAlpha(alpha));
        // Right at the puff there is no direction to divide out, so the camera's own serves
        // instead.
        const Vector3 way = away > 1 ? (puff.position - from) / away : forward;
        const Vector3 side = Normalized(Cross(up, way)), top = Cross(way, side);
        const float turn = puff.turn * DegreesToRadians, c = std::cos(turn), s = std::sin(turn);
        // Half the size, because set goes from -1 to 1 along both axes.
        const Vector3 x = (side * c + top * s) * (puff.size / 2), y = (top * c - side * s) * (puff.size / 2);
        // The lower corner of the puff's quarter in the texture: picture 3 starts at (0.5, 0.5).
        const Vector2 corner{float(puff.picture % 2) / 2, float(puff.picture / 2) / 2};
        auto set = [&](float u, float v) {
            faces->vertices[vertex++] = {
                puff.position + x * (u * 2 - 1) + y * (v * 2 - 1), {}, corner + Vector2{u, v} / 2, color};
        };
        set(0, 0);
        set(0, 1);
        set(1, 1);
        set(1, 0);
    }
    (void)right;
    // The box moves along with the camera, so the clouds aren't culled as out of view.
    faces->bounds = {from, {30000, 30000, 30000}};
    faces->Changed();
}
