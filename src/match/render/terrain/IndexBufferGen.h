#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Mesh.h"

namespace Stratolance::Match {

/// Triangles of a square grid, ordered so that the first 6n² indices form a grid of n × n squares. So one index buffer
/// draws segments of every resolution.
struct IndexBufferGen {
    static uint16_t CoordsToVertex(int x, int y, int maxGridSideVerts) { return uint16_t(x + y * maxGridSideVerts); }
    static void AddQuad(int coordX, int coordY, std::vector<uint16_t>& indices, int maxGridSideVts);
    static std::vector<uint16_t> GetGridIndexBuffer(int maxGridSideVts);

    /// Returns the world's grid, which all segmented surfaces share.
    static const std::shared_ptr<const Engine::Mesh>& Shared();
    /// Vertices along each side, limited by 16-bit indices. Not 256: software drivers cache computed vertices by the
    /// lowest byte of their index, and neighbouring rows would overwrite each other. The shaders use the same number.
    static constexpr int MaxTerrainSegmentVerts = 254;
    static constexpr int MaxQuadsPerSegment = (MaxTerrainSegmentVerts - 1) * (MaxTerrainSegmentVerts - 1);
};

}  // namespace Stratolance::Match
