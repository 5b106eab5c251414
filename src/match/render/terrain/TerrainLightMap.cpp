/*
 * Draws the light on a terrain into a texture with a pass of the terrain's own material, then
 * hands the texture to that material. Update compares the current light parameters with those of
 * the last drawing and returns early if nothing has changed. The callback registered in the
 * constructor only sets stale, so the drawing itself waits for the next Update.
 */
#include "match/render/terrain/TerrainLightMap.h"

#include "engine/render/GraphicsDevice.h"
#include "engine/render/Quality.h"
#include "match/render/shadows/ShadowProbe.h"

namespace Stratolance::Match {

using Engine::ShaderName, Engine::Vector4;

// The callback captures this, so the object must stay at its address. The deleted copy operations
// ensure that.
TerrainLightMap::TerrainLightMap()
    : shadows(CommandBufferService::Register(
          ShadowProbe::StaticShadows,
          {.initialize = {}, .load = {}, .render = [this](auto&, auto&) { stale = true; }})) {}

void TerrainLightMap::Update(HarroTerrain& terrain, const Engine::Matrix4& place, const Engine::Block& block) {
    static const ShaderName Keyword = "_LIGHT_MAP", LightMap = "_LightMap", Pass = "LightMap";
    static const std::array<ShaderName, 5> LightNames{"_SunDirection", "_SunColor", "_AmbientSky", "_AmbientEquator",
                                                      "_AmbientGround"};
    const auto& material = terrain.Material();
    if (!material || !terrain.colorMap) return;
    const Engine::Block& globals = Engine::GraphicsDevice::Current().Globals();
    std::array<Vector4, 6> now;
    for (size_t i = 0; i < LightNames.size(); ++i) now[i] = globals.GetVector(LightNames[i]);
    // Half the resolution still shows every slope. Fine detail is added when the land is drawn.
    const bool best = Engine::Quality::Current().LevelIndex() % 3 == 2;
    const int side = std::max(terrain.colorMap->Width() / (best ? 1 : 2), 1);
    // Storing the side along with the light makes a changed quality level or colour map size
    // trigger a redraw too.
    now.back() = {float(globals.GetInt("_ShadowProbeSettings")), float(side), 0, 0};
    // The keyword is missing if the terrain has been given another material, which then needs the
    // texture as well.
    if (!stale && now == light && material->HasKeyword(Keyword)) return;
    light = now;
    stale = false;

    if (!texture || texture->Width() != side) {
        Engine::TextureOptions options;
        options.width = options.height = side;
        options.filter = Engine::TextureFilter::Trilinear;
        options.anisotropy = 4;
        options.mipmaps = options.target = true;
        texture = Engine::Texture::Create(options);
    }
    material->SetKeyword(Keyword, true);
    auto list = Engine::CommandList::Take("Terrain light");
    list->SetTarget(texture);
    list->DrawProcedural(place, material, material->FindPass(Pass), 3, 1, &block);
    list->SetTarget({});
    list->Run();
    material->Set(LightMap, texture);
}

}  // namespace Stratolance::Match
