#pragma once

#include <string>

#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// All that players see of a map. The map's scene has one beside its MapGround.
class MapScenery : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override { fields("map", map)("sky", sky); }
    void OnCreate() override;

private:
    std::string map, sky = "day";
};

}  // namespace Stratolance::Match
