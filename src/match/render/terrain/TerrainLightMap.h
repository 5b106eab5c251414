#pragma once

#include <array>

#include "match/render/shadows/CommandBufferService.h"
#include "match/render/terrain/HarroTerrain.h"

namespace Stratolance::Match {

/// Texture with the precomputed light on a terrain. Terrain, sun and shadows don't move, so drawing a pixel needs
/// little more than one texture read.
class TerrainLightMap {
public:
    TerrainLightMap();
    TerrainLightMap(const TerrainLightMap&) = delete;
    TerrainLightMap& operator=(const TerrainLightMap&) = delete;

    /// Redraws the texture if the light, the shadows or the terrain have changed. Does nothing if the terrain has no
    /// colour map.
    void Update(HarroTerrain& terrain, const Engine::Matrix4& place, const Engine::Block& block);

private:
    std::shared_ptr<Engine::Texture> texture;
    /// Light parameters with which the texture was drawn.
    std::array<Engine::Vector4, 6> light;
    bool stale = true;
    CommandBufferService::Registration shadows;
};

}  // namespace Stratolance::Match
