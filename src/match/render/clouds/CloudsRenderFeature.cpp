/*
 * Ray marches the clouds into a buffer of half size and then blends that buffer over the picture.
 * For a game camera with a loaded cloud volume, the feature queues both passes; the first creates
 * and fills the buffer, and the second finds it by its shader name, so the buffer must be filled
 * before the blend and released after it. Both passes compute the used part of the buffer and its
 * tiles with the same functions, which keeps what is read in step with what was drawn. The first
 * pass also publishes the cloud field to shaders of objects that are drawn later.
 */
#include "match/render/clouds/CloudsRenderFeature.h"

#include "engine/render/Quality.h"
#include "engine/world/World.h"
#include "match/render/clouds/CloudNoise.h"
#include "match/render/clouds/CloudVolume.h"

namespace Stratolance::Match {

using Engine::CameraFrame, Engine::CommandList, Engine::Material, Engine::ShaderName, Engine::Vector4;

static const ShaderName CloudBufferId = "_CloudBuffer", CloudSquaresId = "_CloudSquares";
// Shader parameters for objects that are drawn after the clouds and may be behind them
static const ShaderName CloudFieldId = "_CloudField", CloudCenterId = "_CloudCenter",
                        CloudInverseSizeId = "_CloudInverseSize";

/// Half the size of the full picture, regardless of the current render scale.
static Engine::TextureOptions BufferOptions(const CameraFrame& frame) {
    // The target already has the scaled size, so dividing by the scale restores the full one: a
    // width of 1440 at a scale of 0.75 gives 1920 and a buffer width of 960. Rounding absorbs
    // small errors of the division, and the lower limit of 1 keeps tiny targets from getting an
    // empty buffer.
    Engine::TextureOptions options = frame.TargetOptions();
    options.width = std::max(int(std::lround(float(options.width) / frame.RenderScale())) / 2, 1);
    options.height = std::max(int(std::lround(float(options.height) / frame.RenderScale())) / 2, 1);
    options.filter = Engine::TextureFilter::Linear;
    return options;
}

/// Side of a tile in pixels. Both passes draw the clouds in tiles and skip those without clouds.
static constexpr int CloudTile = 16;

static int SquaresAlong(float pixels) {
    // Rounds up, so a partly covered tile counts: 16 pixels need one tile and 17 need two.
    return (int(pixels) + CloudTile - 1) / CloudTile;
}

/// Returns the part of the cloud buffer that is used at the current render scale. Rounds up, because the picture's last
/// row and column also need the pixels that are only partly inside.
static Engine::Rect UsedPart(const CameraFrame& frame) {
    const Engine::TextureOptions buffer = BufferOptions(frame);
    const float scale = CloudsRenderFeature::GetCloudsRenderScaleForCamera(frame);
    return {0, 0, std::ceil(scale * float(buffer.width)), std::ceil(scale * float(buffer.height))};
}

static void DrawTiles(CommandList& list, const std::shared_ptr<Material>& material, const Engine::Rect& part) {
    // One instance of six vertices, which make two triangles, for each tile. A part of 960 by 540
    // pixels takes 60 * 34 = 2040 instances.
    list.DrawProcedural({}, material, 0, 6, SquaresAlong(part.width) * SquaresAlong(part.height));
}

CloudRaymarchPass::CloudRaymarchPass(const CloudVolume& volume, const CloudSettings& settings)
    : Pass(Engine::FramePoint::AfterOpaque),
      volume(volume),
      settings(settings),
      material(Material::Create("Hidden/Stratolance/CloudPass")) {}

void CloudRaymarchPass::SetupMaterial() {
    static const ShaderName Low = "_QUALITY_LOW", Medium = "_QUALITY_MEDIUM", High = "_QUALITY_HIGH",
                            LightingParamsId = "_LightingParams", ScatteringParamsId = "_ScatteringParams",
                            AmbientColorId = "_AmbientColor", NoiseOffsetId = "_NoiseOffset", Noise3DId = "_Noise3D";
    constexpr float RelativeRayStepLow = 0.013f, RelativeRayStepHigh = 0.0065f;

    const int level = Engine::Quality::Current().LevelIndex();
    material->SetKeyword(Low, level == 0);
    // Covers any level except 0 and 2, so that exactly one of the three keywords is on.
    material->SetKeyword(Medium, level != 0 && level != 2);
    material->SetKeyword(High, level == 2);
    const CloudData& data = *volume.data;
    // The step grows with the volume, so the number of steps across it doesn't depend on its size.
    // With an extent length of 1000, a step is 13 at level 0 and 6.5 at the others.
    const float step = data.volumeDimensions.extentLength * (level == 0 ? RelativeRayStepLow : RelativeRayStepHigh);
    CloudRaymarchCommon::SetupMaterial(*material, data, volume.VolumeData(), step);

    const CloudData::Lighting& light = data.lighting;
    const float energy = light.energyMultiplier * (level == 0 ? data.lowEndEnergyMultiplier : 1);
    material->Set(LightingParamsId, Vector4{0, 0, light.inScattering, energy});
    material->Set(ScatteringParamsId, Vector4{light.fwdScatEccentricity, light.fwdScatMainIntensity,
                                              light.fwdScatSilverIntensity, light.fwdScatSilverSpread});
    material->Set(AmbientColorId, light.ambientColor);
    material->Set(Noise3DId, settings.Noise3D);
    // The wind's direction times the way it has blown since time 0. The product is computed in
    // double and narrowed only at the end, because a float time gets coarse in long sessions.
    // Without a wind object, the noise stands still.
    const Engine::Vector3 blown = (volume.wind ? volume.wind->Forward() : Engine::Vector3{}) *
                                  float(volume.GetWorld().Time().Now() * double(data.windSpeed));
    material->Set(NoiseOffsetId, Vector4{blown.x, blown.y, blown.z, 0});
}

void CloudRaymarchPass::Configure(CommandList& list, CameraFrame& frame) {
    SetupMaterial();
    list.GetTransient(CloudBufferId, BufferOptions(frame));
    const Engine::Rect part = UsedPart(frame);
    // One texel for each tile. Tiles along the width are rounded up to a multiple of 64 before
    // eight rows are put side by side: for 60 by 34 tiles, the texture is 64 * 8 = 512 wide and
    // (34 + 7) / 8 = 5 high.
    Engine::TextureOptions squares;
    // Stores eight rows of tiles next to each other, as the shaders expect.
    squares.width = std::max((SquaresAlong(part.width) + 63) / 64, 1) * 64 * 8;
    squares.height = std::max((SquaresAlong(part.height) + 7) / 8, 1);
    squares.format = Engine::TextureFormat::R8;
    squares.filter = Engine::TextureFilter::Nearest;
    list.GetTransient(CloudSquaresId, squares);

    const CloudData& data = *volume.data;
    const Engine::Vector3 center = data.volumeDimensions.bounds.center,
                          inverse = data.volumeDimensions.inverseBoundSize;
    list.SetGlobal(CloudFieldId, volume.VolumeData());
    // The fourth components carry the density and the weight of the distance field, so a shader
    // that reads the position also has these values.
    list.SetGlobal(CloudCenterId, Vector4{center.x, center.y, center.z, data.density});
    list.SetGlobal(CloudInverseSizeId, Vector4{inverse.x, inverse.y, inverse.z, data.sdfWeight});
}

void CloudRaymarchPass::Execute(CameraFrame& frame) {
    static const ShaderName NoiseTextureId = "_NoiseTexture", TextureParamsId = "_TextureParams", Squares = "Squares";
    // Taken before the index advances, so the first frame uses texture 0. The index wraps at the
    // end of the list and stays at 0 if useSTBN is off.
    const std::shared_ptr<Engine::Texture>& noise = settings.Noise2D[noiseFrameIndex];
    if (settings.useSTBN) noiseFrameIndex = (noiseFrameIndex + 1) % settings.Noise2D.size();
    const Engine::Rect part = UsedPart(frame);
    material->Set(NoiseTextureId, noise);
    auto list = CommandList::Take("Stratolance.CloudRaymarchPass");
    list->SetGlobal(TextureParamsId, Vector4{part.width, part.height, settings.NoiseScale / float(noise->Width()),
                                             settings.NoiseScale / float(noise->Height())});
    // The squares are drawn first, with a single triangle, because the tiled draw below depends on
    // them to skip tiles without clouds.
    list->SetTarget(CloudSquaresId);
    list->DrawProcedural({}, material, material->FindPass(Squares), 3);
    list->SetTarget(CloudBufferId);
    // Skipped tiles keep this value, black with an alpha of 1, so the blend reads it wherever no
    // cloud was drawn.
    list->ClearTarget(Engine::Color{0, 0, 0, 1}, {});
    list->SetViewport(0, 0, int(part.width), int(part.height));
    DrawTiles(*list, material, part);
    frame.Run(*list);
}

void CloudRaymarchPass::Cleanup(CommandList& list) {
    list.ReleaseTransient(CloudBufferId);
    list.ReleaseTransient(CloudSquaresId);
    // Also sets the density in the fourth component to 0, so that later draws don't go on using
    // the values of this frame.
    list.SetGlobal(CloudCenterId, Vector4{});
}

CloudBlitPass::CloudBlitPass(const CloudSettings& settings)
    : Pass(settings.BlitPassEvent), material(Material::Create("Hidden/Stratolance/ProceduralBlendBlit")) {}

void CloudBlitPass::Execute(CameraFrame& frame) {
    static const ShaderName BlitTexId = "_BlitTex", SourceSizeId = "_SourceSize";
    if (!material) return;
    const float scale = CloudsRenderFeature::GetCloudsRenderScaleForCamera(frame);
    // Only this share of the buffer was filled. It has to come from the same function as in the
    // raymarch pass, or the blend would stretch or cut the clouds.
    material->Set(SourceSizeId, Vector4{scale, scale, 0, 0});
    auto list = CommandList::Take("Stratolance.CloudBlitPass");
    list->SetGlobalTexture(BlitTexId, CloudBufferId);
    DrawTiles(*list, material, UsedPart(frame));
    frame.Run(*list);
}

static CloudSettings MakeCloudSettings() {
    CloudSettings settings;
    settings.Noise3D = MakeCloudNoise();
    settings.Noise2D.push_back(MakeBlueNoise(1));
    return settings;
}

// The raymarch pass keeps a reference to the settings and the blit pass reads its frame point from
// them, so `settings` must stay declared before both passes.
CloudsRenderFeature::CloudsRenderFeature(const CloudVolume& volume)
    : volume(volume), settings(MakeCloudSettings()), raymarch(volume, settings), blit(settings) {}

void CloudsRenderFeature::AddPasses(CameraFrame& frame) {
    // The raymarch pass uses the volume's data without checking it, so this test has to come
    // before the passes are queued.
    if (frame.GetCamera().kind != Engine::CameraKind::Game || !volume.data || !volume.VolumeData()) return;
    frame.Enqueue(raymarch);
    frame.Enqueue(blit);
}

float CloudsRenderFeature::GetCloudsRenderScaleForCamera(const CameraFrame& frame) {
    const int level = Engine::Quality::Current().LevelIndex();
    // A render scale of 0.7 becomes 0.8 at level 1 and 0.9 at level 2. With the addition, the
    // result stops at 1, where the whole buffer is in use.
    const float more = level == 1 ? 0.1f : level == 2 ? 0.2f : 0;
    return more > 0 ? std::min(frame.RenderScale() + more, 1.0f) : frame.RenderScale();
}

}  // namespace Stratolance::Match
