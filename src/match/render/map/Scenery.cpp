#include "match/render/map/Scenery.h"

#include "engine/generate/TerrainPaint.h"
#include "engine/render/Lighting.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Renderer.h"
#include "match/render/clouds/CloudNoise.h"
#include "match/render/clouds/CloudShadows.h"
#include "match/render/map/LandTiles.h"
#include "match/render/map/MapQuality.h"
#include "match/render/shadows/ShadowProbe.h"
#include "match/render/shadows/ShadowQualityController.h"
#include "match/render/water/WaterQuality.h"

namespace Stratolance::Match {

using Engine::Entity, Engine::Material, Engine::MeshRenderer, Engine::Terrain, Engine::Vector3;

void ShowLand(Entity& parent, const std::shared_ptr<const Terrain>& terrain, int pictureSize) {
    auto material = Material::Create("Ground");
    Engine::TextureOptions options;
    options.filter = Engine::TextureFilter::Trilinear;
    options.mipmaps = true;
    options.anisotropy = 4;
    material->Set("_BaseMap", MakeTexture(PaintTerrain(*terrain, pictureSize), options));
    Entity::Create("Land", &parent).Add<LandTiles>().Show(terrain, material);
}

void ShowSea(Entity& parent) {
    constexpr float Half = 40000;
    auto mesh = std::make_shared<Engine::Mesh>("Sea");
    for (Vector3 corner : {Vector3{-Half, 0, -Half}, {-Half, 0, Half}, {Half, 0, Half}, {Half, 0, -Half}}) {
        mesh->vertices.push_back({corner, Vector3::Up, {}});
    }
    mesh->indices = {0, 1, 2, 0, 2, 3};
    mesh->ComputeBounds();
    auto& renderer = Entity::Create("Sea", &parent).Add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.SetSharedMaterial(Material::Create("Water"));
    renderer.castShadows = false;
    renderer.Owner().Add<MeshWaterQualityController>();
    renderer.Owner().Add<WaterQuality>();
}

std::shared_ptr<Engine::Texture> MakeSkyTexture(const Engine::SkyRecipe& recipe, int side) {
    Engine::TextureOptions options;
    options.width = options.height = side;
    options.filter = Engine::TextureFilter::Trilinear;
    options.mipmaps = options.cube = true;
    std::vector<std::byte> pixels;
    for (auto& face : PaintSky(recipe, side)) pixels.insert(pixels.end(), face.Bytes().begin(), face.Bytes().end());
    return Engine::Texture::Create(options, pixels);
}

void ShowSky(Entity& parent, const Engine::SkyRecipe& recipe, int side) {
    const Engine::Color haze = Lerp(recipe.horizon, recipe.middle, 0.25f);
    Engine::SkyRecipe painted = recipe;
    painted.ground = haze;  // where the sea ends in fog
    auto backdrop = Material::Create("Sky");
    backdrop->Set("_Tex", MakeSkyTexture(painted, side));

    Engine::Environment& light = Engine::Environment::Current();
    light.backdrop = backdrop;
    light.fog = true;
    light.fogColor = haze;
    light.fogStart = 1200;
    light.fogEnd = 19000;
    light.sky = Lerp(recipe.zenith, recipe.middle, 0.6f);
    light.equator = recipe.horizon * 0.8f;
    light.ground = recipe.ground * 0.55f;
    // A low sun leaves whole slopes to the light of the sky; eyes get used to that.
    light.ambientIntensity = recipe.stars > 0 ? 1 : Engine::Lerp(2.2f, 1, Engine::Clamp01(recipe.sunHeight / 35));

    Entity& sun = Entity::Create("Sun", &parent);
    sun.SetRotation(Engine::Quaternion::LookRotation(-recipe.SunDirection()));
    auto& sunlight = sun.Add<Engine::Light>();
    sunlight.color = recipe.sun;
    sunlight.intensity = recipe.stars > 0 ? 0.4f : 1.8f;
}

void ShowClouds(Entity& parent, const Engine::CloudRecipe& recipe) {
    const Engine::CloudField field(recipe);
    Engine::TextureOptions options;
    options.width = recipe.columns;
    options.height = recipe.layers;
    options.depth = recipe.rows;
    options.format = Engine::TextureFormat::R16F;
    const std::vector<uint16_t> distances = field.SurfaceDistances();

    auto data = std::make_shared<CloudData>();
    data->distanceField = Engine::Texture::Create(options, std::as_bytes(std::span(distances)));
    data->volumeDimensions.textureSize = {recipe.columns, recipe.layers, recipe.rows};
    data->volumeDimensions.SetBounds(field.Box());
    data->density = 0.03f;
    data->sdfWeight = 0.02f;
    data->noiseTiling = 24;
    data->noiseCarveStrength = 300;
    data->noiseCarveDepth = 1.2f;
    data->windSpeed = recipe.wind;
    data->lighting.lightDensity = 0.2f;
    data->lighting.energyMultiplier = 0.65f;

    Entity& clouds = Entity::Create("Clouds", &parent);
    auto& volume = clouds.Add<CloudVolume>();
    volume.wind = &clouds;
    volume.data = std::move(data);
    volume.UpdateLighting();
    clouds.Add<CloudShadows>().noise3D = MakeCloudNoise();
}

void ShowShadows(Entity& parent, const Terrain& terrain) {
    constexpr int Resolution = 11;
    const Engine::Bounds land = terrain.BoundsOf(0, 0, 1, 1);
    Entity& shadows = Entity::Create("Shadows", &parent);
    shadows.SetActive(false);
    shadows.SetPosition(land.center);
    shadows.SetLocalScale(land.extents * 2);
    auto& probe = shadows.Add<ShadowProbe>();
    probe.sun = Engine::Light::Sun();
    probe.SetResolution(Resolution);
    const float pixel = 2 * land.extents.x / float(1 << Resolution);
    probe.SetBias(-1.5f * pixel, -pixel);
    shadows.Add<ShadowQualityController>();
    shadows.SetActive(true);
}

}  // namespace Stratolance::Match
