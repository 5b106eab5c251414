#include "match/render/aircraft/AnimatedTextureUVs.h"

#include "engine/world/World.h"
#include "libs/assets/AddressableAssetHandle.h"

namespace Stratolance::Match {

static const Engine::RegisterComponents<AnimatedTextureUVs> animatedTextureUVsRegistered;
static const Engine::ShaderName MainTexId = "_MainTex";

namespace {

Engine::Task<> LoadSheet(std::shared_ptr<Engine::Material> material, std::string address) {
    AddressableAssetHandle<Engine::Texture> handle(std::move(address));
    auto loading = handle.Task();
    material->Set(MainTexId, co_await loading);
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
    const int index = int(int64_t(GetWorld().Time().SinceSceneLoad() * fps) % count);
    const auto material = Get<Engine::Renderer>()->SharedMaterial();
    if (index == lastIndex || !material) return;
    lastIndex = index;
    const Engine::Vector2 size{1 / float(uvTieX), 1 / float(uvTieY)};
    const int column = index % uvTieX, row = index / uvTieX;
    material->SetTiling(MainTexId, size, {size.x * float(column), 1 - size.y - size.y * float(row)});
}

}  // namespace Stratolance::Match
