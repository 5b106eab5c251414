#pragma once

#include <array>

#include "match/render/shadows/CommandBufferService.h"
#include "match/render/terrain/HarroTerrain.h"

namespace Stratolance::Match {

/// A picture of the light that a whole terrain sends up. Land, sun and hills stand still, so that each pixel of a frame
/// needs little more than a look into it.
class TerrainLightMap {
public:
    TerrainLightMap();
    TerrainLightMap(const TerrainLightMap&) = delete;
    TerrainLightMap& operator=(const TerrainLightMap&) = delete;

    /// Paints it anew if the light, the shadows or the land have changed. Only land that has a picture of its colours
    /// gets one.
    void Update(HarroTerrain& terrain, const Engine::Matrix4& place, const Engine::Block& block);

private:
    std::shared_ptr<Engine::Texture> texture;
    /// What it was painted with.
    std::array<Engine::Vector4, 6> light;
    bool stale = true;
    CommandBufferService::Registration shadows;
};

}  // namespace Stratolance::Match
