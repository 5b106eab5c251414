#pragma once

#include <string>
#include <vector>

#include "engine/world/Entity.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

class HarroTerrainRenderer;

/// All that players see of a map. The map's scene has one beside its MapGround.
class MapScenery : public Engine::Component {
public:
    /// Says which of its skies the next map has: by day, at sunset or at night. The same number always gives the same.
    static inline const Engine::WorldLocal<uint32_t> LightingSeed;

    void Describe(Engine::Fields& fields) override { fields("map", map)("skies", skies); }
    void OnCreate() override;
    void OnFrame() override;

private:
    std::string map;
    /// "day", "sunset" or "night"; the order decides which one a seed gets.
    std::vector<std::string> skies;
    Engine::Ref<HarroTerrainRenderer> land;
};

}  // namespace Stratolance::Match
