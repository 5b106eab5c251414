/*
 * Animates textures by moving a material's tiling window over a sheet of frames, and controls the
 * engine flames that use such sheets. The frame follows from the scene's time and not from a
 * counter, so after a pause the animation goes on at whatever frame that time gives.
 */
#include "match/render/aircraft/AnimatedTextureUVs.h"

#include "engine/world/World.h"
#include "libs/assets/AddressableAssetHandle.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<AnimatedTextureUVs, AfterburnerParticles> registered;
static const Engine::ShaderName MainTexId = "_MainTex";

namespace {

// The parameters are copies because the coroutine can still be waiting for the texture when
// OnCreate has returned. The handle is disposed of only after the material has received the
// texture.
Engine::Task<> LoadSheet(std::shared_ptr<Engine::Material> material, std::string address) {
    AddressableAssetHandle<Engine::Texture> handle(std::move(address));
    material->Set(MainTexId, co_await handle.Task());
    handle.Dispose();
}

}  // namespace

void AnimatedTextureUVs::Describe(Engine::Fields& fields) {
    fields("_uvTieX", uvTieX)("_uvTieY", uvTieY)("_fps", fps)("sheet", sheet);
}

void AnimatedTextureUVs::OnCreate() {
    const auto material = Get<Engine::Renderer>()->SharedMaterial();
    if (material && !sheet.empty() && material->GetTexture(MainTexId) == Engine::Texture::Named("white")) {
        LoadSheet(material, sheet);
    }
}

void AnimatedTextureUVs::Render() {
    const int count = std::max(uvTieX * uvTieY, 1);
    // With 4 by 4 frames at 10 per second, 2.35 seconds give 23 % 16 = 7, which is column 3 of row
    // 1.
    const int index = int(int64_t(GetWorld().Time().SinceSceneLoad() * fps) % count);
    const auto material = Get<Engine::Renderer>()->SharedMaterial();
    // Touches the material only when the frame changes. Without a material, lastIndex stays as it
    // is, so the next call tries again.
    if (index == lastIndex || !material) return;
    lastIndex = index;
    const Engine::Vector2 size{1 / float(uvTieX), 1 / float(uvTieY)};
    const int column = index % uvTieX, row = index / uvTieX;
    // Rows count from the top but the offset from the bottom, hence the subtraction. Frame 7 of 4
    // by 4 gets the offset (0.75, 0.5).
    material->SetTiling(MainTexId, size, {size.x * float(column), 1 - size.y - size.y * float(row)});
}

// AfterburnerParticles

void AfterburnerParticles::Setup() {
    for (auto& renderer : renderers) {
        renderer->Owner().SetActive(true);
        renderer->Get<AnimatedTextureUVs>()->Setup();
    }
}

void AfterburnerParticles::UpdateParticles(float alpha, float startSpeed, Engine::Vector3 scale) {
    static const Engine::ShaderName TintColorId = "_TintColor";
    Owner().SetLocalScale(scale);
    for (auto& renderer : renderers) {
        Engine::Material& material = *renderer->SharedMaterial();
        // Changes only the opacity and keeps the tint's colour.
        material.Set(TintColorId, material.GetColor(TintColorId).WithAlpha(alpha));
    }
    afterburnerCloud->speed = startSpeed;
}

void AfterburnerParticles::SetPause(bool pause) {
    for (auto& renderer : renderers) renderer->Get<AnimatedTextureUVs>()->SetPause(pause);
}

}  // namespace Stratolance::Match
