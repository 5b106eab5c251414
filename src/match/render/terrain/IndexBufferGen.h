#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Mesh.h"

namespace Stratolance::Match {

/// The triangles of a square grid, in an order in which the first 6n² indices are the grid of n × n squares at its
/// corner: one buffer draws segments of every resolution.
struct IndexBufferGen {
    static uint16_t CoordsToVertex(int x, int y, int maxGridSideVerts) { return uint16_t(x + y * maxGridSideVerts); }
    static void AddQuad(int coordX, int coordY, std::vector<uint16_t>& indices, int maxGridSideVts);
    static std::vector<uint16_t> GetGridIndexBuffer(int maxGridSideVts);

    /// Kept by the world, as everything in segments is drawn with it.
    static const std::shared_ptr<const Engine::Mesh>& Shared();
    /// About the widest grid that 16 bits can number. Not 256: drivers that draw with the processor find a computed
    /// vertex again by the lowest byte of its number, and neighbours would take each other's place. Shaders know it.
    static constexpr int MaxTerrainSegmentVerts = 254;
    static constexpr int MaxQuadsPerSegment = (MaxTerrainSegmentVerts - 1) * (MaxTerrainSegmentVerts - 1);
};

}  // namespace Stratolance::Match
