/*
 * Draws radial blur and vignette over the picture of game cameras, with settings from the current
 * volume stack. AddPasses hands the feature's mode to its pass; Configure then decides which
 * effects are on and fills the material, Execute draws them, and Cleanup gives back the temporary
 * texture. The flags blurs and darkens carry the decision from Configure to the other two, so
 * Configure has to run first.
 */
#include "match/render/post/PostRadialBlur.h"

#include "engine/render/Quality.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

using Engine::CameraFrame, Engine::CommandList, Engine::ShaderName, Engine::Vector4;

static const ShaderName RadialBlurTexture = "_RadialBlurTex";
// The values are used as pass indexes of the material's shader, so both must have the same order.
enum RadialBlurShaderPass { BlurPass, CompositePass, DebugPass, VignettePass };

PostRadialBlurPass::PostRadialBlurPass()
    : Pass(Engine::FramePoint::BeforePost), material(Engine::Material::Create("Hidden/PostRadialBlur")) {}

void PostRadialBlurPass::Animate(float speed) {
    const auto& time = Engine::World::Current().Time();
    // Delta covers the whole frame, so a second camera in the same frame must not add it again. At
    // speed 2, a frame of 0.02 s moves the noise by 0.04.
    if (animatedFrame == time.FrameCount()) return;
    animatedFrame = time.FrameCount();
    animationTime += time.Delta() * speed;
}

void PostRadialBlurPass::Configure(CommandList& list, CameraFrame& frame) {
    static const ShaderName VignetteSettings = "_VignetteSettings", VignetteColor = "_VignetteColor",
                            VignetteParams = "_VignetteParams", NoiseTexture = "_NoiseTex",
                            NoiseParams = "_NoiseParams", Params = "_Params";
    // Reset before the first return, so that Execute and Cleanup do nothing if there is no
    // material.
    blurs = darkens = false;
    if (!material) return;
    const auto& vignette = Engine::VolumeStack::Current().Get<Vignette>();
    darkens = vignette.IsActive();
    const Engine::Vector2 mask = vignette.channelMask, range = vignette.range;
    material->Set(VignetteSettings, Vector4{darkens ? 1.0f : 0.0f, mask.x, mask.y, 0});
    material->Set(VignetteColor, vignette.color.Get());
    // With start and end at the same distance, the vignette has a hard edge.
    material->Set(VignetteParams,
                  Vector4{vignette.intensity, range.x, range.y, 1 / std::max(range.y - range.x, 1e-4f)});

    const auto& blur = Engine::VolumeStack::Current().Get<PostRadialBlur>();
    blurs = mode == RadialBlurMode::BlurAndVignette && blur.IsActive();
    if (!blurs) return;
    Engine::TextureOptions options = frame.TargetOptions();
    // A width of 1920 stays 1920 with downsample 1 and becomes 480 with 3. Tiny pictures keep at
    // least one pixel.
    options.width = std::max(options.width >> (blur.downsample - 1), 1);
    options.height = std::max(options.height >> (blur.downsample - 1), 1);
    options.filter = Engine::TextureFilter::Linear;
    list.GetTransient(RadialBlurTexture, options);
    material->Set(NoiseTexture, blur.noise.Get() ? blur.noise.Get() : Engine::Texture::White());
    material->Set(NoiseParams, Vector4{blur.noiseBias, blur.noiseScale, 1, 1});
    Animate(blur.speed);
    material->Set(Params, Vector4{blur.start, blur.end, blur.length, animationTime});
}

void PostRadialBlurPass::Execute(CameraFrame& frame) {
    if (!blurs && !darkens) return;
    auto list = CommandList::Take("Post Radial Blur");
    if (blurs) {
        const bool debug = Engine::VolumeStack::Current().Get<PostRadialBlur>().debug;
        list->Blit({}, RadialBlurTexture, material, BlurPass);
        list->Blit(RadialBlurTexture, {}, material, debug ? DebugPass : CompositePass);
    } else {
        list->DrawProcedural({}, material, VignettePass, 3);
    }
    frame.Run(*list);
}

void PostRadialBlurPass::Cleanup(CommandList& list) {
    // Execute doesn't change blurs, so the texture is released only if Configure has requested it.
    if (blurs) list.ReleaseTransient(RadialBlurTexture);
}

void PostRadialBlurFeature::AddPasses(CameraFrame& frame) {
    if (frame.GetCamera().kind != Engine::CameraKind::Game || !frame.GetCamera().postEffects) return;
    pass.SetMode(mode);
    frame.Enqueue(pass);
}

}  // namespace Stratolance::Match
