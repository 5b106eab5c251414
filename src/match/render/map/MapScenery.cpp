/*
 * Builds everything visible on a map once, when the component is created, from the map's name and
 * its list of skies. The order of the steps matters, since later ones look up what earlier ones
 * put below the same entity. Afterwards it only switches the land on or off each frame.
 */
#include "match/render/map/MapScenery.h"

#include "data/KnownNames.h"
#include "match/control/debug/CheatData.h"
#include "match/map/MapGround.h"
#include "match/render/map/MapProps.h"
#include "match/render/map/MapQuality.h"
#include "match/render/map/SceneLightingVariants.h"
#include "match/render/map/Scenery.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<MapScenery> registered;

namespace {
/// A list of skies. Refuses unknown names, which SkyRecipe::Preset would take for "day".
struct KnownSkies {
    static void Read(const Engine::Json& json, std::vector<std::string>& skies, Engine::JsonReader& reader) {
        reader.Read(json, skies);
        for (size_t i = 0; i < skies.size(); ++i) {
            RequireKnownName(skies[i], {"day", "sunset", "night"}, json[i], reader.Path());
        }
    }
    static Engine::Json Write(const std::vector<std::string>& skies, const Engine::JsonWriter& writer) {
        return writer.Write(skies);
    }
};
}  // namespace

void MapScenery::Describe(Engine::Fields& fields) {
    fields("map", map).As<KnownSkies>("skies", skies);
}

void MapScenery::OnCreate() {
    // Land, props and shadows share this one terrain, so they agree on the heights.
    const auto terrain =
        std::make_shared<const Art::Terrain>(Art::TerrainRecipe::Preset(map), MapShape::Of(map)->ground->Heights());
    std::vector<Art::SkyRecipe> recipes;
    for (const std::string& sky : skies) recipes.push_back(Art::SkyRecipe::Preset(sky));
    // Comes before the clouds, which copy the lighting of the variant chosen here. A seed above
    // the int range turns negative, which the callee handles.
    AddSkies(Owner(), recipes).ApplyVariantOnRandomSeed(int(*LightingSeed));
    ShowClouds(Owner(), Art::CloudRecipe::Preset(map));
    ShowLand(Owner(), terrain);
    ShowSea(Owner());
    // Finds the renderer that ShowLand has just made; the props need it to stand on the drawn
    // ground.
    land = GetWorld().FindFirst<HarroTerrainRenderer>();
    Owner().Add<MapProps>().Show(terrain, land.Get());
    ShowShadows(Owner(), *terrain);
    Owner().Add<TerrainQualityController>();
}

void MapScenery::OnFrame() {
    if (land) land->SetEnabled(CheatData::Instance().loadTerrain);
}

}  // namespace Stratolance::Match
