#pragma once

#include <string>
#include <vector>

#include "engine/world/Entity.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

class HarroTerrainRenderer;

/// Creates the visible parts of a map: sky, clouds, land, sea and props. Must be on the entity of the map's MapGround.
class MapScenery : public Engine::Component {
public:
    /// Chooses the sky of the next map, such as day or sunset. The same number always gives the same sky.
    static inline const Engine::WorldLocal<uint32_t> LightingSeed;

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    std::string map;
    /// "day", "sunset" or "night". The seed chooses by position in this list.
    std::vector<std::string> skies;
    Engine::Ref<HarroTerrainRenderer> land;
};

}  // namespace Stratolance::Match
