/*
 * Paints in two passes recorded into one command list. The first collects the decals in a
 * temporary atlas, and the second combines atlas, base colours and paint job into the target. The
 * materials are shared by all bakes of a world, so each bake sets every input anew.
 */
#include "match/render/aircraft/AircraftAlbedoBaker.h"

#include "engine/render/CommandList.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"

namespace Stratolance::Match {
namespace {

struct BakerMaterials {
    std::shared_ptr<Engine::Material> blit = Engine::Material::Create("Hidden/ProceduralBlit"),
                                      bake = Engine::Material::Create("Hidden/AircraftAlbedoBake");
};
const Engine::WorldLocal<BakerMaterials> bakerMaterials;

}  // namespace

void AircraftAlbedoBaker::BakeAlbedo(const Params& params) {
    static const Engine::ShaderName AlbedoId = "_Albedo", UvMapId = "_DecalUvMap", PaintJobId = "_Paintjob",
                                    StrengthId = "_PaintjobStr", OnlyId = "_PaintjobOnly", DecalId = "_Decal",
                                    BlitTexId = "_BlitTex";
    if (!params.target) return Logger::LogError("A target RenderTexture must be provided!");
    if (!params.albedo) return Logger::LogError("The base albedo map must be provided!");
    const auto& [blit, bake] = *bakerMaterials;
    // Without both materials nothing is drawn and the target keeps its content.
    if (!blit || !bake) return;

    auto list = Engine::CommandList::Take("AircraftAlbedoBaker");
    list->GetTransient(DecalId, {.width = AtlasSize, .height = AtlasSize, .target = true});
    list->SetTarget(DecalId);
    // Empty places must be transparent, as they are skipped below.
    list->ClearTarget(Engine::Color::Clear);
    for (size_t i = 0; i < params.decals.size(); ++i) {
        if (!params.decals[i]) continue;
        // A grid of two by two, starting at the top left. Viewport rows count from the bottom.
        constexpr int Cell = AtlasSize / 2;
        // With cells of 256, decal 1 goes to (256, 256), the top right, and decal 2 to (0, 0), the
        // bottom left.
        list->SetViewport(int(i % 2) * Cell, i < 2 ? Cell : 0, Cell, Cell);
        list->SetGlobal(BlitTexId, params.decals[i]);
        list->DrawProcedural({}, blit, 0, 3);
    }
    bake->Set(AlbedoId, params.albedo);
    bake->Set(UvMapId, params.uvMap);
    bake->Set(PaintJobId, params.paintJob);
    // Strength 0 switches the paint job off when there is no texture for it.
    bake->Set(StrengthId, params.paintJob ? 1.0f : 0.0f);
    bake->Set(OnlyId, params.paintJobOnly ? 1.0f : 0.0f);
    bake->SetTiling(PaintJobId, {params.paintJobScale, params.paintJobScale});
    list->SetTarget(params.target);
    list->DrawProcedural({}, bake, 0, 3);
    // Comes after the second draw, which still reads the atlas.
    list->ReleaseTransient(DecalId);
    list->Run();
    // Release the textures, which the shared material would otherwise keep in memory.
    for (auto name : {AlbedoId, UvMapId, PaintJobId}) bake->Set(name, std::shared_ptr<Engine::Texture>());
}

}  // namespace Stratolance::Match
