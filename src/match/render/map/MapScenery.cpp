#include "match/render/map/MapScenery.h"

#include "match/map/MapGround.h"
#include "match/render/map/MapProps.h"
#include "match/render/map/MapQuality.h"
#include "match/render/map/Scenery.h"

namespace Stratolance::Match {

static const Engine::RegisterComponents<MapScenery> registered;

void MapScenery::OnCreate() {
    const std::shared_ptr<const Engine::Terrain> terrain = MapShape::Of(map).terrain;
    ShowSky(Owner(), Engine::SkyRecipe::Preset(sky));
    ShowClouds(Owner(), Engine::CloudRecipe::Preset(map));
    ShowLand(Owner(), terrain);
    ShowSea(Owner());
    Owner().Add<MapProps>().Show(terrain, GetWorld().FindFirst<HarroTerrainRenderer>());
    ShowShadows(Owner(), *terrain);
    Owner().Add<TerrainQualityController>();
}

}  // namespace Stratolance::Match
