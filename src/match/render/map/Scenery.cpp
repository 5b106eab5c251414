/*
 * Turns the recipes for terrain, sky and clouds into entities, textures and lighting below a
 * parent entity. Ground and sky pictures are fetched under a text key made from their recipe, and
 * the functions that paint ahead must build exactly the same keys to be of use. The parent's
 * SceneLightingVariants connects the parts: it is added with the skies, and clouds and shadows
 * register with it so that later switches reach them. Skies therefore come first, and the land
 * comes before the sea, which takes it for its foam.
 */
#include "match/render/map/Scenery.h"

#include <mutex>

#include "art/TerrainPaint.h"
#include "engine/base/Format.h"
#include "engine/generate/KeptPictures.h"
#include "engine/generate/Noise.h"
#include "engine/generate/ParallelRows.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/Lighting.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Renderer.h"
#include "match/map/MapGround.h"
#include "match/render/clouds/CloudNoise.h"
#include "match/render/clouds/CloudShadows.h"
#include "match/render/map/MapQuality.h"
#include "match/render/map/SceneLightingVariants.h"
#include "match/render/shadows/ShadowProbe.h"
#include "match/render/shadows/ShadowQualityController.h"
#include "match/render/terrain/HarroTerrainRenderer.h"
#include "match/render/water/HarroWaterRenderer.h"
#include "match/render/water/WaterQuality.h"

namespace Stratolance::Match {

using Engine::Entity, Engine::Material, Art::Terrain, Engine::Vector3;

namespace {

/// Height in metres below which the ground can't be seen.
constexpr float DeepSea = -45;
/// Side in pixels of the detail texture that shows the ground close up.
constexpr int GrainSide = 512;
// The grain has no recipe, so this text is its entire key. Change it whenever PaintStones or
// PaintGroundGrain draws something different, or a picture kept under the old key could still be
// used.
constexpr const char* GrainSource = "ground grain 3";

/// Returns the cache key of the ground's picture: everything that decides how it looks.
std::string GroundSource(const Art::TerrainRecipe& recipe, int side) {
    // The side is part of the key because the same recipe at another size is another picture.
    return Engine::Format("ground {0} {1}", side, Engine::ToJsonText(recipe));
}
std::string SkySource(const Art::SkyRecipe& recipe, int side) {
    return Engine::Format("sky {0} {1}", side, Engine::ToJsonText(recipe));
}

std::shared_ptr<Engine::Texture> HeightMapOf(const Terrain& terrain) {
    Engine::TextureOptions options;
    options.width = options.height = terrain.Resolution();
    options.format = Engine::TextureFormat::R16;
    return Engine::Texture::Create(options, std::as_bytes(terrain.Samples()));
}

/// Red is the normal's X component, green its Z component.
std::shared_ptr<Engine::Texture> NormalMapOf(const Terrain& terrain) {
    const int side = terrain.Resolution();
    Engine::TextureOptions options;
    options.width = options.height = side;
    options.format = Engine::TextureFormat::Rg8;
    // Without drawing, a texture of the right size is enough, and the work for the texels is
    // saved.
    if (!Engine::GraphicsDevice::Current().Draws()) return Engine::Texture::Create(options);
    std::vector<uint8_t> texels(size_t(side) * size_t(side) * 2);
    Engine::ParallelRows(side, [&](int begin, int end) {
        for (int row = begin; row < end; ++row) {
            for (int column = 0; column < side; ++column) {
                // Differences between the neighbours on both sides, which are two spacings apart;
                // hence the 2 in the normal's Y. At the border this asks for column or row -1 and
                // side, so SampleHeight has to accept them.
                const float x = terrain.SampleHeight(column - 1, row) - terrain.SampleHeight(column + 1, row),
                            z = terrain.SampleHeight(column, row - 1) - terrain.SampleHeight(column, row + 1);
                const Vector3 normal = Normalized(Vector3{x, 2 * terrain.Spacing(), z});
                uint8_t* texel = &texels[size_t(row * side + column) * 2];
                // Maps -1 to 1 onto 0 to 255, with 128 for flat ground. Ground that rises one
                // metre per metre along X has a normal X of -0.707, which is stored as 37.
                texel[0] = uint8_t(normal.x * 127.5f + 128);
                texel[1] = uint8_t(normal.z * 127.5f + 128);
            }
        }
    });
    return Engine::Texture::Create(options, std::as_bytes(std::span(texels)));
}

/// Paints a tileable detail texture of stone, soil and sand. Red and green are slopes, blue is the height. Cracks and
/// pebbles make it look like rock; soft noise alone would look like fog.
Engine::Picture PaintStones() {
    constexpr int Side = GrainSide / 2;
    std::vector<float> heights(Side * Side);
    // Both functions repeat after the given number of cells. nearest returns the distances to the two closest random
    // points; hills returns smooth noise.
    const auto nearest = [](float x, float y, int cells, uint32_t seed) {
        // Squared distances, with the roots taken at the end. 9 is more than the point in the
        // middle cell can be away, so both values get replaced.
        float first = 9, second = 9;
        for (int i = 0; i < 9; ++i) {
            const int cx = int(std::floor(x)) + i % 3 - 1, cy = int(std::floor(y)) + i / 3 - 1;
            // The hash takes the wrapped cell, which makes the pattern repeat, but the distance
            // below uses the unwrapped one, so that it stays continuous across the tile's edge.
            // Adding cells once is enough, because bending moves a position by at most 0.06 of the
            // tile.
            const uint32_t hash = Engine::HashCell((cx + cells) % cells, (cy + cells) % cells, seed);
            const float dx = float(cx) + Engine::HashFraction(hash) - x,
                        dy = float(cy) + Engine::HashFraction(hash, 16) - y;
            const float away = dx * dx + dy * dy;
            // Must run before first changes, because a new closest point pushes the old one into
            // second place. With 0.2 and 0.5, a distance of 0.1 gives 0.1 and 0.2, while 0.3 gives
            // 0.2 and 0.3.
            second = std::min(second, std::max(first, away));
            first = std::min(first, away);
        }
        return Engine::Vector2{std::sqrt(first), std::sqrt(second)};
    };
    const auto hills = [](float x, float y, int cells, uint32_t seed) {
        const int cx = int(std::floor(x)), cy = int(std::floor(y));
        const auto corner = [&](int i, int j) {
            return Engine::HashFraction(Engine::HashCell((cx + i + cells) % cells, (cy + j + cells) % cells, seed));
        };
        float u = x - float(cx), v = y - float(cy);
        // Eases the blend so that its slope is zero at the cell borders; a linear blend would show
        // creases there. A quarter of the way becomes about 0.16.
        u = u * u * (3 - 2 * u), v = v * v * (3 - 2 * v);
        return Engine::Lerp(Engine::Lerp(corner(0, 0), corner(1, 0), u), Engine::Lerp(corner(0, 1), corner(1, 1), u),
                            v);
    };
    Engine::ParallelRows(Side, [&](int begin, int end) {
        for (int y = begin; y < end; ++y) {
            for (int x = 0; x < Side; ++x) {
                const float u = float(x) / Side, v = float(y) / Side;
                // Bends the position before looking for the nearest points, so that cracks don't
                // run straight. The shifts are at most 0.045 and 0.015 of the tile, and the whole
                // numbers 7 and 23 keep the result tileable.
                const float bentU = u + 0.09f * (hills(u * 7, v * 7, 7, 40) - 0.5f) +
                                    0.03f * (hills(u * 23, v * 23, 23, 41) - 0.5f),
                            bentV = v + 0.09f * (hills(u * 7, v * 7, 7, 42) - 0.5f) +
                                    0.03f * (hills(u * 23, v * 23, 23, 43) - 0.5f);
                float height = 0, strength = 0.5f;
                uint32_t seed = 31;
                // Five layers with 5, 10, 20, 40 and 80 cells. Each finer one has 0.66 of the
                // previous strength and its own seed, so that the layers don't repeat each other's
                // shapes.
                for (int cells = 5; cells <= 80; cells *= 2, strength *= 0.66f, ++seed) {
                    const auto scale = float(cells);
                    // Ridges, and tilted faces that end in cracks in some places
                    const float ridge = 1 - std::abs(2 * hills(u * scale * 2, v * scale * 2, cells * 2, seed) - 1);
                    const auto [first, second] = nearest(bentU * scale, bentV * scale, cells, seed);
                    const float cracked = hills(u * 5, v * 5, 5, seed + 9);
                    // Is 1 on the border between two cells, where both points are equally far
                    // away, and 0 once the distances differ by 0.2. Squaring cracked below limits
                    // cracks to some areas: at 0.3, only 9 percent of the depth remains.
                    const float crack = 1 - std::min((second - first) * 5, 1.0f);
                    height +=
                        strength * (0.9f * (ridge - 0.6f) + 0.8f * (0.45f - first) - 0.7f * crack * cracked * cracked);
                }
                heights[size_t(y * Side + x)] = height;
            }
        }
    });
    // The mask wraps coordinates, so slopes match across the tile's edges: -1 becomes 255 and 256
    // becomes 0. This works only while Side is a power of two.
    const auto at = [&](int x, int y) { return heights[size_t((y & (Side - 1)) * Side + (x & (Side - 1)))]; };
    Engine::Picture picture(Side, Side);
    for (int y = 0; y < Side; ++y) {
        for (int x = 0; x < Side; ++x) {
            // In all three channels 0.5 is neutral: no slope in red and green, height zero in
            // blue.
            picture.At(x, y) =
                Engine::PackColor({0.5f + (at(x - 1, y) - at(x + 1, y)) * 0.8f,
                                   0.5f + (at(x, y - 1) - at(x, y + 1)) * 0.8f, 0.5f + at(x, y) * 0.55f, 1});
        }
    }
    return picture;
}

/// Adds a smaller version of the stones in the alpha channel, so that the shader gets both scales with one texture
/// read.
Engine::Picture PaintGroundGrain() {
    // Must be a whole number. The small copy then fits exactly seven times into the tile and has
    // no seam at its edge.
    constexpr int Smaller = 7;
    const Engine::Picture stones = PaintStones();
    const int side = stones.width;
    const auto at = [&](int x, int y) {
        // The remainder wraps only coordinates that aren't negative, which the callers ensure.
        return Engine::UnpackColor(stones.pixels[size_t(y % side * side + x % side)]);
    };
    /// Interpolates between pixel centres.
    const auto smooth = [&](float x, float y) {
        const int column = int(x), row = int(y);
        const float right = x - float(column), up = y - float(row);
        return Lerp(Lerp(at(column, row), at(column + 1, row), right),
                    Lerp(at(column, row + 1), at(column + 1, row + 1), right), up);
    };
    Engine::Picture picture(GrainSide, GrainSide);
    for (int y = 0; y < GrainSide; ++y) {
        for (int x = 0; x < GrainSide; ++x) {
            // Two pixels here cover one of the stones, matched at their centres. Adding side keeps
            // the coordinate positive without changing the result: x = 0 gives 255.75, which
            // blends a quarter of pixel 255 with three quarters of pixel 0.
            const float across = (float(x) + 0.5f) / 2 - 0.5f + float(side),
                        along = (float(y) + 0.5f) / 2 - 0.5f + float(side);
            picture.At(x, y) = PackColor(smooth(across, along).WithAlpha(smooth(across * Smaller, along * Smaller).b));
        }
    }
    return picture;
}

std::shared_ptr<HarroTerrain> MakeTerrainAsset(const Terrain& terrain, int pictureSize) {
    const Art::TerrainRecipe& recipe = terrain.Recipe();
    auto asset = std::make_shared<HarroTerrain>();
    // Heights count from the recipe's bottom, so the entity that shows this asset has to stand at
    // that height, as ShowLand arranges.
    asset->size = {recipe.size, recipe.ceiling - recipe.bottom, recipe.size};
    asset->heightMap = HeightMapOf(terrain);
    asset->normalMap = NormalMapOf(terrain);
    Engine::TextureOptions options;
    options.filter = Engine::TextureFilter::Trilinear;
    options.mipmaps = true;
    options.anisotropy = 4;
    options.width = options.height = pictureSize;
    asset->colorMap = MakeTexture(options, [&] {
        return Engine::KeptPictures().Get(GroundSource(recipe, pictureSize),
                                          [&] { return PaintTerrain(terrain, pictureSize); });
    });
    asset->colorMapMode = ColorMapMode::Tint;
    // Two layers of detail at different scales, so that the ground never looks flat and its pattern doesn't visibly
    // repeat.
    options.wrap = Engine::TextureWrap::Repeat;
    // The grain inherits filter, mipmaps and anisotropy from the colour map's options. Only
    // wrapping and size differ, so these may change only after the colour map is made.
    options.width = options.height = GrainSide;
    const auto grain = MakeTexture(options, [] { return Engine::KeptPictures().Get(GrainSource, PaintGroundGrain); });
    const auto layer = [&](float perMetre, float light, float bumps) {
        TerrainLayer layer;
        layer.texture = grain;
        layer.scaleAndOffset = {perMetre, perMetre, 0, 0};
        layer.colorBase = {0.55f, 0.55f, 0.55f, 1};
        layer.colorTop = {light, light, light, 1};
        layer.normalStrength = bumps;
        return layer;
    };
    // The tiles are about 91 and 699 metres wide. Their ratio, roughly 7.7, isn't a whole number,
    // so the edges of the two patterns rarely meet.
    asset->layers = {layer(0.011f, 1.55f, 1.4f), layer(0.00143f, 1.35f, 1.8f)};
    // Bushes grow only on maps whose grass is more green than red; a sandy or brown recipe gets no
    // vegetation layer.
    if (recipe.grass.g > recipe.grass.r) {
        auto bushes = Material::Create("Harro RP/Harro Vegetation");
        if (bushes) bushes->Set("_ColorMap", asset->colorMap);
        asset->vegetationLayers = {{.material = std::move(bushes), .lodBias = 2}};
    }
    // The asset isn't a component, so it is enabled by hand, once its textures and layers are
    // complete.
    asset->OnEnable();
    return asset;
}

}  // namespace

void ShowLand(Entity& parent, const std::shared_ptr<const Terrain>& terrain, int pictureSize) {
    const float bottom = terrain->Recipe().bottom;
    Entity& land = Entity::Create("Land", &parent);
    // Stays inactive until the asset, the settings and the bounds of the segments are filled in,
    // so that the renderer doesn't start with half of them.
    land.SetActive(false);
    land.SetPosition({0, bottom, 0});
    auto& renderer = land.Add<HarroTerrainRenderer>();
    renderer.terrainAsset = MakeTerrainAsset(*terrain, pictureSize);
    renderer.segments = 32;
    // Heights are sampled at texel centres, so each segment extends slightly into the next one.
    renderer.inflateBounds = 2 * terrain->Spacing();
    renderer.lodSettings.lodEndDist = 6400;
    renderer.lodSettings.maxLodLevel = 3;
    renderer.useYClipping = true;
    renderer.yClipThreshold = DeepSea;
    renderer.useEnvironmentReflections = renderer.useSpecularHighlights = false;
    const float share = 1 / float(renderer.segments);
    // Fills the bounds row by row, so a segment's index is row * segments + column, 1024 in total.
    // Positions and sizes are shares of the map's side. Heights become relative to the entity:
    // with a bottom of -60, ground at 12 is passed as 72.
    for (int row = 0; row < renderer.segments; ++row) {
        for (int column = 0; column < renderer.segments; ++column) {
            const float x = float(column) * share, z = float(row) * share;
            const Engine::Bounds ground = terrain->BoundsOf(x, z, share, share);
            renderer.segmentBounds.push_back(
                renderer.GetBounds(x, z, share, share, ground.Min().y - bottom, ground.Max().y - bottom));
        }
    }
    land.SetActive(true);
}

void ShowSea(Entity& parent) {
    Entity& sea = Entity::Create("Sea", &parent);
    sea.SetActive(false);
    auto& water = sea.Add<HarroWaterRenderer>();
    water.size = {80000, 10, 80000};
    water.waterMaterial = Material::Create("Water");
    // Searches below the parent, so the land must have been created before the sea.
    water.heightFoamTerrain = parent.GetInChildren<HarroTerrainRenderer>();
    water.lodSettings.lodEndDist = 20000;
    water.lodSettings.maxLodLevel = 2;
    sea.Add<WaterQualityController>();
    sea.Add<WaterQuality>();
    sea.SetActive(true);

    // Closes the view at the depth where the land is clipped. The quad stands upright by itself;
    // after the turn its Y axis runs along the world's Z, which is why size.z is the second part
    // of the scale.
    Entity& floor = Entity::Create("Sea floor", &parent);
    floor.SetPosition({0, DeepSea, 0});
    floor.SetRotation(Engine::Quaternion::AngleAxis(90, Vector3::Right));
    floor.SetLocalScale({water.size.x, water.size.z, 1});
    auto& plane = floor.Add<Engine::MeshRenderer>();
    plane.mesh = Engine::Mesh::Quad();
    plane.SetSharedMaterial(Material::Create("SeaFloor"));
    plane.castShadows = false;
}

/// Returns the six faces of the sky, stacked vertically.
static Engine::Picture PaintSkyFaces(const Art::SkyRecipe& recipe, int side) {
    // Starts with a height of zero and grows with each face, so that the height always matches the
    // number of pixels.
    Engine::Picture faces(side, 0);
    for (auto& face : PaintSky(recipe, side)) {
        faces.pixels.insert(faces.pixels.end(), face.pixels.begin(), face.pixels.end());
        faces.height += side;
    }
    return faces;
}

std::shared_ptr<Engine::Texture> MakeSkyTexture(const Art::SkyRecipe& recipe, int side) {
    Engine::TextureOptions options;
    // These are the measures of one face, although the picture handed over is the whole stack of
    // faces.
    options.width = options.height = side;
    options.filter = Engine::TextureFilter::Trilinear;
    options.mipmaps = options.cube = true;
    return MakeTexture(options, [&] {
        return Engine::KeptPictures().Get(SkySource(recipe, side), [&] { return PaintSkyFaces(recipe, side); });
    });
}

static LightingVariant LightOf(const Art::SkyRecipe& recipe) {
    const Engine::Color haze = Lerp(recipe.horizon, recipe.middle, 0.25f);
    LightingVariant variant;
    variant.skybox = recipe;
    variant.skybox.ground = haze;  // hides where the sea ends in fog

    const bool night = recipe.stars > 0;
    // Tells how low the sun is: 1 at the horizon, 0 from 35 degrees up. At 14 degrees it is 0.6,
    // which makes the ambient intensity below 1.48. At night it stays 0, since the night has
    // values of its own.
    const float low = night ? 0 : 1 - Engine::Clamp01(recipe.sunHeight / 35);
    Engine::Environment& light = variant.environment;
    light.fog = true;
    light.fogColor = haze;
    // Less blue than the sky really is; otherwise objects in a cloud's shadow would lose their own colours.
    light.sky = Lerp(Lerp(recipe.zenith, recipe.middle, 0.6f), recipe.horizon, 0.6f);
    light.equator = recipe.horizon * 0.8f;
    light.ground = recipe.ground * 0.55f;
    // With a low sun, whole slopes are lit only by the sky, as everything is at night. More ambient light keeps them
    // visible.
    light.ambientIntensity = night ? 2.6f : 0.76f + 1.2f * low;

    // The heading tells where the sun stands, and its light travels the opposite way; hence the
    // half turn.
    variant.directionalRotationEuler = {recipe.sunHeight, recipe.sunHeading + 180, 0};
    // the moonlight is bluer than the moon itself
    variant.directionalLightColor = night ? Lerp(recipe.sun, recipe.glow, 0.85f) : recipe.sun;
    variant.intensity = night ? 1.15f : 1.8f;

    // White in sunlight, the colour of the sky in the shade, and a bright rim in front of the sun.
    CloudData::Lighting& clouds = variant.cloudLighting;
    clouds.lightDensity = 0.24f;
    clouds.energyMultiplier = 0.65f;
    clouds.fwdScatSilverIntensity = 0.07f;
    clouds.fwdScatSilverSpread = 0.2f;
    // The night is tested first because low is 0 then too, and would otherwise select the colour
    // for a high sun.
    clouds.ambientColor = night     ? Engine::Color{0.3f, 0.33f, 0.4f, 1}
                          : low > 0 ? Engine::Color{0.42f, 0.5f, 0.72f, 1}
                                    : Engine::Color{0.6f, 0.66f, 0.76f, 1};
    return variant;
}

// Leaves every variant unapplied, with a current index of -1, so the caller still has to choose
// one. The fog distances are set here because ApplySettings keeps whatever the environment already
// has.
SceneLightingVariants& AddSkies(Entity& parent, const std::vector<Art::SkyRecipe>& recipes, int side) {
    auto& lighting = parent.Add<SceneLightingVariants>();
    lighting.skySide = side;
    lighting.directionalLight = &Entity::Create("Sun", &parent).Add<Engine::Light>();
    for (const Art::SkyRecipe& recipe : recipes) lighting.variants.push_back(LightOf(recipe));
    Engine::Environment& light = Engine::Environment::Current();
    light.fogStart = 1200;
    light.fogEnd = 19000;
    return lighting;
}

void MakeMapAhead(const std::string& map) {
    const Engine::KeptPictures pictures;
    const Art::TerrainRecipe recipe = Art::TerrainRecipe::Preset(map);
    // Captures copies, because the painting may outlast this call. The key has to equal the one in
    // MakeTerrainAsset, so this helps only land that is shown with a picture size of GroundSide.
    pictures.PaintAhead(GroundSource(recipe, GroundSide), [map, recipe] {
        return PaintTerrain(Terrain(recipe, MapShape::Of(map)->ground->Heights()), GroundSide);
    });
    pictures.PaintAhead(GrainSource, PaintGroundGrain);
}

void PaintSkyAhead(const Art::SkyRecipe& sky) {
    // LightOf replaces the ground colour of the recipe, and the scene asks for the changed sky. A
    // key made from the original recipe wouldn't match.
    const Art::SkyRecipe shown = LightOf(sky).skybox;
    Engine::KeptPictures().PaintAhead(SkySource(shown, SkySide), [shown] { return PaintSkyFaces(shown, SkySide); });
}

void ShowSky(Entity& parent, const Art::SkyRecipe& recipe, int side) {
    AddSkies(parent, {recipe}, side).ApplySettings(0);
}

namespace {
/// Keeps the last result, because the next match is often on the same map.
std::shared_ptr<const std::vector<uint16_t>> CloudDistances(const Art::CloudRecipe& recipe) {
    static std::mutex lock;
    static std::string known;
    static std::shared_ptr<const std::vector<uint16_t>> distances;
    // Held during the calculation too, so that a second caller with the same recipe waits and
    // takes the finished result instead of computing it again. Callers share ownership, so
    // replacing the result doesn't affect clouds that still use the old one.
    std::lock_guard guard(lock);
    const std::string wanted = Engine::ToJsonText(recipe);
    if (!distances || known != wanted) {
        distances = std::make_shared<const std::vector<uint16_t>>(Art::CloudField(recipe).SurfaceDistances());
        known = wanted;
    }
    return distances;
}
}  // namespace

void ShowClouds(Entity& parent, const Art::CloudRecipe& recipe) {
    Engine::TextureOptions options;
    // The volume's height is made of layers and its depth of rows, so the texture's Y axis points
    // up.
    options.width = recipe.columns;
    options.height = recipe.layers;
    options.depth = recipe.rows;
    options.format = Engine::TextureFormat::R16F;
    const auto distances = Engine::GraphicsDevice::Current().Draws() ? CloudDistances(recipe)
                                                                     : std::make_shared<const std::vector<uint16_t>>();

    auto data = std::make_shared<CloudData>();
    data->distanceField = Engine::Texture::Create(options, std::as_bytes(std::span(*distances)));
    data->volumeDimensions.textureSize = {recipe.columns, recipe.layers, recipe.rows};
    // Bounds take half the size as their second value.
    data->volumeDimensions.SetBounds({recipe.center, recipe.size / 2});
    data->density = 0.03f;
    data->sdfWeight = 0.02f;
    data->noiseTiling = 24;
    data->noiseCarveStrength = 300;
    data->noiseCarveDepth = 1.2f;
    data->windSpeed = recipe.wind;
    // A variant applied earlier couldn't reach clouds that didn't exist yet, so its lighting is
    // copied here. Without lighting, or before a variant is chosen, the default values stay.
    auto* lighting = parent.Get<SceneLightingVariants>();
    if (lighting && lighting->CurrentIndex() >= 0)
        data->lighting = lighting->variants[size_t(lighting->CurrentIndex())].cloudLighting;

    Entity& clouds = Entity::Create("Clouds", &parent);
    auto& volume = clouds.Add<CloudVolume>();
    volume.wind = &clouds;
    volume.data = std::move(data);
    volume.UpdateLighting();
    // Lets later variant switches update these clouds.
    if (lighting) lighting->cloudVolume = &volume;
    clouds.Add<CloudShadows>().noise3D = MakeCloudNoise();
}

void ShowShadows(Entity& parent, const Terrain& terrain) {
    constexpr int Resolution = 11;
    // The shares 0 to 1 cover the whole map. The entity's centre and scale then describe the box
    // that the probe fills.
    const Engine::Bounds land = terrain.BoundsOf(0, 0, 1, 1);
    Entity& shadows = Entity::Create("Shadows", &parent);
    shadows.SetActive(false);
    shadows.SetPosition(land.center);
    shadows.SetLocalScale(land.extents * 2);
    auto& probe = shadows.Add<ShadowProbe>();
    // Looks up the scene's sun, so the skies must have been added before.
    probe.sun = Engine::Light::Sun();
    probe.SetResolution(Resolution);
    // The resolution is an exponent: 11 means 2048 pixels along a side. Land 8192 metres wide has
    // pixels of 4 metres, which gives biases of -6 and -4.
    const float pixel = 2 * land.extents.x / float(1 << Resolution);
    probe.SetBias(-1.5f * pixel, -pixel);
    if (auto* lighting = parent.Get<SceneLightingVariants>()) {
        lighting->shadowProbe = &probe;
        // A variant switch sets the probe's biases from the variant, so the values that fit this
        // map are written into all of them. Otherwise the next switch would bring back the
        // defaults.
        for (LightingVariant& variant : lighting->variants) {
            variant.shadowProbeBias = -1.5f * pixel;
            variant.shadowProbeNormalBias = -pixel;
        }
    }
    shadows.Add<ShadowQualityController>();
    shadows.SetActive(true);
}

}  // namespace Stratolance::Match
