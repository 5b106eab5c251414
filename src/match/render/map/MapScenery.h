#pragma once

#include <string>

#include "engine/world/Entity.h"

namespace Stratolance::Match {

class HarroTerrainRenderer;

/// All that players see of a map. The map's scene has one beside its MapGround.
class MapScenery : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("map", map)("sky", sky); }
    void OnCreate() override;
    void OnFrame() override;

private:
    std::string map, sky = "day";
    Engine::Ref<HarroTerrainRenderer> land;
};

}  // namespace Stratolance::Match
